/** Whether a month's message holds anything that is nobody's business: its properties never should. */

export type Leak = "path" | "home" | "file" | "email" | "known_path" | "secret" | "word";

export interface Known {
  paths: readonly string[];
  secrets: readonly string[];
  words?: readonly string[];
}

/**
 * None of these has the g flag, with which test() would carry a position over from one message to
 * the next.
 */
const SHAPES: readonly (readonly [Leak, RegExp])[] = [
  ["path", /\/(Users|Volumes|private|home|var|tmp)\//],
  ["home", /(^|[\s"'(])~\//],
  ["file", /\b(file|tarn|mivo):\/\//i],
  ["email", /[\w.+-]+@[\w-]+\.[a-z]{2,}/i],
];

/** The kinds of what was found. */
export function leaks(body: string, { paths, secrets, words = [] }: Known): Leak[] {
  const lower = body.toLowerCase();
  // Texts below the least length are passed over, as they would turn up in ordinary words: "/a" is
  // too short for a path, "short" for a secret. Case counts here.
  const holds = (texts: readonly string[], least: number): boolean =>
    texts.some((text) => text.length >= least && body.includes(text));
  // Trimmed before measuring, so spaces don't help a word reach four letters: "fog" is ignored,
  // while " Harbour Lights " is found in any case.
  const hasWord = words
    .map((word) => word.trim().toLowerCase())
    .some((word) => word.length >= 4 && lower.includes(word));
  return [
    ...SHAPES.filter(([, shape]) => shape.test(body)).map(([kind]) => kind),
    ...(holds(paths, 4) ? (["known_path"] as const) : []),
    ...(holds(secrets, 8) ? (["secret"] as const) : []),
    ...(hasWord ? (["word"] as const) : []),
  ];
}
