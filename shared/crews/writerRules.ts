import { oneLine } from "../words.ts";

/** The creator's own rules for the writer of a show. */

export const RULES_CAP = { count: 8, each: 2000, total: 4000 };

export const cleanRules = (rules: readonly string[]): string[] =>
  rules.map(oneLine).filter((rule) => rule !== "");

/** Which of the caps the rules pass, counted once they are clean. */
export function rulesOver(rules: readonly string[]): keyof typeof RULES_CAP | null {
  const lengths = cleanRules(rules).map((rule) => rule.length);
  if (lengths.length > RULES_CAP.count) return "count";
  if (lengths.some((length) => length > RULES_CAP.each)) return "each";
  return lengths.reduce((sum, length) => sum + length, 0) > RULES_CAP.total ? "total" : null;
}
