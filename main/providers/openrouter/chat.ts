import { readBody, readEvents } from "../body.ts";
import { Uncertain } from "../failures.ts";
import { costOf, type Fields, fieldsOf, isFields, num, objects } from "../fields.ts";
import { headersOf, type RequestHeaders } from "../http.ts";
import { errorText, scrub } from "../scrub.ts";
import type { Message, TextListener, TextRun } from "../textRun.ts";
import { failedBeforeSend, postForText, type Response } from "../transport.ts";
import { keyHeaders, OPENROUTER } from "./access.ts";

/** One chat completion as it streams, from any service that speaks this protocol. */

const ANSWER_MS = 300_000;

export interface ChatService {
  provider: typeof OPENROUTER | "OpenAI" | "Ollama";
  base: string;
  headers: RequestHeaders;
}

export interface ChatCall extends ChatService, TextListener {
  model: string;
  messages: readonly Message[];
  maxTokens: number;
  /** The field that carries `maxTokens`. */
  capField?: "max_tokens" | "max_completion_tokens";
  /** Asks for a JSON object. */
  json?: boolean | undefined;
  extra?: Fields;
  /** The run's own stop. */
  signal?: AbortSignal | undefined;
}

export const chatOpenRouter = (key: string, base: string): ChatService => ({
  provider: OPENROUTER,
  base,
  headers: keyHeaders(key),
});

/* The request */

const hasPicture = ({ content }: Message): boolean =>
  typeof content !== "string" && content.some((part) => part.type === "image");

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

async function send(call: ChatCall): Promise<Response> {
  const { provider, base, signal } = call;
  const headers = headersOf(provider, call.headers);
  headers.set("Content-Type", "application/json");
  try {
    return await postForText(`${base}/chat/completions`, {
      headers,
      body: JSON.stringify(chatBody(call)),
      signal: signal ?? AbortSignal.timeout(ANSWER_MS),
    });
  } catch (cause) {
    signal?.throwIfAborted();
    throw failedBeforeSend(cause)
      ? new Error(`${provider}: could not reach the service.`, { cause })
      : new Uncertain(`${provider}: the answer was lost after the request left.`, undefined, {
          cause,
        });
  }
}

/* The answer */

interface Hearing {
  run: TextRun;
  begun: boolean;
  /** The service said that this was all. */
  whole: boolean;
}

function countUsage(run: TextRun, usage: Fields): void {
  const reasoning = num(fieldsOf(usage.completion_tokens_details).reasoning_tokens);
  run.costUsd = costOf(usage) ?? run.costUsd;
  run.tokens = {
    input: num(usage.prompt_tokens),
    output: num(usage.completion_tokens),
    ...(reasoning !== undefined && { reasoning }),
  };
}

function hear(chunk: Fields, heard: Hearing, { onToken, onThinking }: TextListener): void {
  const { run } = heard;
  const [choice = {}] = objects(chunk.choices);
  const { content, reasoning, reasoning_details: details } = fieldsOf(choice.delta);
  heard.begun = true;
  if (typeof chunk.model === "string") run.model = chunk.model;
  if (choice.finish_reason === "length") run.cappedAtMax = true;
  if (typeof content === "string" && content !== "") {
    run.text += content;
    onToken(content);
  } else if (reasoning || objects(details).length > 0) onThinking?.();
  if (chunk.usage) countUsage(run, fieldsOf(chunk.usage));
  if (choice.finish_reason) heard.whole = true;
}

/** Services mix other lines in between: what is no record is passed over. */
function chunkOf(data: string): Fields | undefined {
  try {
    const chunk: unknown = JSON.parse(data);
    return isFields(chunk) ? chunk : undefined;
  } catch {
    return undefined;
  }
}

const errorOf = (provider: string, error: unknown): string => {
  const { message } = fieldsOf(error);
  return scrub(`${provider}: ${typeof message === "string" ? message : "stream error"}`);
};

export async function streamChat(call: ChatCall): Promise<TextRun> {
  const { provider, messages, signal } = call;
  if (provider !== OPENROUTER && messages.some(hasPicture)) {
    throw new Error(`${provider}: image parts in text runs require OpenRouter.`);
  }
  const response = await send(call);
  if (!response.ok || !response.body) {
    throw new Error(errorText(provider, response.status, await readBody(response)));
  }

  const heard: Hearing = { run: { text: "", tokens: {} }, begun: false, whole: false };
  const open = (message: string, cause?: unknown) =>
    new Uncertain(message, heard.run.costUsd, { cause });
  let error: unknown;
  try {
    for await (const data of readEvents(response.body, { last: false })) {
      if (data === "[DONE]") heard.whole = true;
      const chunk = chunkOf(data);
      error = chunk?.error;
      if (error) break;
      if (chunk) hear(chunk, heard, call);
    }
  } catch (cause) {
    signal?.throwIfAborted();
    // Nothing is missing from an answer that had said its last word.
    if (!heard.whole) throw open(`${provider}: the connection dropped during the answer.`, cause);
  }
  if (error) {
    const message = errorOf(provider, error);
    throw heard.begun ? open(message) : new Error(message);
  }
  if (!heard.whole) throw open(`${provider}: the answer was cut off before its end.`);
  return heard.run;
}
