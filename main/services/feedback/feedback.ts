/*
 * Turns a draft into a request, stores it with its secret, and then sends it and looks for
 * answers. The notes on disk are the one shared state: presses and timed rounds change it, and
 * state() builds a new view from it after each. Work on a single note goes through hold, so that
 * two presses do not act on it at once. The timed rounds swallow their errors, while a press
 * passes them on to its caller.
 */
import { randomBytes } from "node:crypto";
import type {
  FeedbackAnswer,
  FeedbackDraft,
  FeedbackNote,
  FeedbackState,
} from "../../../shared/feedback.ts";
import { createNotes, fixedHere, type KeptFeedbackNote, news, viewOf } from "./notes.ts";
import {
  type FeedbackRequest,
  hashOfSecret,
  isFeedbackRequest,
  newFeedbackId,
  newSecret,
} from "./request.ts";
import { createRounds, DAY, type Due, MINUTE, type Round } from "./rounds.ts";
import { createFeedbackService, type ServiceDeps } from "./service.ts";
import { feedbackText } from "./text.ts";

/** The creator's notes to the maker: kept before they are sent, and followed until they are answered. */

export interface FeedbackDeps extends ServiceDeps {
  /** The profile folder. */
  dir: string;
  /**
   * Asked anew for each request and each view, so a change of language needs no restart.
   */
  language(): FeedbackState["language"];
  mac: FeedbackState["mac"];
  /** Told what each unasked look for answers brought. */
  told(round: Round, state: FeedbackState): void;
  /** Milliseconds on a clock. */
  now?: () => number;
}

export interface Feedback {
  state(): FeedbackState;
  /** Asks first what became of the notes. */
  refresh(): Promise<FeedbackState>;
  send(draft: FeedbackDraft): Promise<FeedbackAnswer>;
  sendAgain(id: string): Promise<FeedbackAnswer>;
  /** The note stays where the service could not be told. */
  remove(id: string): Promise<FeedbackAnswer<FeedbackNote | null>>;
  seen(id: string): FeedbackState;
  toldFixed(id: string): FeedbackState;
  /** Sends what was not confirmed, and asks about what was, each in its time. */
  check(): Promise<void>;
  /** The creator comes back to the window. */
  focus(): Promise<void>;
  /** Checks now and then. */
  start(): void;
  stop(): void;
}

const FIRST_CHECK_MS = 30_000;
const CHECK_EVERY_MS = 5 * MINUTE;
/**
 * Coming back to the window asks about a note at most this often, and only while the note is
 * younger than FOCUS_RECENT_MS.
 */
const FOCUS_MS = 10 * MINUTE;
const FOCUS_RECENT_MS = 7 * DAY;
const REFRESH_MS = 5000;

export function createFeedback(deps: FeedbackDeps): Feedback {
  const { version, language, mac, told, now = Date.now } = deps;
  const notes = createNotes(deps.dir, now);
  const service = createFeedbackService(deps);
  const { inHand, hold, deliver, resend, ask } = createRounds(notes, service, now);
  let timers: NodeJS.Timeout[] = [];

  function state(): FeedbackState {
    // Notes past their time go before anything is read, so neither the list nor the counts below
    // include them.
    notes.prune();
    const views = notes
      .all()
      .toSorted((a, b) => b.at - a.at)
      .map(viewOf);
    return {
      notes: views,
      mac,
      version,
      language: language(),
      unseen: views.filter(({ unseen }) => unseen).length,
      fixedHere: notes
        .all()
        .filter((note) => fixedHere(note, version))
        .map(({ request }) => request.id),
    };
  }

  function kept(id: string): KeptFeedbackNote {
    const note = notes.get(id);
    if (!note) throw new Error("feedback: no such note");
    return note;
  }

  // Throws when the note is gone, which is why remove puts its answer together by itself.
  const answer = (id: string): FeedbackAnswer => ({ state: state(), note: viewOf(kept(id)) });

  function requestOf({ kind, from, room, details, ...draft }: FeedbackDraft, secret: string) {
    const text = feedbackText(draft.text);
    if (text === null) throw new Error("feedback: a note is 1–4000 characters");
    // The request carries the hash alone; the secret stays with the kept note.
    const request: FeedbackRequest = {
      id: newFeedbackId(randomBytes),
      secretHash: hashOfSecret(secret),
      kind,
      text,
      language: language(),
      version,
      from,
      ...(details && { details: { ...mac, room } }),
    };
    if (!isFeedbackRequest(request)) throw new Error("feedback: this note cannot be sent as it is");
    return request;
  }

  function toldFixed(id: string): FeedbackState {
    if (fixedHere(kept(id), version)) notes.change(id, { fixedHereTold: true });
    // Saves even when no fix was marked, because seen leaves the writing of its own change to this
    // line.
    notes.save();
    return state();
  }

  /** Nobody waits for what it brings: what fails is looked for again the next time. */
  async function look(dueToSend: Due, dueToAsk: Due): Promise<void> {
    try {
      // Unconfirmed notes go out before the questions. A note that got through counts as a change,
      // even if no answer brought one.
      const sent = await resend(dueToSend);
      const round = await ask(dueToAsk);
      told({ ...round, changed: round.changed || sent }, state());
    } catch (error) {
      console.error("The answers to notes could not be looked for:", error);
    }
  }

  // A note without a next time counts as due at once.
  const isPast: Due = ({ nextAt = 0 }) => nextAt <= now();
  const check = (): Promise<void> => look(isPast, isPast);

  return {
    state,
    async refresh() {
      // Goes by the last question and not by nextAt, so a look at the notes can ask earlier than
      // the timer would.
      await ask(({ askedAt = 0 }) => now() - askedAt >= REFRESH_MS);
      return state();
    },
    async send(draft) {
      const secret = newSecret(randomBytes);
      const request = requestOf(draft, secret);
      const { id } = request;
      // The note must be on the disk before it leaves. Otherwise the service could hold a note
      // whose secret is lost here, which could not be followed or removed.
      if (!notes.add({ request, secret, at: now(), delivery: "sending", failures: 0 })) {
        throw new Error("feedback: this Mac could not keep the note");
      }
      await hold(id, () => deliver(id));
      return answer(id);
    },
    async sendAgain(id) {
      // A press while the note is in hand does not queue a second delivery; it returns the note as
      // it stands.
      if (kept(id).delivery === "unconfirmed" && !inHand(id)) await hold(id, () => deliver(id));
      return answer(id);
    },
    async remove(id) {
      if (kept(id).delivery === "sending") return answer(id);
      await hold(id, () => removeOnce(id));
      // Read again after the wait: the note is still there if the service could not be told.
      const note = notes.get(id);
      return { state: state(), note: note ? viewOf(note) : null };
    },
    seen(id) {
      // Must come before the change, since it tells what is new by what was seen so far. An empty
      // string means that there is nothing to mark.
      const seen = news(kept(id));
      if (seen !== "") notes.change(id, { seen });
      return toldFixed(id);
    },
    toldFixed,
    check,
    // A resend waits just a minute since the last try, whatever nextAt says. Questions need ten
    // minutes of quiet, and a note whose questions failed keeps its longer wait: with nextAt 30
    // minutes away, a focus after 12 minutes does not ask.
    focus: () =>
      look(
        ({ triedAt = 0 }) => now() - triedAt >= MINUTE,
        ({ at, triedAt = 0, askedAt = 0, failures, nextAt = 0 }) =>
          now() - at < FOCUS_RECENT_MS &&
          now() - Math.max(triedAt, askedAt) >= FOCUS_MS &&
          (failures === 0 || nextAt <= now()),
      ),
    start() {
      // Neither timer keeps the process alive by itself.
      timers = [
        setTimeout(check, FIRST_CHECK_MS).unref(),
        setInterval(check, CHECK_EVERY_MS).unref(),
      ];
    },
    stop() {
      // In Node, clearTimeout ends an interval too, so one loop serves both kinds.
      for (const timer of timers) clearTimeout(timer);
    },
  };

  /** Another press may have removed it, or sent it again, while this one waited for its turn. */
  async function removeOnce(id: string): Promise<void> {
    // Read only now, inside its turn, because the note that remove saw may have changed since.
    const note = notes.get(id);
    if (!note || note.delivery === "sending") return;
    if (!note.gone) {
      const outcome = await service.remove(note);
      // A 404 means that the service has no such note, which is as good as deleted. Any other
      // failure leaves the note, so that the removal can be tried again.
      if (!outcome.ok && outcome.status !== 404) return;
    }
    notes.remove(id);
  }
}
