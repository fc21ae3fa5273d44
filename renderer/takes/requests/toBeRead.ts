/**
 * Whether the words around a name, an abbreviation or a number say that it is written on something in frame. Each list
 * is in English, French, Spanish, German, Portuguese and Italian, in this order; what two of them share stands once.
 */

const anyOf = (...languages: string[]): string => `(?:${languages.join("|")})`;

/** What stands behind these is written, whatever follows. */
const MARKED = anyOf(
  "(?:marked|labell?ed|stamped|engraved|printed)(?: with)?|addressed to|spell(?:s|ing)?|name",
  "(?:marqu|grav|imprim|adress)ée?s?(?: à)?|écrit|[Oo]n lit|nom",
  "(?:marcad|grabad|escrit)[oa]s?|se lee|nombre",
  "(?:markiert|graviert|beschriftet)(?: mit)?|adressiert an|(?:[Dd]a|wo)rauf steht|Aufschrift|Namen?",
  "gravad[oa]s?|lê-se|nome",
  "(?:marcat|incis|scritt)[oa]|si legge",
);

/** Things do these, and people, who show the way and say no. */
const READS = anyOf(
  "(?:read|say|show|display|blink)(?:s|ing)?|flashes",
  "dit|indique|affiche|marque|montre",
  "dice|pone|marcan?(?: las?)?|muestra|indica",
  "[Aa]uf [^.,:]+ steht|zeigt",
  "diz|mostra|exibe",
  "segna(?: le?)?",
);

/** What a sentence goes on with behind what was read. Any other word belongs to it, as in "reads 12 pages". */
const GOES_ON = anyOf(
  "and|as|at|but|for|from|in|on|over|to|under|until|when|while|with",
  "au|avec|dans|et|mais|pendant|pour|puis|quand|sous|sur|à",
  "con|en|mientras|para|pero|sobre|y",
  "auf|aber|bis|im|mit|und|unter|vor|während",
  "com|e|em|enquanto|mas|por|quando",
  "ma|mentre|nel|per",
);

/** These show somebody, and not their name. */
const PICTURE = "photo|foto|picture|cctv|mirror|miroir|espe[jl]|specchi|spiegel";

/** Stands in the place of what may be there to be read. */
const IT = "\0";
const START = "(?<!\\p{L})";
const END = "(?!\\p{L})";

const IS_MARKED = new RegExp(
  `${START}(?:${MARKED}|(?:that|which|qui|que|che) ${READS})[\\s:]+${IT}|auf de[mr] ${IT} steht|(?:«\\s?|["»“„‘])${IT}`,
  "u",
);
const IS_READ = new RegExp(`${START}${READS}[\\s:]+${IT}`, "u");
const IS_LISTED = new RegExp(`:\\s?${IT}`, "u");
const HAS_MORE = new RegExp(`${IT}\\p{Zs}(?!${GOES_ON}${END})\\p{L}`, "u");
/** A time, a price or a measure counts nothing, as in "shows 23:15 sharp". */
const IS_WHOLE = /[\p{Sc}%°]|\d\p{Zs}?[:h]/u;
const SHOWS_SOMEBODY = new RegExp(`(?:${PICTURE})\\p{L}* \\p{L}+ ${IT}`, "iu");
/** As in "Ines says NO". Things have capitals in German, too. */
const SOMEBODY_SAYS = new RegExp(`${START}\\p{Lu}\\p{L}{2,} (?!zeigt|steht)\\p{L}+ ${IT}`, "u");

export function isToBeRead(before: string, piece: string, after: string, isName: boolean): boolean {
  const words = before + IT + after;
  if (IS_MARKED.test(words)) return true;
  if (HAS_MORE.test(words) && !IS_WHOLE.test(piece)) return false;
  return isName
    ? IS_READ.test(words) && !SHOWS_SOMEBODY.test(words)
    : IS_LISTED.test(words) ||
        (IS_READ.test(words) && (/\d/u.test(piece) || !SOMEBODY_SAYS.test(words)));
}
