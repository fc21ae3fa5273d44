import { modelRef } from "../../shared/catalog/names.ts";
import { findProvider, providerName, providerSpec } from "../../shared/catalog/providers.ts";
import { promptTokenBound, promptTokenGuess, textCeiling } from "../../shared/catalog/runCost.ts";
import { textPrice } from "../../shared/catalog/textRates.ts";
import type { TextModel } from "../../shared/catalog/types.ts";
import { textModelOf, writingBasis, writingShow } from "../../shared/crews/copies.ts";
import type { FolderState } from "../../shared/folder.ts";
import type { Production, Shot } from "../../shared/records.ts";
import { type AgentTask, isWriting } from "../../shared/task.ts";
import { knownNames } from "../store/commands/laterWords.ts";
import type { ProjectStore } from "../store/store.ts";
import { count } from "../strings/amounts.ts";
import { tm } from "../strings/lookup.ts";
import type { DraftFacts } from "./checkpoints.ts";
import type { Desk } from "./desk.ts";
import { pricedContext } from "./plans/filledShow.ts";
import { writerProduction } from "./plans/material.ts";
import { plan as planOf } from "./plans/plan.ts";
import { localModels, reachOf, resolveWriter, type WriterBlock } from "./routing.ts";
import type { PreparedCheck, RunPlan, TaskContext } from "./types.ts";

/** What a run would send, to which model, and the most that it can cost: for its price, and again when it starts. */

type Models = Pick<Desk, "catalog" | "connections">;

export interface PlanAsk {
  task: AgentTask;
  /** Without one, a writing task goes to its show's own writer. */
  modelKey?: string | undefined;
  prepared?: PreparedCheck | undefined;
}

/** Fails, in the creator's words, where no folder is open. */
export function requireStore({ store }: Pick<Desk, "store">): ProjectStore {
  const open = store();
  if (!open) throw new Error(tm("errors.openFirst"));
  return open;
}

/** The catalog's text models, and those of the creator's own server. */
export const writerText = ({ catalog, connections }: Models): TextModel[] => [
  ...catalog().get().text,
  ...localModels(connections.list()),
];

export const writerLabel = (desk: Models, key: string): string =>
  writerText(desk).find((model) => model.key === key)?.label ?? modelRef(key).model;

/** The production that the task is about; for an episode, the one before it. */
function productionOf(task: AgentTask, productions: readonly Production[]): Production | undefined {
  if (task.task === "episode") return productions.find(({ episode }) => episode === task.n - 1);
  if (!("productionId" in task)) return undefined;
  const named = productions.find(({ id }) => id === task.productionId);
  if (!named) throw new Error(tm("errors.unknownProduction"));
  return named;
}

/** A price is read while `quoting`: nothing else may tell it from the run that it is for. */
export function agentPlan(
  desk: Pick<Desk, "store"> & Models,
  { task, modelKey, prepared }: PlanAsk,
  quoting = false,
): RunPlan {
  const store = requireStore(desk);
  const state = store.state();
  const { file, characters, productions } = state;
  const writes = isWriting(task.task);
  const show = writes && file.show ? writingShow(file.show, productions, task) : undefined;
  const context: TaskContext = {
    file: show ? { ...file, show } : file,
    characters,
    production: productionOf(task, productions),
    watch: prepared?.task === "watch" ? prepared.frames : undefined,
    originality: prepared?.task === "originality" ? prepared.images : undefined,
  };
  const plan = planOf(task, quoting ? pricedContext(task, context) : context);

  const chosen = modelKey ?? textModelOf(show);
  const text = writerText(desk);
  const writer = resolveWriter({
    chosen,
    text,
    reach: reachOf(desk.connections.list()),
    room: { prompt: promptTokenGuess(plan.messages), answer: plan.minTokens },
  });
  const key = writer.key ?? writer.blocked.model;
  const { provider, model } = modelRef(key);
  const price = textPrice(text, key);
  const tokens = promptTokenBound(plan.messages);
  return {
    store,
    state,
    plan,
    key,
    target: { provider: providerSpec(provider).id, model },
    price,
    tokens,
    worst: price && textCeiling(price, tokens, plan.maxTokens),
    writer,
    crew: show?.crew,
    chosen,
    ...(writes && { basis: writingBasis(file.show, productions, task) }),
  };
}

/** Why no model can run the task, in the creator's words. */
export function writerRefusal(desk: Models, blocked: WriterBlock): string {
  const model = writerLabel(desk, blocked.model);
  if (blocked.code === "connect") {
    const { provider } = blocked;
    return findProvider(provider)?.access === "system"
      ? tm("errors.apple.unavailable")
      : tm("errors.writerConnect", { model, provider: providerName(provider) });
  }
  const need = count(blocked.need);
  return blocked.window === undefined
    ? tm("errors.writerWindowUnread", { model, need })
    : tm("errors.writerWindow", { model, need, window: count(blocked.window) });
}

/** By sequence, the shots that a rewrite replaces. */
function readBy(
  { productionId, shotId }: Extract<AgentTask, { task: "rewrite" }>,
  productions: readonly Production[],
): Shot[][] {
  const production = productions.find(({ id }) => id === productionId);
  const sequences = production ? writerProduction(production).sequences : [];
  return sequences.map(({ shots }) =>
    shots.filter(({ id }) => shotId === undefined || id === shotId),
  );
}

/** What the run's draft keeps of its task, and of the show as the writer reads it: it may change before the answer lands. */
export function draftFacts(
  task: AgentTask,
  {
    file: { show },
    characters,
    productions,
  }: Pick<FolderState, "file" | "characters" | "productions">,
): Pick<DraftFacts, "asked" | "episode" | "shotId" | "known" | "read"> {
  const known = (n?: number) => show && { known: knownNames(show, characters, n) };
  switch (task.task) {
    case "show":
      return { asked: show?.idea ?? "" };
    case "episode":
      return { episode: task.n, ...known(task.n) };
    case "rewrite": {
      const { note: asked, shotId } = task;
      return {
        asked,
        ...(shotId !== undefined && { shotId }),
        ...known(),
        read: readBy(task, productions),
      };
    }
    default:
      return {};
  }
}
