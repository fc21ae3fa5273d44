import { canonical } from "../../shared/fingerprint.ts";
import type { HandlerResult, LandedRun } from "../../shared/handlerResult.ts";
import { upToCents } from "../../shared/money.ts";
import { type AgentTask, isWriting } from "../../shared/task.ts";
import { UnreadableShow } from "../agent/landing.ts";
import { unsentWords } from "../agent/unsent.ts";
import { reasonOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { money } from "../strings/amounts.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";

/** The presses that have the writer run, each from the moment it is pressed until its answer has landed. */

type Answer = Promise<HandlerResult<LandedRun>>;

export interface Presses {
  /** What goes wrong is the answer, in the creator's words. */
  press(task: AgentTask, run: (store: ProjectStore) => Promise<LandedRun>): Answer;
  /** Whether a press for writing is under way in the folder. */
  writingIn(root: string): boolean;
}

export function createPresses(deps: Pick<ShowHandlerDeps, "connected" | "store">): Presses {
  const underWay = new Map<string, { root: string; task: AgentTask; answer: Answer }>();
  return {
    async press(task, run) {
      if (!deps.connected()) return { ok: false, code: "connect", message: tm("show.connect") };
      const store = deps.store();
      const { root } = store;
      const key = `${root} ${canonical(task)}`;
      // Whoever leaves the screen and comes back can press again: the same is paid once.
      const same = underWay.get(key);
      if (same) return same.answer;
      const answer = answerOf(() => run(store));
      underWay.set(key, { root, task, answer });
      try {
        return await answer;
      } finally {
        underWay.delete(key);
      }
    },
    writingIn: (folder) =>
      [...underWay.values()].some(({ root, task }) => root === folder && isWriting(task.task)),
  };
}

async function answerOf(run: () => Promise<LandedRun>): Answer {
  try {
    return { ok: true, ...(await run()) };
  } catch (error) {
    return error instanceof UnreadableShow
      ? { ok: false, code: "unreadable", message: error.told ?? tm("show.unreadable") }
      : { ok: false, code: "refused", message: unsentWords(error, () => reasonOf(error)) };
  }
}

/** Answers today's price; fails when it is above `most`, or when there is none to compare. */
export function priceWithin(usd: number | null, shown: number, most: number): number {
  if (usd === null || !Number.isFinite(shown)) throw new Error(tm("show.priceUnread"));
  if (usd > most) throw new Error(tm("show.priceRose", { price: money(upToCents(usd), 2) }));
  return usd;
}
