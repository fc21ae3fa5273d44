import { promptTokenBound, textCeiling } from "../../shared/catalog/runCost.ts";
import { textPrice } from "../../shared/catalog/textRates.ts";
import type { ProjectFile, Show } from "../../shared/records.ts";
import { startShow } from "../../shared/show/startShow.ts";
import type { AgentTask } from "../../shared/task.ts";
import type { RunAsk, ShowHandlerDeps } from "../handlers/deps.ts";
import { tm } from "../strings/lookup.ts";
import type { Desk } from "./desk.ts";
import { pricedContext } from "./plans/filledShow.ts";
import { plan } from "./plans/plan.ts";
import { agentPlan, type PlanAsk, writerText } from "./runPlan.ts";
import type { RunPlan } from "./types.ts";

/** What the window's buttons say that a run can cost. */

export type QuoteDeps = Pick<Desk, "store" | "catalog" | "connections" | "smoke">;

type NewShow = NonNullable<Parameters<ShowHandlerDeps["quote"]>[1]>;

/** Brings the price of a writer up to date. */
export async function readPrice({ catalog, smoke }: QuoteDeps, key: string): Promise<void> {
  if (!smoke) await catalog().readPrices([key]);
}

/** At today's prices. */
async function quotingPlan(desk: QuoteDeps, ask: PlanAsk): Promise<RunPlan> {
  await readPrice(desk, agentPlan(desk, ask, true).key);
  return agentPlan(desk, ask, true);
}

/** The project file of a show that has no folder yet. */
const draftFile = (show: Show): ProjectFile => ({
  schema: 1,
  id: "draft",
  createdAt: "",
  channel: { name: "", tagline: "", audience: "", promise: "", voice: "", destinations: [] },
  show,
});

async function draftQuote(
  desk: QuoteDeps,
  { task, modelKey }: RunAsk,
  { show, own }: NewShow,
): Promise<number | null> {
  await readPrice(desk, modelKey);
  const price = textPrice(writerText(desk), modelKey);
  if (!price) return null;
  const file = draftFile(startShow(show, tm("show.untitled"), own));
  const { messages, maxTokens } = plan(task, pricedContext(task, { file, characters: [] }));
  const usd = textCeiling(price, promptTokenBound(messages), maxTokens);
  // The window's form comes unchecked, its length too.
  return Number.isFinite(usd) ? usd : null;
}

/** The price is that of the asked model alone: none when another one would run the task, or when nobody can. */
export async function quoteAgent(
  desk: QuoteDeps,
  ask: RunAsk,
  newShow?: NewShow,
): Promise<number | null> {
  try {
    if (newShow) return await draftQuote(desk, ask, newShow);
    const { writer, worst } = await quotingPlan(desk, ask);
    return writer.key === ask.modelKey ? worst : null;
  } catch {
    return null;
  }
}

/** The price of the show's own writer, and what it rests on. Fails where there is nothing to write on any more. */
export async function quoteWriting(
  desk: QuoteDeps,
  task: AgentTask,
): Promise<{ usd: number | null; model: string; basis: string }> {
  const { worst: usd, chosen: model, basis = "" } = await quotingPlan(desk, { task });
  return { usd, model, basis };
}
