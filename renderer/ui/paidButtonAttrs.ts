import { marked } from "../app/marks.ts";

/** The marks of a press that may cost something, and of one whose price is being read. */
export const paidButtonAttrs = (usd: number | null | undefined, pending = false) => ({
  ...(usd !== 0 && marked("paid")),
  ...(pending && { "data-quote": "pending" }),
});
