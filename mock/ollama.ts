/*
 * Offers a model list and a chat route and gives undefined for other requests; matching the route
 * does no work yet, since the reply is built when its answer function is called.
 */
import { chat } from "./chat.ts";
import type { Service } from "./exchange.ts";

/** A creator's own Ollama server. It asks for no key. */

const MODELS = [
  { name: "llama3.2:3b" },
  { name: "qwen3:8b" },
  { name: "gpt-oss:120b-cloud", remote_host: "https://ollama.com:443" },
];

export const ollama: Service = (asked, desk) => {
  switch (`${asked.method} ${asked.path}`) {
    case "GET /api/tags":
      return { operation: "account", answer: () => ({ json: { models: MODELS } }) };
    case "POST /v1/chat/completions":
      return { operation: "text", answer: (turn) => chat(asked, desk, turn) };
    default:
      return undefined;
  }
};
