/*
 * Answers as Anthropic's API does, for the list of models and for messages. A request without a
 * key is refused first; then method and path choose an operation whose `answer` runs later with
 * its turn. Message texts come from `written`, shared with the chat services, and are wrapped here
 * in Anthropic's own events.
 */
import { event, written } from "./chat.ts";
import {
  type Asked,
  type Desk,
  fields,
  Refused,
  type Reply,
  type Service,
  type Turn,
} from "./exchange.ts";

/** Anthropic: its messages, which stream in a protocol of their own. */

const ENDS = { stop: "end_turn", length: "max_tokens", content_filter: "refusal" };

function message({ body }: Asked, desk: Desk, turn: Turn): Reply {
  const ask = fields(body);
  // The system text is a field of its own here, so it is put before the messages to be read and
  // counted with them.
  const system = ask.system === undefined ? [] : [{ role: "system", content: ask.system }];
  const answer = written(ask, Number(ask.max_tokens), turn, system);
  const { model, prompt, pieces, end, promptTokens, answerTokens } = answer;
  desk.charge({ operation: "text", model, prompt, usd: 0 }, turn);
  // `event` writes only the data line; this protocol names the event on a line above it.
  const said = (type: string, more: object = {}) => `event: ${type}\n${event({ type, ...more })}`;
  return {
    events: [
      said("message_start", { message: { model, usage: { input_tokens: promptTokens } } }),
      said("content_block_start", { index: 0, content_block: { type: "text", text: "" } }),
      said("ping"),
      ...pieces.map((text) =>
        said("content_block_delta", { index: 0, delta: { type: "text_delta", text } }),
      ),
      said("content_block_stop", { index: 0 }),
      said("message_delta", {
        delta: { stop_reason: ENDS[end] },
        usage: { output_tokens: answerTokens },
      }),
      said("message_stop"),
    ],
  };
}

export const anthropic: Service = (asked, desk) => {
  if (!asked.headers["x-api-key"]) throw new Refused(401, "No API key was given.");
  switch (`${asked.method} ${asked.path}`) {
    case "GET /v1/models":
      return { operation: "account", answer: () => ({ json: { data: [] } }) };
    case "POST /v1/messages":
      return { operation: "text", answer: (turn) => message(asked, desk, turn) };
    default:
      return undefined;
  }
};
