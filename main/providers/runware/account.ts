import { randomUUID } from "node:crypto";
import type { ProviderContext } from "../contracts.ts";
import { fieldsOf, num } from "../fields.ts";
import { ask } from "./tasks.ts";

/** What the key can still spend. */
export async function balance(ctx: ProviderContext): Promise<{ usd: number }> {
  const task = { taskType: "accountManagement", taskUUID: randomUUID(), operation: "getDetails" };
  const { results } = await ask(ctx, task);
  const told = results[0]?.balance;
  const usd = num(told) ?? num(fieldsOf(told).amount);
  if (usd === undefined) throw new Error("Runware did not say what the key can spend.");
  return { usd };
}
