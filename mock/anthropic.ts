import { Refused, type Service } from "./exchange.ts";

/** Anthropic. */

export const anthropic: Service = ({ path, headers }) => {
  if (!headers["x-api-key"]) throw new Refused(401, "No API key was given.");
  if (path === "/v1/models")
    return { operation: "account", answer: () => ({ json: { data: [] } }) };
  return undefined;
};
