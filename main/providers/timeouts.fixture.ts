import { setImmediate as nextTurn } from "node:timers/promises";
import { expect, vi } from "vitest";
import { collectGarbage } from "./garbage.fixture.ts";

const SHORT_MS = 60_000;

/**
 * Has the time-outs of paid requests, which are minutes, pass once `answered` counts so many requests, and not before:
 * however slow the machine is, each has come as far as its service lets it. Shorter ones pass by themselves.
 */
export function holdTimeouts(): (answered: () => number, count: number) => Promise<void> {
  const held: AbortController[] = [];
  const timeout = AbortSignal.timeout;
  vi.spyOn(AbortSignal, "timeout").mockImplementation((ms) => {
    if (ms <= SHORT_MS) return timeout.call(AbortSignal, ms);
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
