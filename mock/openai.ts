/*
 * Calls the bearer check ahead of route matching, so unknown paths go through it too, then offers
 * an empty model list and a chat route.
 */
import { chat } from "./chat.ts";
import { bearer, type Service } from "./exchange.ts";

/** OpenAI. */

export const openai: Service = (asked, desk) => {
  bearer(asked);
  switch (`${asked.method} ${asked.path}`) {
    case "GET /v1/models":
      return { operation: "account", answer: () => ({ json: { data: [] } }) };
    case "POST /v1/chat/completions":
      return { operation: "text", answer: (turn) => chat(asked, desk, turn) };
    default:
      return undefined;
  }
};
