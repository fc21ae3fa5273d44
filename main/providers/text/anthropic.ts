/*
 * Asks for a streamed message and turns the service's events into a `TextRun`. `streamAnthropic`
 * builds the request and hands `streamAnswer` a `hear` bound to the caller's `onToken`;
 * `streamAnswer` does the sending, waiting and failing, and calls `hear` once for each event that
 * is no error.
 */
import { type Fields, fieldsOf, num, text } from "../fields.ts";
import type { Endpoints } from "../hosts.ts";
import type { RequestHeaders } from "../http.ts";
import type { TextListener, TextMessage, TextRun } from "../textRun.ts";
import { type Heard, type Patience, streamAnswer } from "./answer.ts";

/** Anthropic's own message stream. */

export interface AnthropicCall extends TextListener, Patience {
  model: string;
  messages: readonly TextMessage[];
  maxTokens: number;
  endpoints: Pick<Endpoints, "anthropic">;
}

export const anthropicHeaders = (key: string): RequestHeaders => ({
  "x-api-key": key,
  "anthropic-version": "2023-06-01",
});

/**
 * The token counts are set, not added up: the output count in a `message_delta` is already the
 * total so far.
 */
function hear(event: Fields, run: TextRun, onToken: TextListener["onToken"]): Heard {
  const { type, message, usage } = event;
  const delta = fieldsOf(event.delta);
  if (type === "message_start") {
    run.tokens.input = num(fieldsOf(fieldsOf(message).usage).input_tokens);
  } else if (type === "message_delta") {
    run.tokens.output = num(fieldsOf(usage).output_tokens);
    if (delta.stop_reason === "max_tokens") run.cappedAtMax = true;
    if (delta.stop_reason === "refusal") run.refused = true;
  } else if (type === "content_block_delta" && delta.type === "text_delta") {
    const piece = text(delta.text) ?? "";
    run.text += piece;
    if (piece !== "") onToken(piece);
  }
  if (type === "message_stop") return "over";
  // The stop reason comes after the last text. From "said" on, a stop by the caller keeps the
  // answer, but a stream that merely ends before `message_stop` still counts as cut off.
  return delta.stop_reason ? "said" : "part";
}

export async function streamAnthropic(key: string, call: AnthropicCall): Promise<TextRun> {
  const { model, messages, maxTokens, endpoints, signal, silenceMs, onToken } = call;
  // System messages leave the list for a field of their own: "A" and "B" become "A\n\nB", and with
  // none the field is left out.
  const system = messages
    .filter(({ role }) => role === "system")
    .map(({ content }) => content)
    .join("\n\n");
  const request = {
    provider: "Anthropic",
    url: `${endpoints.anthropic}/messages`,
    headers: anthropicHeaders(key),
    body: {
      model,
      max_tokens: maxTokens,
      stream: true,
      ...(system !== "" && { system }),
      messages: messages.filter(({ role }) => role !== "system"),
    },
    signal,
    silenceMs,
  };
  const run = await streamAnswer(request, { hear: (event, run) => hear(event, run, onToken) });
  return { ...run, model };
}
