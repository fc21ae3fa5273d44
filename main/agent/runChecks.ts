import { modelRef } from "../../shared/catalog/names.ts";
import { findProvider, providerName } from "../../shared/catalog/providers.ts";
import type { TextRates } from "../../shared/catalog/types.ts";
import { WATCH_MODEL } from "../../shared/crews/crews.ts";
import { upToCents } from "../../shared/money.ts";
import { shownSpend } from "../../shared/takes/spend.ts";
import { isWriting } from "../../shared/task.ts";
import type { RunAsk } from "../handlers/deps.ts";
import { effectiveBudget, passesBudget, unknownSpend } from "../runner/budget.ts";
import { projectFileIn } from "../store/projectFileIn.ts";
import type { ProjectStore } from "../store/store.ts";
import { money, spentText } from "../strings/amounts.ts";
import { tm } from "../strings/lookup.ts";
import type { Desk } from "./desk.ts";
import { assertWatchSafe } from "./likenessGuard.ts";
import type { Balances } from "./money/balances.ts";
import { balanceWords, spendingFirst } from "./money/words.ts";
import { readPrice } from "./quotes.ts";
import { agentMoney, episodeCeiling } from "./runMoney.ts";
import {
  agentPlan,
  type PlanAsk,
  requireStore,
  writerLabel,
  writerRefusal,
  writerText,
} from "./runPlan.ts";
import type { RunPlan } from "./types.ts";

/**
 * What has to hold before a writer's run may cost anything: all that the button promised. Each check fails in the
 * creator's words, with nothing written, reserved or sent.
 */

/** `usd` is the most that the run may cost, `basis` what that price rests on. */
export type RunOrder = RunAsk & { usd: number; basis?: string | undefined };

export interface CheckedRun extends RunPlan {
  price: TextRates;
  worst: number;
  /** What the provider is reached by. */
  access: string;
}

const refuse = (words: string): never => {
  throw new Error(words);
};

/** A writing task goes to the show's own writer. */
const planAsk = ({ task, modelKey, prepared }: RunOrder): PlanAsk => ({
  task,
  modelKey: isWriting(task.task) ? undefined : modelKey,
  prepared,
});

/** The checks before the only wait: today's price of the model is read. Answers the folder that the run is for. */
export async function beforeReading(desk: Desk, order: RunOrder): Promise<ProjectStore> {
  const store = requireStore(desk);
  const { task } = order.task;
  if (isWriting(task)) {
    if (desk.connections.access("openrouter") === null) refuse(tm("show.connect"));
  } else if (order.prepared?.task !== task || order.modelKey !== WATCH_MODEL) {
    refuse(tm(task === "watch" ? "show.watchMissing" : "show.originalityMissing"));
  }
  await readPrice(desk, agentPlan(desk, planAsk(order)).key);
  return store;
}

/** All the others. They wait for nothing, so that what they find still holds when the run starts. */
export function checkRun(
  desk: Desk,
  balances: Balances,
  store: ProjectStore,
  order: RunOrder,
): CheckedRun {
  const { task, prepared } = order;
  // The folder may have been moved meanwhile.
  projectFileIn(store.root);
  desk.applier.stillWrites(store);
  const plan = agentPlan(desk, planAsk(order));
  checkWriter(desk, plan, order);
  const access = accessTo(desk, plan);
  const { price, worst } = priceOf(desk, plan);
  const run = { ...plan, price, worst, access };

  checkPrice(run, order);
  checkBudget(run);
  checkBalance(desk, balances, run);
  if (prepared) assertWatchSafe(store, prepared);
  if ("productionId" in task) {
    episodeCeiling(run.state, [{ productionId: task.productionId, usd: worst }]);
  }
  return run;
}

/** The run streams on exactly the model that its button showed. */
function checkWriter(desk: Desk, plan: RunPlan, { task, modelKey, usd, basis }: RunOrder): void {
  const { chosen, writer } = plan;
  if (isWriting(task.task)) {
    if (modelRef(chosen).provider !== "openrouter") refuse(tm("show.textModel"));
    const hasMoved = basis !== undefined && basis !== plan.basis;
    if (modelKey !== chosen || hasMoved) refuse(tm("errors.crewChanged"));
  }
  const refusal = desk.judge(task, chosen, usd);
  if (refusal !== null) refuse(refusal);
  if (writer.key === null) refuse(writerRefusal(desk, writer.blocked));
  else if (writer.key !== chosen) {
    refuse(tm("errors.writerChanged", { model: writerLabel(desk, writer.key) }));
  }
}

function accessTo({ connections }: Desk, { target: { provider } }: RunPlan): string {
  const access = connections.access(provider);
  if (access !== null) return access;
  return refuse(
    findProvider(provider)?.access === "system"
      ? tm("errors.apple.unavailable")
      : tm("errors.connectFirst", { provider: providerName(provider) }),
  );
}

function priceOf(desk: Desk, plan: RunPlan): Pick<CheckedRun, "price" | "worst"> {
  const { key, target, price, worst } = plan;
  if (price !== null && worst !== null) return { price, worst };
  const listed = writerText(desk).find((model) => model.key === key);
  const isUnread = target.provider === "openrouter" && listed && listed.pricedBy !== "providers";
  return refuse(tm(isUnread ? "errors.priceUnread" : "errors.noPrice", { model: target.model }));
}

/** Without a readable price on its button no run starts. */
function checkPrice({ worst }: CheckedRun, { usd }: RunOrder): void {
  const shown = Number.isFinite(usd) && usd >= 0 ? upToCents(usd) : undefined;
  if (shown === undefined || worst > shown + 1e-12) {
    refuse(tm("errors.priceChanged", { price: money(upToCents(worst), 2) }));
  }
}

function checkBudget({ state, worst }: CheckedRun): void {
  const budget = effectiveBudget(state.file.budgetUsd);
  if (budget === undefined) return;
  const files = unknownSpend(state);
  if (files.length > 0) {
    refuse(tm("errors.unreadableLedger", { count: files.length, files: files.join(", ") }));
  }
  const { totalUsd } = state.spend;
  if (!passesBudget(budget, totalUsd, worst)) return;
  const spent = spentText(shownSpend(state).totalUsd);
  refuse(
    totalUsd > budget
      ? tm("errors.overBudget", { spent, budget: money(budget, 2) })
      : tm("errors.wouldPassBudget", {
          run: money(upToCents(worst), 2),
          budget: money(budget, Number.isInteger(budget) ? 0 : 2),
          spent,
        }),
  );
}

function checkBalance({ settings }: Desk, balances: Balances, run: CheckedRun): void {
  const { short, ask } = agentMoney(balances, run);
  if (short) refuse(balanceWords(short, settings().hideAccount));
  if (ask) refuse(spendingFirst(ask));
}
