import { isRecord } from "../../../shared/values.ts";
import { FAILURES_MAX, type KeptFeedbackNote, type Notes, news, readView } from "./notes.ts";
import type { FeedbackService } from "./service.ts";

/** When notes are sent, and when the service is asked what became of them. */

export const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const FIRST_ASK_MS = 15 * MINUTE;
const CHECK_MOST_MS = 4 * DAY;
const RETRY_FIRST_MS = 2 * MINUTE;
const RETRY_MOST_MS = 6 * HOUR;
const ASKS_PER_HOUR = 60;
const QUIET_MS = 15 * MINUTE;
const CHECK_ROUND = 20;

/** How long a note waits between two questions, by its age. */
function paceOf(age: number): number {
  if (age < HOUR) return FIRST_ASK_MS;
  return age < DAY ? HOUR : 6 * HOUR;
}

export interface Round {
  /** A note has an answer or a fix that it did not have. */
  news: boolean;
  /** The notes read otherwise than before. */
  changed: boolean;
}

export type Due = (note: KeptFeedbackNote) => boolean;

export interface Rounds {
  /** Whether work on the note is under way or waits for its turn. */
  inHand(id: string): boolean;
  /** Works on a note once nobody else does. */
  hold<T>(id: string, work: () => Promise<T>): Promise<T>;
  deliver(id: string): Promise<void>;
  /** Sends the notes again that nobody confirmed. Answers whether there were any. */
  resend(due: Due): Promise<boolean>;
  ask(due: Due): Promise<Round>;
}

const failedOnceMore = ({ failures }: KeptFeedbackNote): number =>
  Math.min(failures + 1, FAILURES_MAX);

/** Whether the service may still have something to say of it. */
const waits = ({ delivery, gone, status }: KeptFeedbackNote): boolean =>
  delivery === "sent" && !gone && status !== "closed";

export function createRounds(notes: Notes, service: FeedbackService, now: () => number): Rounds {
  /** The last work on each note that is in hand. */
  const works = new Map<string, Promise<unknown>>();
  let asks: number[] = [];
  let quietUntil = Number.NEGATIVE_INFINITY;

  const inHand = (id: string): boolean => works.has(id);

  async function hold<T>(id: string, work: () => Promise<T>): Promise<T> {
    const turn = works.get(id)?.then(work, work) ?? work();
    works.set(id, turn);
    try {
      return await turn;
    } finally {
      if (works.get(id) === turn) works.delete(id);
    }
  }

  async function deliver(id: string): Promise<void> {
    const note = notes.get(id);
    if (!note) return;
    notes.change(id, { delivery: "sending", triedAt: now() });
    const outcome = await service.send(note.request);
    if (outcome.ok && isRecord(outcome.answer) && outcome.answer.id === id) {
      const nextAt = now() + FIRST_ASK_MS;
      notes.change(id, { delivery: "sent", problem: undefined, failures: 0, nextAt });
    } else {
      const failures = failedOnceMore(note);
      notes.change(id, {
        delivery: "unconfirmed",
        problem: outcome.ok ? "refused" : outcome.problem,
        failures,
        nextAt: now() + Math.min(RETRY_FIRST_MS * 2 ** (failures - 1), RETRY_MOST_MS),
      });
    }
    notes.save();
  }

  async function askOne(note: KeptFeedbackNote): Promise<void> {
    const { id } = note.request;
    const pace = paceOf(now() - note.at);
    asks.push(now());
    notes.change(id, { askedAt: now() });
    const outcome = await service.ask(note);
    const view = outcome.ok ? readView(outcome.answer, id) : null;
    if (view) {
      // A fix that was once told stays true.
      notes.change(id, { reply: undefined, ...view, failures: 0, nextAt: now() + pace });
    } else if (!outcome.ok && outcome.status === 404) {
      notes.change(id, { gone: true });
    } else {
      const failures = failedOnceMore(note);
      const nextAt = now() + Math.min(pace * 2 ** failures, CHECK_MOST_MS);
      notes.change(id, { failures, nextAt });
      const isTold = !outcome.ok && (outcome.problem === "busy" || outcome.problem === "closed");
      if (isTold) quietUntil = now() + QUIET_MS;
    }
    notes.save();
  }

  function mayAsk(): boolean {
    asks = asks.filter((at) => now() - at < HOUR);
    return now() >= quietUntil && asks.length < ASKS_PER_HOUR;
  }

  /**
   * The notes that are due now. Rounds run side by side: each note is looked at again when its turn comes, for another
   * round may have been there first.
   */
  function* turns(due: Due, order?: (a: KeptFeedbackNote, b: KeptFeedbackNote) => number) {
    const isDue = (note: KeptFeedbackNote) => !inHand(note.request.id) && due(note);
    const chosen = notes.all().filter(isDue);
    if (order) chosen.sort(order);
    for (const { request } of chosen.slice(0, CHECK_ROUND)) {
      const note = notes.get(request.id);
      if (note && isDue(note)) yield note;
    }
  }

  return {
    inHand,
    hold,
    deliver,
    async resend(due) {
      let any = false;
      const isOpen: Due = (note) =>
        note.delivery === "unconfirmed" && note.problem !== "refused" && due(note);
      for (const { request } of turns(isOpen)) {
        any = true;
        await hold(request.id, () => deliver(request.id));
        if (notes.get(request.id)?.problem === "closed") break;
      }
      return any;
    },
    async ask(due) {
      notes.prune();
      const round = { news: false, changed: false };
      const byTurn = (a: KeptFeedbackNote, b: KeptFeedbackNote) =>
        (a.nextAt ?? 0) - (b.nextAt ?? 0);
      for (const before of turns((note) => waits(note) && due(note), byTurn)) {
        if (!mayAsk()) break;
        const { id } = before.request;
        await hold(id, () => askOne(before));
        const after = notes.get(id) ?? before;
        const isNews = news(after) !== news(before);
        if (isNews && news(after) !== "") round.news = true;
        if (isNews || after.status !== before.status || after.gone !== before.gone) {
          round.changed = true;
        }
      }
      return round;
    },
  };
}
