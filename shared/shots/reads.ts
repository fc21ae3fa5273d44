import type { Shot, Take } from "../records.ts";
import { lineText } from "./freshness.ts";

/** What a read says, beside its shot's line as it is written now. */

const TAG = /^\[[^\]]*\] /u;
const SPOKEN = /[\p{L}\p{N}]/u;

type Read = Pick<Take, "prompt">;

/** What a read says: one whose line begins with a bracket has no tag. */
const saidIn = ({ prompt }: Read): string[] =>
  [prompt, prompt.replace(TAG, "")].map((said) => said.trim());

/** The read goes on where the shot's line ends: that was cut since, and its rest may have a shot of its own. */
export function saysMore(read: Read, shot: Shot): boolean {
  const line = lineText(shot);
  return saidIn(read).some((said) => said.startsWith(line) && SPOKEN.test(said.slice(line.length)));
}

/** What of a text is heard: its letters, in a row. */
export const spoken = (text: string): string =>
  text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]/gu, "");

/** The read says other words than the shot's line. A comma, another voice or another delivery are none. */
export const saysOther = (read: Read, shot: Shot): boolean =>
  !saidIn(read).some((said) => spoken(said) === spoken(lineText(shot)));
