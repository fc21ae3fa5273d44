import {
  type Asked,
  type Desk,
  type Fields,
  fields,
  list,
  type Reply,
  type Turn,
  text,
} from "./exchange.ts";
import { type Message, write } from "./writer.ts";

/** Texts as they stream: the chats of OpenAI, whose protocol OpenRouter and Ollama speak too. */

/** One server-sent event. */
export const event = (data: unknown): string =>
  `data: ${typeof data === "string" ? data : JSON.stringify(data)}\n\n`;

export interface Written {
  model: string;
  /** The end of what was asked: it tells one request from another. */
  prompt: string;
  pieces: string[];
  /** Why the answer ended. */
  end: "stop" | "length" | "content_filter";
  promptTokens: number;
  answerTokens: number;
}

const BYTES_PER_TOKEN = 4;
const tokens = (words: string): number => Math.ceil(Buffer.byteLength(words) / BYTES_PER_TOKEN);

/** A picture counts as one, however many bytes it is sent in. */
const PICTURE = "p".repeat(1000 * BYTES_PER_TOKEN);
const isPicture = (member: string, value: unknown): boolean =>
  typeof value === "string" && (member === "data" || value.startsWith("data:image/"));
const askedTokens = (messages: readonly Message[]): number =>
  tokens(JSON.stringify(messages, (name, value) => (isPicture(name, value) ? PICTURE : value)));

/** Writes what a request asks for, or what its turn says. */
export function written(
  ask: Fields,
  maxTokens: number,
  turn: Turn,
  system: Message[] = [],
): Written {
  const { capped = false, refuses = false } = turn;
  const messages = [...system, ...(list(ask.messages) as Message[])];
  const answer = turn.text ?? (capped || refuses ? "" : write(messages));
  return {
    model: text(ask.model),
    prompt: text(messages.at(-1)?.content),
    pieces: answer.match(/.{1,24}/gsu) ?? [],
    end: refuses ? "content_filter" : capped ? "length" : "stop",
    promptTokens: askedTokens(messages),
    answerTokens: capped ? maxTokens : tokens(answer),
  };
}

/** `usage` is what the service counts besides the tokens; none when it was not asked to count. */
export function chatEvents(
  { model, pieces, end, promptTokens, answerTokens }: Written,
  usage: Fields | undefined,
): string[] {
  const chunk = (delta: object, more: object = {}) =>
    event({ model, choices: [{ delta, ...more }] });
  const counts = { prompt_tokens: promptTokens, completion_tokens: answerTokens };
  return [
    ...pieces.map((content) => chunk({ content })),
    chunk({}, { finish_reason: end }),
    ...(usage ? [event({ model, choices: [], usage: { ...counts, ...usage } })] : []),
    event("[DONE]"),
  ];
}

/** A service that reports no cost, and counts only when asked to. */
export function chat({ body }: Asked, desk: Desk, turn: Turn): Reply {
  const ask = fields(body);
  const answer = written(ask, Number(ask.max_completion_tokens ?? ask.max_tokens), turn);
  desk.charge({ operation: "text", model: answer.model, prompt: answer.prompt, usd: 0 }, turn);
  const counts = fields(ask.stream_options).include_usage === true;
  return { events: chatEvents(answer, counts ? {} : undefined) };
}
