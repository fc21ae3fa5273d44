import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, vi } from "vitest";
import { collectGarbage } from "./garbage.fixture.ts";

/**
 * Has the time-outs of the requests under way pass once `answered` counts so many of them, and no others ever: however
 * slow the machine is, each request comes as far as its service lets it.
 */
export function holdTimeouts(): (answered: () => number, count: number) => Promise<void> {
  const held: AbortController[] = [];
  vi.spyOn(AbortSignal, "timeout").mockImplementation(() => {
    const ending = new AbortController();
    held.push(ending);
    return ending.signal;
  });
  return async (answered, count) => {
    await expect.poll(answered).toBe(count);
    // What was answered is read within these.
    for (let turn = 0; turn < 20; turn++) await nextTurn();
    // As a desk does again and again within one answer.
    collectGarbage();
    await nextTurn();
    const reason = new DOMException("The operation was aborted due to timeout", "TimeoutError");
    for (const ending of held) ending.abort(reason);
  };
}
