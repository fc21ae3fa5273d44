/**
 * Whether a description says of a name, an abbreviation or a number that it is there to be read in frame. The words
 * around tell: in English, French, Spanish, German, Portuguese and Italian, in this order.
 */

const anyOf = (...languages: string[]): string => `(?:${languages.join("|")})`;

/** What stands behind these is written on something. */
const MARKED = anyOf(
  "(?:marked|labell?ed|stamped|engraved|inscribed|printed)(?: with)?|addressed to|spell(?:s|ing)?",
  "(?:marqu|étiquet|grav|tamponn|immatricul|adress)ée?s?(?: à)?|écrit|[Oo]n(?: peut)? lit|inscription",
  "(?:marcad|etiquetad|grabad|rotulad)[oa]s?|escrito|se lee",
  "(?:beschriftet|markiert|graviert|gestempelt|bedruckt)(?: mit)?|adressiert an|(?:[Dd]a|wo)rauf steht|lautet|Aufschrift|Kennzeichen",
  "(?:marcad|etiquetad|gravad)[oa]s?|escrito|lê-se",
  "(?:marcat|etichettat|incis)[oaie]|scritt[oa]|si legge",
);

/** Things do these, and people, who read aloud, show papers and say no. */
const READS = anyOf(
  "reads?|reading|says?|saying|shows?|showing|displays?|displaying|flashes|blinks|names?|words?",
  "dit|disent|indique|affiche|marque|montre|annonce|noms?|mots?",
  "dice|pone|marcan?(?: las?)?|muestra|indica|nombres?|palabras?",
  "diz|marcam?(?: as?)?|mostra|exibe|nomes?|palavras?",
  "segna(?: le?)?|parol[ae]",
);
const READS_IN_GERMAN = "(?:steht|stehen|zeigt|zeigen|Namen?|Worte?)";

/** What shows somebody, and not their name. */
const PICTURE = anyOf(
  "photo|picture|image|portrait|painting|mirror|monitor|camera|video|film|footage|tape",
  "miroir",
  "foto|imagen|retrato|espejo",
  "bild|spiegel|kamera",
  "imagem|espelho",
  "immagine|ritratto|specchio",
);

/** What a sentence goes on with behind what is read. Any other word belongs to it, as in "reads 12 pages". */
const GOES_ON = anyOf(
  "and|as|at|above|across|behind|below|beneath|beside|but|for|from|in|into|next|on|over|through|to|under|until|when|where|while|with",
  "au|aux|avec|contre|dans|depuis|derrière|en|et|mais|pendant|pour|puis|quand|sous|sur|tandis|à",
  "bajo|con|cuando|desde|hasta|mientras|para|pero|sobre|tras|y",
  "auf|aber|bis|hinter|im|mit|neben|über|und|unter|von|vor|während",
  "com|e|em|enquanto|mas|na|no|por|quando|sob",
  "da|dietro|ma|mentre|nel|per|sopra|sotto|sul|sulla",
);

/** Stands in the place of what may be there to be read. */
const IT = "\0";
const START = "(?<![\\p{L}\\p{M}])";
const END = "(?![\\p{L}\\p{M}])";
const BEFORE = `[\\s:«»"“„‘']*${IT}`;

/** Unlike a person's name, a thing begins with a small letter, or is "it". In German, only a script's names stand out. */
const THING = `${START}(?:\\p{Ll}[\\p{L}\\p{M}'’-]*|\\p{L}{2})\\p{Zs}`;
const THING_IN_GERMAN = `${START}\\p{L}\\p{Ll}+\\p{Zs}`;

const IS_MARKED = new RegExp(`${START}${MARKED}${BEFORE}`, "u");
const IS_READ = new RegExp(
  `(?:${THING}${READS}|${THING_IN_GERMAN}${READS_IN_GERMAN})${BEFORE}`,
  "u",
);
const IS_SHOWN = new RegExp(`${START}(?:${READS}|${READS_IN_GERMAN})${BEFORE}`, "u");
const IS_SOMEBODY = new RegExp(
  `(?:steht|stehen|${PICTURE}\\p{L}* (?:show|montr|muestr|mostr|zeig)\\p{L}*)${BEFORE}`,
  "iu",
);
const IS_QUOTED = new RegExp(`(?:«\\s?|(?<![^\\s(])["»“„‘'])${IT}`, "u");
const IS_ON_SIGN = new RegExp(`auf de[mr] ${IT} steh(?:t|en)${END}`, "u");
const IS_LISTED = new RegExp(`:\\s?${IT}`, "u");
const HAS_MORE = new RegExp(`${IT}\\p{Zs}(?!${GOES_ON}${END})\\p{L}`, "u");
/** The next word is the main clause's: "A phone that shows TOM buzzes". */
const ENDS_CLAUSE = new RegExp(`${START}(?:that|which|qui|que|che) \\p{L}+${BEFORE}`, "u");

/** Times, prices and measures count nothing. */
const EXACT = /[\p{Sc}%°]|\d\p{Zs}?[:h]/u;

/** How far the words around are looked at. */
const REACH = 60;

const around = (text: string, at: number, { length }: string): string =>
  text.slice(Math.max(0, at - REACH), at) + IT + text.slice(at + length, at + length + REACH);

export function isNameToRead(text: string, at: number, name: string): boolean {
  const words = around(text, at, name);
  if (IS_MARKED.test(words) || IS_QUOTED.test(words)) return true;
  if (!IS_READ.test(words) || IS_SOMEBODY.test(words)) return false;
  return !HAS_MORE.test(words) || ENDS_CLAUSE.test(words);
}

/** An abbreviation that a text may also only mention, or a number or word of two characters at least. */
export function isToBeRead(text: string, at: number, piece: string): boolean {
  const words = around(text, at, piece);
  if (IS_MARKED.test(words) || IS_ON_SIGN.test(words)) return true;
  if (EXACT.test(piece)) return IS_SHOWN.test(words);
  if (!IS_READ.test(words)) return false;
  return !HAS_MORE.test(words) || (ENDS_CLAUSE.test(words) && !/^\d+$/u.test(piece));
}

export function isSetOff(text: string, at: number, piece: string): boolean {
  const words = around(text, at, piece);
  return IS_QUOTED.test(words) || (IS_LISTED.test(words) && !HAS_MORE.test(words));
}
