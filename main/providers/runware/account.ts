import { randomUUID } from "node:crypto";
import type { ProviderContext } from "../contracts.ts";
import { fieldsOf, num } from "../fields.ts";
import { ask } from "./tasks.ts";

/** What the key can still spend. */
export async function balance(ctx: ProviderContext): Promise<{ usd: number }> {
  const task = { taskType: "accountManagement", taskUUID: randomUUID(), operation: "getDetails" };
  const { results } = await ask(ctx, task);
  const told = results[0]?.balance;
  const { amount, freeBalance } = fieldsOf(told);
  // Whether the first holds the second is not said: the larger one is never too much.
  const amounts = [told, amount, freeBalance].map(num).filter((usd) => usd !== undefined);
  if (amounts.length === 0) throw new Error("Runware did not say what the key can spend.");
  return { usd: Math.max(...amounts) };
}
