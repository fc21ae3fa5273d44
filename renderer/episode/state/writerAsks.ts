import { useCallback, useEffect, useEffectEvent, useState } from "react";
import { writingBasis } from "../../../shared/crews/copies.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { HandlerResult, LandedRun } from "../../../shared/handlerResult.ts";
import type { Draft } from "../../../shared/records.ts";
import type { AgentTask } from "../../../shared/task.ts";
import { type WriteAsk, type WritingQuote, writingTask } from "../../../shared/writer/asks.ts";
import { finishChanges } from "../../app/changeLine.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { createModuleStore } from "../../app/moduleStore.ts";
import { requestSettings } from "../../app/sheets.ts";
import { type StoreValue, useProject, useStore, useToast } from "../../app/store.tsx";
import { translate } from "../../app/words.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { writerErrorText } from "../../ui/wording/writer.ts";

/** What an episode asks of the writer: its price before the press, and the run that the press pays for. */

const TYPING_MS = 250;

/**
 * Asked once `wanted` has stood for a moment, and again with newer prices. Not known while it is read, null where it
 * can't be; the last one stays until then, as long as its basis does.
 */
export function useQuote<Quote>(
  wanted: string | undefined,
  basis: string,
  ask: () => Promise<Quote>,
): Quote | null | undefined {
  const { catalog } = useStore();
  const [read, setRead] = useState<{ basis: string; quote: Quote | null }>();
  const askNow = useEffectEvent(ask);

  // biome-ignore lint/correctness/useExhaustiveDependencies: newer prices ask anew.
  useEffect(() => {
    if (wanted === undefined) return;
    let isReplaced = false;
    const asking = setTimeout(async () => {
      const quote = await askNow().catch(() => null);
      if (!isReplaced) setRead({ basis, quote });
    }, TYPING_MS);
    return () => {
      isReplaced = true;
      clearTimeout(asking);
    };
  }, [wanted, basis, catalog?.fetchedAt]);

  return wanted !== undefined && read?.basis === basis ? read.quote : undefined;
}

export function useAskQuote(ask: WriteAsk | undefined): WritingQuote | null | undefined {
  const { file, productions } = useProject();
  const basis = ask ? writingBasis(file.show, productions, writingTask(ask)) : "";
  return useQuote(ask && JSON.stringify(ask), basis, async () => ask && mivo.quoteWrite(ask));
}

/* What is under way */

interface Run {
  task: AgentTask;
  since: string;
}

/** The runs that a press of this window pays for, by folder and task. */
const running = createModuleStore<ReadonlyMap<string, Run>>(new Map());

const runOf = (root: string, task: AgentTask): string =>
  [root, task.task, "productionId" in task && task.productionId, "n" in task && task.n].join("\n");

const isOf = (draft: Draft, task: AgentTask): boolean =>
  draft.task === task.task &&
  (!("productionId" in task) || draft.productionId === task.productionId) &&
  (!("n" in task) || draft.episode === task.n);

/** Does nothing while the same is under way, whichever screen started it. */
async function runOnce<T>(
  root: string,
  task: AgentTask,
  run: () => Promise<T>,
): Promise<T | undefined> {
  const key = runOf(root, task);
  if (running.get().has(key)) return undefined;
  running.set(new Map(running.get()).set(key, { task, since: new Date().toISOString() }));
  try {
    return await run();
  } finally {
    const others = new Map(running.get());
    others.delete(key);
    running.set(others);
  }
}

/** Since when a task is under way. After a reload of the page the folder still tells it. */
export function useRunningSince(
  { root, drafts }: Pick<ProjectView, "root" | "drafts">,
  task: AgentTask,
): string | undefined {
  const started = running.use().get(runOf(root, task));
  const draft = drafts.find((one) => one.status === "streaming" && isOf(one, task));
  return started?.since ?? draft?.startedAt;
}

/** What of an episode is being rewritten: one of its shots, or the whole. */
export function useRewritten(
  root: string,
  productionId: string,
): { shotId: string | undefined } | undefined {
  const run = running.use().get(runOf(root, { task: "rewrite", productionId, note: "" }));
  return run?.task.task === "rewrite" ? { shotId: run.task.shotId } : undefined;
}

/* The run */

export type RunWriteAsk = (
  ask: WriteAsk,
  shownUsd: number | null | undefined,
  shownBasis: string | undefined,
) => Promise<boolean>;

/** Whether the run ended well. Otherwise the creator was told why, or there was nothing to send. */
export function useWriteAsk(): RunWriteAsk {
  const toast = useToast();
  return useCallback((ask, usd, basis) => runWriteAsk(toast, ask, usd, basis), [toast]);
}

export async function runWriteAsk(
  toast: StoreValue["toast"],
  ...[ask, usd, basis = ""]: Parameters<RunWriteAsk>
): Promise<boolean> {
  const view = currentFolderSnapshot();
  if (usd == null || !view) return false;
  return runPaid(toast, view.root, writingTask(ask), () => mivo.write(ask, usd, basis));
}

/** Once, whichever screen it is pressed on. Whether it ended well: otherwise the creator was told why. */
export async function runPaid(
  toast: StoreValue["toast"],
  root: string,
  task: AgentTask,
  run: () => Promise<HandlerResult<LandedRun>>,
): Promise<boolean> {
  const ended = await runOnce(root, task, async () => {
    if (!(await finishChanges())) return false;
    try {
      const answer = await run();
      if (answer.ok) return true;
      if (answer.code === "connect") requestSettings("openrouter");
      const words = writerErrorText(answer.message) || translate("episode:write.connect");
      toast(words, "error");
    } catch (error) {
      toast(bridgeErrorText(error), "error");
    }
    return false;
  });
  return ended ?? false;
}
