import { fields, list, Refused, type Service, text } from "./exchange.ts";

/** The service that takes the monthly usage counts, one batch of events at a time. */
export const counts: Service = ({ method, path, body }) => {
  if (method !== "POST" || path !== "/batch/") return undefined;
  return {
    operation: "month",
    answer() {
      const { api_key: key, batch } = fields(body);
      if (text(key) === "" || list(batch).length === 0) throw new Refused(400, "No events.");
      return { json: { status: "Ok" } };
    },
  };
};
