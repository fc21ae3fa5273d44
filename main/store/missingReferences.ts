/** The references of a request that are no longer files of the folder: nothing is sent without them. */
export interface MissingReferences {
  code: "missing_reference";
  paths: string[];
  /** Their places in the request, from 1. */
  positions: number[];
  total: number;
}

export function missingReferences(
  references: readonly { path: string }[],
  has: (path: string) => boolean,
): MissingReferences | null {
  const missing = references
    .map(({ path }, i) => ({ path, position: i + 1 }))
    .filter(({ path }) => !has(path));
  return missing.length === 0
    ? null
    : {
        code: "missing_reference",
        paths: missing.map(({ path }) => path),
        positions: missing.map(({ position }) => position),
        total: references.length,
      };
}

export const missingReferencesSentence = ({ paths }: MissingReferences): string =>
  paths.length === 1
    ? "A reference image is no longer in the folder: nothing is sent without it."
    : `${paths.length} reference images are no longer in the folder: nothing is sent without them.`;
