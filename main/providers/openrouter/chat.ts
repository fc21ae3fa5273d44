/*
 * Turns a chat call into one streamed request and gathers the chunks of the answer in a `TextRun`.
 * `streamChat` hands the body from `chatBody` to `streamAnswer`, along with `hear`, which reads a
 * chunk, writes what it finds into the run and passes text on to the listener. The services share
 * this path; only OpenRouter is asked to include usage and may be sent pictures.
 */
import { costOf, type Fields, fieldsOf, num, objects } from "../fields.ts";
import type { RequestHeaders } from "../http.ts";
import { type Heard, type Patience, streamAnswer } from "../text/answer.ts";
import { hasPicture, type Message, type TextListener, type TextRun } from "../textRun.ts";
import { keyHeaders, OPENROUTER } from "./access.ts";

/** One chat completion as it streams, from any service that speaks this protocol. */

export interface ChatService {
  provider: typeof OPENROUTER | "OpenAI" | "Ollama";
  base: string;
  headers: RequestHeaders;
}

export interface ChatCall extends ChatService, TextListener, Patience {
  model: string;
  messages: readonly Message[];
  maxTokens: number;
  /** The field that carries `maxTokens`. */
  capField?: "max_tokens" | "max_completion_tokens";
  /** Asks for a JSON object. */
  json?: boolean | undefined;
  /**
   * Spread last into the body, so a field here replaces one of the same name, even `model` or
   * `stream`.
   */
  extra?: Fields;
}

export const chatOpenRouter = (key: string, base: string): ChatService => ({
  provider: OPENROUTER,
  base,
  headers: keyHeaders(key),
});

/* The request */

const contentOf = (content: Message["content"]) =>
  typeof content === "string"
    ? content
    : content.map((part) =>
        part.type === "text"
          ? part
          : {
              type: "image_url",
              image_url: { url: `data:${part.mediaType};base64,${part.data}` },
            },
      );

const chatBody = (call: ChatCall): Fields => ({
  model: call.model,
  messages: call.messages.map(({ role, content }) => ({ role, content: contentOf(content) })),
  [call.capField ?? "max_tokens"]: call.maxTokens,
  stream: true,
  ...(call.provider === OPENROUTER && { usage: { include: true } }),
  ...(call.json && { response_format: { type: "json_object" } }),
  ...call.extra,
});

/* The answer */

function countUsage(run: TextRun, usage: Fields): void {
  const reasoning = num(fieldsOf(usage.completion_tokens_details).reasoning_tokens);
  // Usage without a cost leaves an earlier cost in place, while the token counts below are
  // replaced as a whole, not added up.
  run.costUsd = costOf(usage) ?? run.costUsd;
  run.tokens = {
    input: num(usage.prompt_tokens),
    output: num(usage.completion_tokens),
    ...(reasoning !== undefined && { reasoning }),
  };
}

function hear(chunk: Fields, run: TextRun, { onToken, onThinking }: TextListener): Heard {
  // A chunk without choices, such as one that carries only usage, is read as an empty choice.
  const [choice = {}] = objects(chunk.choices);
  const { content, reasoning, reasoning_details: details } = fieldsOf(choice.delta);
  if (typeof chunk.model === "string") run.model = chunk.model;
  if (choice.finish_reason === "length") run.cappedAtMax = true;
  if (choice.finish_reason === "content_filter") run.refused = true;
  // Empty content does not count as text, so a chunk that has it beside reasoning is still
  // reported as thinking.
  if (typeof content === "string" && content !== "") {
    run.text += content;
    onToken(content);
  } else if (reasoning || objects(details).length > 0) onThinking?.();
  if (chunk.usage) countUsage(run, fieldsOf(chunk.usage));
  // Any finish reason makes the answer whole, also one that marks it as capped or refused.
  return choice.finish_reason ? "whole" : "part";
}

export async function streamChat(call: ChatCall): Promise<TextRun> {
  const { provider, base, headers, messages, signal, silenceMs } = call;
  // Checked before anything is sent. The function is async, so the caller gets a rejected promise.
  if (provider !== OPENROUTER && messages.some(hasPicture)) {
    throw new Error(`${provider}: image parts in text runs require OpenRouter.`);
  }
  const url = `${base}/chat/completions`;
  return streamAnswer(
    { provider, url, headers, body: chatBody(call), signal, silenceMs },
    { hear: (chunk, run) => hear(chunk, run, call), endMark: "[DONE]" },
  );
}
