/*
 * Puts a question to one service and turns the reply into facts about the account. Each entry of
 * the table takes the provider's context and resolves to an answer, or throws when the service
 * can't be asked or refuses. Resolving is itself the sign that the key works, so an empty
 * `account` is still a yes.
 */
import type { AccountFact, ProviderInfo } from "../../shared/connections.ts";
import type { ProviderId } from "../../shared/records.ts";
import { ping } from "./byteplus.ts";
import type { ProviderContext } from "./contracts.ts";
import { subscription } from "./elevenlabs.ts";
import { Refusal, refusesKey } from "./failures.ts";
import { bearer, getJson } from "./http.ts";
import { ollamaServes, serverAddress } from "./ollama.ts";
import { accountFacts, readAccount } from "./openrouter/account.ts";
import { balance } from "./runware/account.ts";
import { statusAlone } from "./scrub.ts";
import { anthropicHeaders } from "./text/anthropic.ts";

/** The one free question that shows, at each service, whether it takes a key and what its account holds. */

export type AccountAnswer = Pick<ProviderInfo, "account" | "models" | "elsewhere">;

type Question = (ctx: ProviderContext) => Promise<AccountAnswer>;

const KEY_MS = 10_000;
const SERVER_MS = 5_000;

/**
 * The record type demands an entry for each provider id except "apple": a new id without a
 * question here does not compile.
 */
export const QUESTIONS: Readonly<Record<Exclude<ProviderId, "apple">, Question>> = {
  async openrouter(ctx) {
    const reading = await readAccount(ctx);
    const { readBalance, readKey, failure } = reading;
    // One of the two readings is enough, and a failure of the other is then passed over.
    if (readBalance || readKey) return { account: accountFacts(reading) };
    // Only a refusal that blames the key is reworded, and it keeps its status. Other failures pass
    // unchanged.
    if (failure instanceof Refusal && refusesKey(failure)) {
      throw new Refusal("OpenRouter did not accept this key.", failure.status);
    }
    throw failure ?? new Error("OpenRouter: the answer tells nothing of this key.");
  },

  async byteplus(ctx) {
    // The facts below are fixed, so the ping alone decides: if it throws, no account is told.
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
    // Compared with undefined, since 0 used is a real count. If either number is missing, the fact
    // is left out.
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
    const url = `${base}/models?limit=1`;
    // The reply is dropped; what counts is that the request did not fail.
    await getJson(url, anthropicHeaders(key), "Anthropic", KEY_MS, statusAlone);
    return { account: [] };
  },

  async openai({ key, base }) {
    await getJson(`${base}/models`, bearer(key), "OpenAI", KEY_MS, statusAlone);
    return { account: [] };
  },

  async ollama({ key: pasted }) {
    // What stands in the key's place here is the server's address.
    const address = serverAddress(pasted);
    const tags = await getJson(`${address}/api/tags`, {}, "Ollama", SERVER_MS, statusAlone);
    const { models, elsewhere } = ollamaServes(address, tags);
    return {
      account: [{ key: "localModels", count: models.length }],
      models,
      ...(Object.keys(elsewhere).length > 0 && { elsewhere }),
    };
  },
};
