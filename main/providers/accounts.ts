import type { AccountFact, ProviderInfo } from "../../shared/connections.ts";
import type { ProviderId } from "../../shared/records.ts";
import { readBody } from "./body.ts";
import { ping } from "./byteplus.ts";
import type { ProviderContext } from "./contracts.ts";
import { subscription } from "./elevenlabs.ts";
import { Refusal } from "./failures.ts";
import type { Fields } from "./fields.ts";
import { bearer, headersOf, type RequestHeaders, refusedOrFailed } from "./http.ts";
import { ollamaServes, serverAddress } from "./ollama.ts";
import { readAccount, spendableOf } from "./openrouter/account.ts";
import { balance } from "./runware/account.ts";
import { anthropicHeaders } from "./text/anthropic.ts";

/** The one free question that shows, at each service, whether it takes a key and what its account holds. */

export type AccountAnswer = Pick<ProviderInfo, "account" | "models" | "elsewhere">;

type Question = (ctx: ProviderContext, askedAt: string) => Promise<AccountAnswer>;

/** The window reads the status at the end of a failure. */
async function ask(
  provider: string,
  url: string,
  headers: RequestHeaders,
  timeoutMs: number,
): Promise<Fields> {
  const response = await fetch(url, {
    headers: headersOf(provider, headers),
    redirect: "error",
    signal: AbortSignal.timeout(timeoutMs),
  });
  const answer = await readBody(response);
  if (response.ok) return answer;
  throw refusedOrFailed(response.status, `${provider} ${response.status}`);
}

const KEY_MS = 10_000;
const SERVER_MS = 5_000;

async function openrouter(ctx: ProviderContext, askedAt: string): Promise<AccountAnswer> {
  const reading = await readAccount(ctx, askedAt);
  const { balance, keyLimit, keyUsage, readBalance, readKey, refusedWith } = reading;
  if (!readBalance && !readKey) {
    throw new Refusal("OpenRouter did not accept this key.", refusedWith);
  }
  const account: AccountFact[] = [];
  const spendable = spendableOf(reading);
  if (spendable) {
    const { amount: usd, ...bound } = spendable;
    account.push({ key: "spendable", usd, ...bound });
  }
  if (balance !== null) account.push({ key: "balance", usd: balance });
  if (keyLimit === null) account.push({ key: "keyUnknown" });
  else if (keyLimit === "uncapped") account.push({ key: "keyUncapped" });
  else account.push({ key: "keyLimit", usd: keyLimit });
  if (keyUsage !== null) account.push({ key: "keySpent", usd: keyUsage });
  return { account };
}

export const QUESTIONS: Readonly<Record<Exclude<ProviderId, "apple">, Question>> = {
  openrouter,

  async byteplus(ctx) {
    await ping(ctx);
    return {
      account: [
        { key: "models", text: "Seedream 5.0 Pro · Seedance 2.5" },
        { key: "region", text: "ap-southeast-1" },
      ],
    };
  },

  async elevenlabs(ctx) {
    const { tier, used, limit } = await subscription(ctx);
    const account: AccountFact[] = [];
    if (tier) account.push({ key: "plan", text: tier });
    if (limit !== undefined && used !== undefined) {
      account.push({ key: "charactersLeft", count: limit - used });
    }
    return { account };
  },

  async runware(ctx) {
    const { usd } = await balance(ctx);
    return {
      account: [
        { key: "spendable", usd, bound: "balance", complete: true },
        { key: "balance", usd },
      ],
    };
  },

  async anthropic({ key, base }) {
    await ask("Anthropic", `${base}/models?limit=1`, anthropicHeaders(key), KEY_MS);
    return { account: [] };
  },

  async openai({ key, base }) {
    await ask("OpenAI", `${base}/models`, bearer(key), KEY_MS);
    return { account: [] };
  },

  async ollama({ key: pasted }) {
    const address = serverAddress(pasted);
    const tags = await ask("Ollama", `${address}/api/tags`, {}, SERVER_MS);
    const { models, elsewhere } = ollamaServes(address, tags);
    return {
      account: [{ key: "localModels", count: models.length }],
      models,
      ...(Object.keys(elsewhere).length > 0 && { elsewhere }),
    };
  },
};
