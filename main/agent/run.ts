/*
 * Takes a checked order from its reservation to a change in the show: it opens a draft, reserves
 * the worst cost in the journal, streams the answer, counts what it cost, then reads and applies
 * it. The steps share one Run, which holds the draft, the abort controller and the ways to tell
 * the window and write the journal. An answer is kept and counted before anyone tries to read it,
 * so one that can't be used still has its cost and its text. Once the job has started, a failure
 * is told to the window where it happens and then thrown, so callers need not tell it again.
 */
import { EVENTS } from "../../shared/bridge.ts";
import { routeCap, runCost } from "../../shared/catalog/runCost.ts";
import type { LandedRun } from "../../shared/handlerResult.ts";
import type { MainIntent, WindowIntent } from "../../shared/intents.ts";
import type { TokenCounts } from "../../shared/records.ts";
import { agentJob } from "../../shared/takes/jobs.ts";
import { PREPAID } from "../../shared/takes/purse.ts";
import { type AgentTask, isWriting } from "../../shared/task.ts";
import type { AgentNews } from "../../shared/writer/events.ts";
import type { ShowHandlerDeps } from "../handlers/deps.ts";
import { Refusal, Uncertain } from "../providers/failures.ts";
import { streamText } from "../providers/text/streamText.ts";
import type { TextRun } from "../providers/textRun.ts";
import { isDiskFull, newId, now, reasonOf } from "../store/recordFiles.ts";
import { tm } from "../strings/lookup.ts";
import { readAnswerJson } from "./answers/json.ts";
import { type DraftHandle, startDraft } from "./checkpoints.ts";
import type { Desk } from "./desk.ts";
import { showLanding, UnreadableShow } from "./landing.ts";
import type { Balances } from "./money/balances.ts";
import { beforeReading, type CheckedRun, checkRun, type RunOrder } from "./runChecks.ts";
import { beyondReservation, runFailure, unreadableWords, wroteNothingWords } from "./runFailure.ts";
import { type Outcome, outcomeLine, type RunFacts, reservationLine } from "./runLines.ts";
import { draftFacts, writerLabel, writerText } from "./runPlan.ts";
import { unsentWords } from "./unsent.ts";

/**
 * One call of a text model for one task of the writer's. It is counted at its worst before it is sent, kept from its
 * first word on, and lands whole or not at all.
 */

interface Run extends CheckedRun {
  /**
   * The journal lines, the draft, the job and the news all carry this id, which is how they are
   * matched.
   */
  id: string;
  order: RunOrder;
  draft: DraftHandle;
  /**
   * The desk's jobs hold the same controller, so a stop from there reaches the stream. Its signal
   * is also what tells a stop from a lost connection afterwards.
   */
  stop: AbortController;
  tell(news: AgentNews): void;
  /** Notes in the folder's journal how the stream ended. */
  count(outcome: Outcome): void;
}

/**
 * Two orders pressed together may both wait in beforeReading, but after it each one checks and
 * reserves in a single synchronous stretch. With room for one and a half runs in the budget, the
 * second sees the first one's reservation and is refused.
 */
export function createRun(desk: Desk, balances: Balances): ShowHandlerDeps["run"] {
  return async (order) => {
    const store = await beforeReading(desk, order);
    // From here until the request is sent nothing waits: two runs would pass on the same budget and balance.
    return runChecked(desk, balances, order, checkRun(desk, balances, store, order));
  };
}

export async function runChecked(
  desk: Desk,
  balances: Pick<Balances, "read">,
  order: RunOrder,
  checked: CheckedRun,
): Promise<LandedRun> {
  // Outside the try because start registers the job last: if it throws, there is no job to end.
  const run = start(desk, order, checked);
  try {
    const inverse = land(desk, run, await stream(desk, run));
    return { runId: run.id, inverse };
  } finally {
    desk.jobs.endRun(run.id);
    const { provider } = run.target;
    // A paid run may have changed what is left on a prepaid account, also when it failed, so the
    // balance is read again. The caller is not kept waiting for it.
    if (run.worst > 0 && PREPAID.includes(provider)) balances.read(provider);
  }
}

/**
 * Without a production the key is left out altogether, so that spreading the result adds nothing
 * to a draft or a job.
 */
const subjectOf = (task: AgentTask): { productionId?: string } =>
  "productionId" in task ? { productionId: task.productionId } : {};

/** Reserves the most that the run can cost, and a place for its answer. Where either fails, nothing is sent. */
function start(desk: Desk, order: RunOrder, checked: CheckedRun): Run {
  const { task } = order;
  const { store, state, key, target, worst } = checked;
  const id = newId("run");
  // The draft comes first because it can be dropped again, while a journal line stays. A run whose
  // draft fails thus leaves no reservation behind.
  const draft = beginDraft(desk, id, task, checked);

  const modelLabel = writerText(desk).find((model) => model.key === key)?.label;
  const facts: RunFacts = { runId: id, ...target, modelLabel, task };
  try {
    store.appendJournal(reservationLine(facts, worst));
  } catch (error) {
    draft.drop();
    throw new Error(unsentWords(error, (reason) => tm("errors.reservation", { reason })));
  }
  desk.pushState();

  const stop = new AbortController();
  const place = { root: store.root, folderId: state.file.id };
  const job = { id, place, task: task.task, ...subjectOf(task), ...target, startedAt: now() };
  // From here on the desk can stop the run.
  desk.jobs.startRun(agentJob({ ...job, worstUsd: worst }), stop);

  return {
    ...checked,
    id,
    order,
    draft,
    stop,
    tell: (news) => desk.send(EVENTS.onAgent, { runId: id, ...news }),
    // A failed write is swallowed so that an answer already paid for can still land, or the error
    // at hand still be told.
    count(outcome) {
      try {
        store.appendJournal(outcomeLine(facts, outcome));
      } catch {
        // The reservation stands, and counts the run at its worst.
      }
      desk.pushState();
    },
  };
}

function beginDraft(desk: Desk, id: string, task: AgentTask, checked: CheckedRun): DraftHandle {
  const { store, state, plan, target, crew } = checked;
  const { locks, rescue, jobs } = desk;
  const draft = {
    id,
    task: task.task,
    ...subjectOf(task),
    ...draftFacts(task, state),
    ...(crew && { crew }),
    ...target,
    json: plan.json,
  };
  try {
    return startDraft({
      store,
      draft,
      // A function, since the lock may be lost while the model writes. The answer then goes to
      // rescue and not to a folder that is no longer ours.
      writes: () => locks.ours(store.root),
      rescue: { save: (answer) => rescue.save(store.root, answer), clear: rescue.clear },
      // A write within the run needs no push of its own, as count and apply push the state
      // themselves.
      onWrite({ finishedAt }) {
        // The folder took the answer only after the run had ended.
        if (finishedAt !== undefined && !jobs.agentIds().includes(id)) desk.pushState();
      },
    });
  } catch (error) {
    throw new Error(unsentWords(error, (reason) => tm("errors.draft", { reason })));
  }
}

async function stream(desk: Desk, run: Run): Promise<TextRun> {
  const { plan, target, access, price, tokens, draft, stop, tell } = run;
  // Gathered here because a stream that breaks returns nothing: this is then all there is to keep.
  let text = "";
  let thinks = false;
  try {
    return await streamText({
      ...target,
      ...plan,
      access,
      signal: stop.signal,
      endpoints: desk.endpoints,
      ...(target.provider === "openrouter" && { maxPrice: routeCap(price, tokens) }),
      onToken(piece) {
        // The position before the piece is added: after pieces of 5 and 3 characters the next one
        // is told with at 8.
        const at = text.length;
        text += piece;
        draft.grow(text);
        tell({ type: "token", text: piece, at });
      },
      onThinking() {
        // Told at most once, and not after words have begun to arrive.
        if (!thinks && text === "") tell({ type: "thinking" });
        thinks = true;
      },
    });
  } catch (error) {
    throw broken(desk, run, text, error);
  }
}

/** Keeps what arrived. What may have been billed stays counted at its worst: the model may have thought at length. */
function broken(desk: Desk, run: Run, text: string, error: unknown): Error {
  const { key, target, worst, draft, stop } = run;
  const stopped = stop.signal.aborted;
  // Open means that the service may have billed it. With a worst of $0.10, a dropped connection or
  // a stop within the answer counts $0.10. A Refusal counts 0, even when the stop came while the
  // run was waiting to ask again, and so does any other error without a stop.
  const isOpen = !(error instanceof Refusal) && (stopped || error instanceof Uncertain);
  const costUsd = error instanceof Uncertain ? error.cost : undefined;
  const status = stopped ? "stopped" : "cut";
  // False when there was nothing to keep, and then the window is not told of a draft.
  const kept = draft.end(status, text, costUsd);
  run.count({
    failed: stopped ? "stopped" : isOpen ? "interrupted" : "refused",
    costUsd,
    estimateUsd: isOpen ? worst : 0,
  });
  const words = stopped ? tm("errors.stopped") : runFailure(desk, error, writerLabel(desk, key));
  run.tell({
    type: "error",
    error: words,
    stopped,
    ...(kept && { draft: status }),
    ...beyondReservation(costUsd, worst, target.provider),
  });
  return new Error(words, { cause: error });
}

/** Services report strange counts now and then: those are none. */
function countsOf({ input, output, reasoning }: TextRun["tokens"]): TokenCounts | undefined {
  // One bad count voids both: an input of 1200 with an output of -1 gives undefined, not a run
  // that wrote nothing for free.
  if (input === undefined || output === undefined || input < 0 || output < 0) return undefined;
  return { input, output, ...(reasoning !== undefined && { reasoning }) };
}

/** An answer that arrived: kept and counted before it is read. */
interface Answer extends TextRun {
  /** What the run counts for: its reported cost, or that of its tokens. */
  usd: number;
  /**
   * False for a blank answer, and where the draft could not be landed.
   */
  kept: boolean;
  beyond: ReturnType<typeof beyondReservation>;
}

function arrived({ target, price, worst, draft, count }: Run, answer: TextRun): Answer {
  const { text, costUsd, cappedAtMax } = answer;
  const tokens = countsOf(answer.tokens);
  const estimateUsd = runCost(tokens, price, worst);
  // A reported cost wins over the estimate, also above the worst: 9 reported against 0.10 reserved
  // makes this 9, and beyond carries the excess.
  const usd = costUsd ?? estimateUsd;
  const isBlank = text.trim() === "";
  if (isBlank) draft.drop();
  // A blank answer's draft has just been dropped, so it must not be landed.
  const kept = !isBlank && draft.land(text, { costUsd: usd, cappedAtMax });
  count({ costUsd, estimateUsd, tokens });
  return { ...answer, usd, kept, beyond: beyondReservation(costUsd, worst, target.provider) };
}

function land(desk: Desk, run: Run, ended: TextRun): WindowIntent | null {
  const { id, store, order, target, tell } = run;
  const answer = arrived(run, ended);
  const { text, cappedAtMax, usd, model, beyond } = answer;
  // A blank answer that was neither capped nor refused goes on to be read like any other.
  if (text.trim() === "" && (cappedAtMax || answer.refused)) throw wroteNothing(desk, run, answer);
  const { result, intent } = read(desk, run, answer);
  const inverse = intent ? apply(desk, run, intent) : null;
  const { productionId } = subjectOf(order.task);
  // Told only after the change was applied, so a window that hears it can count on the show having
  // it. Without an intent it is still told, with no undo.
  tell({
    type: "done",
    text,
    result,
    costUsd: usd,
    model: model ?? target.model,
    ...(cappedAtMax && { cappedAtMax }),
    ...(inverse &&
      productionId !== undefined && { undo: { root: store.root, productionId, inverse } }),
    ...beyond,
  });
  const { task } = order.task;
  if (isWriting(task)) desk.mac.run(id, task, store.root);
  return inverse;
}

function wroteNothing(
  desk: Desk,
  { key, tell }: Run,
  { usd, beyond, refused }: Answer,
): UnreadableShow {
  const model = writerLabel(desk, key);
  // A refusal goes before a reached cap, and thoughtOnly is told just for the latter.
  const words = wroteNothingWords(refused ? "refusedToAnswer" : "thoughtOnly", model, usd);
  const thoughtOnly = { costUsd: usd, model };
  tell({ type: "error", error: words, ...(!refused && { thoughtOnly }), ...beyond });
  return new UnreadableShow(undefined, words);
}

/** In a folder without a show nothing lands. */
function read(desk: Desk, run: Run, answer: Answer): { result: unknown; intent?: MainIntent } {
  const { id, order, state, crew, draft, tell } = run;
  const { text, cappedAtMax = false, usd, kept, beyond } = answer;
  try {
    const result = readAnswerJson(text);
    const { show } = state.file;
    if (!show) return { result };
    // Even one that reads may lack its end.
    if (cappedAtMax) throw new UnreadableShow();
    const { known, read } = draft.current;
    const answered = { ...order, text, runId: id, show, crew, known, read };
    return { result, intent: showLanding(answered) };
  } catch (error) {
    if (kept) {
      draft.unreadable(desk.version);
      desk.pushState();
    }
    // An answer whose shots are the word "many" fails with the field shots, which the words then
    // name. One that reached its cap is thrown above without a field.
    const field = error instanceof UnreadableShow ? error.field : undefined;
    const words = unreadableWords({ costUsd: usd, kept, cappedAtMax, field });
    tell({ type: "error", error: words, ...(kept && { draft: "unreadable" }), ...beyond });
    throw new UnreadableShow(field, words);
  }
}

/** A refused answer stays in the folder as it arrived there. */
function apply(desk: Desk, { store, draft, tell }: Run, intent: MainIntent): WindowIntent | null {
  try {
    // The show takes only what the folder already keeps as landed, so that a failure below can't
    // lose the answer. After a full disk or a lost lock the status is another one, and the answer
    // waits.
    if (draft.current.status !== "landed") throw new Error(tm("errors.answerWaits"));
    return desk.applier.applyMain(store, intent);
  } catch (error) {
    // The draft is on disk by now, so a full disk is told as an answer that waits, not as one that
    // is lost.
    const failure = isDiskFull(error) ? new Error(tm("errors.answerWaits")) : error;
    tell({ type: "error", error: reasonOf(failure) });
    throw failure;
  } finally {
    desk.pushState();
  }
}
