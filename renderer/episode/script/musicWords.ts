import { comesBack, cueOf, cutsOut, enteredAfter } from "../../../shared/cut/cues.ts";
import { currentLanguage } from "../../app/words.ts";

/** Words that a press puts into a scene's music cue: the cut understands them. */

export const MUSIC_WORDS = ["none", "back", "out", "before"] as const;

export type MusicWord = (typeof MUSIC_WORDS)[number];

/** The cue with a word's phrase in it. What the cue says already is not said twice. */
export function cueWithWord(cue: string, word: MusicWord, phrase: string): string {
  if (word === "before") return "";
  const said = cue.trim();
  if (word === "none" || cueOf(said) === undefined) return phrase;
  const saysSo = word === "out" ? cutsOut(said) : comesBack(said) && !enteredAfter(said);
  if (saysSo) return said;
  const [first = "", ...rest] = phrase;
  const goesOn = first.toLocaleLowerCase(currentLanguage()) + rest.join("");
  return `${said.replace(/(?<![\s.,;:])[\s.,;:]+$/, "")}, ${goesOn}`;
}
