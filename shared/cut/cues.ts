import { wholeWords } from "../words.ts";

/**
 * What a scene's music cue says, in English or French. Cues are free text by the writer or the creator: a phrase
 * counts only where the cue says it in earnest, neither eased nor denied.
 */

/** A phrase list's source: one blank stands for any white space, an apostrophe for either kind. */
const phrases = (...sources: string[]): string =>
  sources.join("|").replaceAll(" ", "\\s+").replaceAll("'", "['’]");
const pattern = (source: string, flags = "iu") => new RegExp(source, flags);

const CUTS_OUT = pattern(
  `${wholeWords(
    phrases(
      "cuts? (?:out|off|dead)",
      "stops? (?:dead|short|abruptly|suddenly)",
      "drops out",
      "dies out",
      "goes dead",
      "record scratch",
    ),
  )}|${phrases(
    "s'arr[êe]te (?:net|brusquement|d'un coup)",
    "coup[eé]+ net",
    "se coupe",
    "s'interrompt",
  )}`,
);
const CRASHES_IN = pattern(
  wholeWords(
    phrases(
      "(?:crash|slam|burst|blast|kick|snap|explode)(?:e?s)? (?:back|in)",
      "back in",
      "[ée]clate",
    ),
  ),
);
const RETURNS = pattern(
  wholeWords(phrases("returns?", "comes? back", "revient", "reprend", "repart", "rentre")),
);
const EASES = pattern(
  `${wholeWords(
    "fades?|fading|softly|gently|slowly|gradually|creeps?|sneaks?|swells?|drifts?",
  )}|${phrases("doucement", "en fondu", "lentement", "progressivement", "s'estompe")}`,
);
const ON_THE_CUT = pattern(
  `${wholeWords(phrases("on the cut", "at the (?:start|top) of the scene"))}|(?<!\\p{L})${phrases(
    "(?:au|dès le) début de la scène",
  )}|${phrases("sur la coupe", "sur le cut")}`,
);

/** Clauses end at these marks and words. */
const CLAUSES = pattern(
  `([,;:.!?]|${wholeWords("then|but|and|while|before|after|puis|mais|et|avant|après")})`,
  "iu",
);
/** A clause that tells only how: it belongs to the one before. */
const MANNER = pattern(
  `^\\s*(?:(?:very|so|quite|really|rather|très|tout|si|assez|bien)\\s+)*(?:${phrases(
    "slowly|softly|gently|gradually|lentement|doucement|progressivement|en fondu",
  )})\\s*$`,
);
/** A negation with at most two words after it. The French n' stands against the word that it denies. */
const DENIED = pattern(
  `(?<!\\p{L})(?:(?:${phrases(
    "never|not|no|nor|no longer|don't|do not|doesn't|does not|won't|can't|cannot|shouldn't|mustn't|isn't|without",
    "jamais|sans|ne|pas de",
  )})\\s+|n['’]\\s*)(?:\\p{L}+\\s+){0,2}$`,
);

/** The most characters of a scene's cue. A show may come from anybody, and hold longer ones. */
export const CUE_MAX = 2000;

const NO_MUSIC = pattern(
  `^(?:${phrases("none|no music|silence|aucune?|pas de musique|sans musique")}|[-–—])\\s*\\.?$`,
);

/** A scene's cue, none when it has no words or says that there is no music. */
export function cueOf(music: string | undefined): string | undefined {
  const cue = music?.trim();
  return cue && !NO_MUSIC.test(cue) ? cue : undefined;
}

function says(music: string | undefined, list: RegExp): boolean {
  // Clauses stand at the even places, what ends them at the odd ones.
  const parts = (cueOf(music) ?? "").split(CLAUSES);
  return parts.some((clause, n) => {
    if (n % 2 === 1 || EASES.test(clause)) return false;
    const found = list.exec(clause);
    if (!found) return false;
    const eased = parts[n + 1] === "," && MANNER.test(parts[n + 2] ?? "");
    return !eased && !DENIED.test(`${clause.slice(0, found.index)} `);
  });
}

export const cutsOut = (music: string | undefined): boolean => says(music, CUTS_OUT);
export const crashesIn = (music: string | undefined): boolean => says(music, CRASHES_IN);
const returns = (music: string | undefined): boolean => says(music, RETURNS);
export const comesBack = (music: string | undefined): boolean => crashesIn(music) || returns(music);

const AFTER = pattern(wholeWords("after|après"));
/** An apostrophe in a word quotes nothing. Few marks may stand within a quotation: a cue can hold thousands. */
const QUOTED = pattern(
  `«([^«]+?)»|“([^“]+?)”|"([^"]+)"|‘([^‘]+?)’(?!\\p{L})|(?<!\\p{L})'([^']+(?:'[^']+){0,9}?)'(?!\\p{L})`,
  "u",
);

/** The quoted words after which a cue says the music enters; none when it comes back on the cut all the same. */
export function enteredAfter(music: string | undefined): string | undefined {
  // For each mark that opens a quotation its end is looked for: in a million of them that would take minutes.
  const cue = (cueOf(music) ?? "").slice(0, CUE_MAX);
  const after = AFTER.exec(cue);
  if (!after) return undefined;
  const rest = cue.slice(after.index + after[0].length);
  const quoted = QUOTED.exec(rest);
  if (!quoted) return undefined;
  const told = rest.slice(quoted.index + quoted[0].length);
  if (ON_THE_CUT.test(told) && comesBack(told)) return undefined;
  return quoted.slice(1).find(Boolean)?.trim() || undefined;
}
