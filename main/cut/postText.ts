import type { Production, Show } from "../../shared/records.ts";
import { oneLine } from "../../shared/words.ts";

/** The words to paste with a posted video. */
export function postText(options: {
  show: Pick<Show, "title">;
  production: Pick<Production, "title" | "logline">;
  /** Says in the show's language that models made it. */
  madeWith: string;
}): string {
  const show = oneLine(options.show.title);
  const title = oneLine(options.production.title);
  const logline = oneLine(options.production.logline);
  const lines = [show];
  if (title && title !== show) lines.push(title);
  if (logline) lines.push(logline);
  return [...lines, "", oneLine(options.madeWith), ""].join("\n");
}
