import type { AgentEvent } from "../../../shared/writer/events.ts";
import { isForStep, type WrittenStep } from "../../../shared/writer/keptAnswers.ts";
import { finishChanges } from "../../app/changeLine.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { createModuleStore } from "../../app/moduleStore.ts";
import { openConnectSheet } from "../../app/sheets.ts";
import { translate } from "../../app/words.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { writerErrorText } from "../../ui/wording/writer.ts";

/** The one sequence of writer steps that this window has sent. It outlives the screen that started it. */

export interface WriterRun {
  /** The folder that is written. */
  root: string;
  /** The one that is written now, or that failed. */
  step: WrittenStep;
  /** When it was sent, in milliseconds. */
  since: number;
  /** Before the first word. */
  thinking: boolean;
  running: boolean;
  /** Why it failed, in the creator's words. */
  failed?: string;
}

/** A step's price as its press showed it, and what that rests on. */
export interface PricedStep {
  step: WrittenStep;
  usd: number;
  basis: string | undefined;
}

export const writerRun = createModuleStore<WriterRun | null>(null);

/** Also one that ended and failed. */
export function useWriterRun(root: string): WriterRun | null {
  const run = writerRun.use();
  return run?.root === root ? run : null;
}

export const isWriterBusy = (): boolean => isStarting || writerRun.get()?.running === true;

/** Takes back the words of a run that failed. */
export function clearFailedWriterRun(): void {
  if (!writerRun.get()?.running) writerRun.set(null);
}

/* The steps */

let isStarting = false;

/**
 * Writes one step after the other, each over what the one before has landed. False when not all of them were written.
 * Main writes into the folder that is open: another may have been opened while a text was saved, a step was written,
 * or a sheet stood there.
 */
export async function runWriterSteps(root: string, steps: readonly PricedStep[]): Promise<boolean> {
  if (isWriterBusy()) return false;
  isStarting = true;
  const isFinished = await finishChanges();
  isStarting = false;
  if (!isFinished) return false;
  for (const [place, priced] of steps.entries()) {
    if (currentFolderSnapshot()?.root !== root) {
      end(translate("show:writing.left"));
      return false;
    }
    const rest = () => void runWriterSteps(root, steps.slice(place));
    if (!(await writeStep(root, priced, rest))) return false;
  }
  end();
  return true;
}

async function writeStep(root: string, priced: PricedStep, rest: () => void): Promise<boolean> {
  const { step, usd, basis = "" } = priced;
  follow();
  writerRun.set({ root, step, since: Date.now(), thinking: false, running: true });
  try {
    const answer = await mivo.write(step, usd, basis);
    if (answer.ok) return true;
    if (answer.code === "connect") {
      end();
      openConnectSheet(rest);
    } else end(writerErrorText(answer.message));
  } catch (error) {
    end(bridgeErrorText(error));
  }
  return false;
}

/** With words the step stays, as one that failed. */
function end(failed?: string): void {
  const run = writerRun.get();
  writerRun.set(
    run && failed !== undefined ? { ...run, thinking: false, running: false, failed } : null,
  );
}

/* Its answer as it is written */

/** Told once a frame, however fast the words come. */
export const writtenText = createModuleStore("");

let text = "";
let isDrawing = false;
let followed: string | undefined;
let isListening = false;

function follow(): void {
  if (!isListening) mivo.onAgent(hear);
  isListening = true;
  followed = undefined;
  text = "";
  writtenText.set(text);
}

/** A run's draft has its id, and is in the folder before its first word. Another may be streaming beside it. */
function isRunOf({ root, step }: WriterRun, runId: string): boolean {
  const view = currentFolderSnapshot();
  const draft = view?.root === root ? view.drafts.find(({ id }) => id === runId) : undefined;
  return draft !== undefined && isForStep(draft, step);
}

function hear(event: AgentEvent): void {
  const run = writerRun.get();
  if (!run?.running || (event.type !== "token" && event.type !== "thinking")) return;
  if (followed === undefined && isRunOf(run, event.runId)) followed = event.runId;
  if (event.runId !== followed) return;
  if (event.type === "thinking") writerRun.set({ ...run, thinking: true });
  else if (event.at + event.text.length > text.length) {
    text = text.slice(0, event.at) + event.text;
    if (run.thinking) writerRun.set({ ...run, thinking: false });
    if (!isDrawing) requestAnimationFrame(drawText);
    isDrawing = true;
  }
}

function drawText(): void {
  isDrawing = false;
  writtenText.set(text);
}
