import { OLLAMA_ADDRESS } from "../../../shared/catalog/providers.ts";
import type { Endpoints } from "../hosts.ts";
import { bearer } from "../http.ts";
import { chatOpenRouter, streamChat } from "../openrouter/chat.ts";
import {
  hasPicture,
  type Message,
  type TextListener,
  type TextMessage,
  type TextRun,
} from "../textRun.ts";
import { callWith } from "../withoutKey.ts";
import type { Patience } from "./answer.ts";
import { streamAnthropic } from "./anthropic.ts";
import { APPLE_REASONING, streamApple } from "./apple.ts";

/** The one way to a text model, whoever serves it. */

export interface TextCall extends TextListener, Patience {
  provider: string;
  /** The creator's key; for Ollama the address of the server, for Apple the path of the helper. */
  access?: string | null | undefined;
  /** As the provider names it. */
  model: string;
  messages: readonly Message[];
  maxTokens: number;
  /** The least that the answer needs. */
  minTokens?: number | undefined;
  /** Asks for a JSON answer. */
  json: boolean;
  endpoints: Endpoints;
  /** The most that OpenRouter may let a provider charge: USD per million tokens, and per request. */
  maxPrice?: { prompt: number; completion: number; request?: number } | undefined;
}

const AGENT_REASONING_EFFORT = "low";

/** OpenRouter alone takes pictures. */
const textOf = ({ role, content }: Message): TextMessage => ({
  role,
  content:
    typeof content === "string"
      ? content
      : content.flatMap((part) => (part.type === "text" ? [part.text] : [])).join("\n"),
});

/** The window words the code. */
function needed(access: TextCall["access"], missing: "missing_key" | "missing_helper"): string {
  if (!access) throw new Error(missing);
  return access;
}

export const streamText = (call: TextCall): Promise<TextRun> =>
  callWith(call.access ?? "", () => streamFrom(call));

async function streamFrom(call: TextCall): Promise<TextRun> {
  const { provider, access, json, minTokens, maxPrice, endpoints, ...asked } = call;
  if (provider === "openrouter") {
    return streamChat({
      ...chatOpenRouter(needed(access, "missing_key"), endpoints[provider]),
      ...asked,
      json,
      extra: {
        reasoning: { effort: AGENT_REASONING_EFFORT },
        ...(maxPrice && { provider: { max_price: maxPrice } }),
      },
    });
  }

  if (asked.messages.some(hasPicture)) {
    throw new Error(`${provider}: image parts in text runs require OpenRouter.`);
  }
  const worded = { ...asked, messages: asked.messages.map(textOf) };
  switch (provider) {
    case "openai":
      return streamChat({
        provider: "OpenAI",
        base: endpoints[provider],
        headers: bearer(needed(access, "missing_key")),
        ...worded,
        json,
        capField: "max_completion_tokens",
        extra: { stream_options: { include_usage: true } },
      });
    case "ollama": {
      const address = (access || OLLAMA_ADDRESS).replace(/\/$/, "");
      return streamChat({ provider: "Ollama", base: `${address}/v1`, headers: {}, ...worded });
    }
    case "anthropic":
      return streamAnthropic(needed(access, "missing_key"), { ...worded, endpoints });
    case "apple":
      return streamApple(needed(access, "missing_helper"), {
        ...worded,
        minTokens,
        reasoning: APPLE_REASONING[AGENT_REASONING_EFFORT],
      });
    default:
      throw new Error(`${provider} does not serve text models.`);
  }
}
