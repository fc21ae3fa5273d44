import { bearer, type Service } from "./exchange.ts";

/** OpenAI. */

export const openai: Service = (asked) => {
  bearer(asked);
  if (asked.path === "/v1/models") {
    return { operation: "account", answer: () => ({ json: { data: [] } }) };
  }
  return undefined;
};
