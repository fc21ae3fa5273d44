import type { ReactNode } from "react";

/** What a `*.gallery.tsx` file draws, by name. */
export interface Drawings<Name extends string = string> {
  /** The file's own address, from which the gallery is built. */
  readonly from: string;
  readonly draw: Readonly<Record<Name, () => ReactNode>>;
}

export const drawings = <Name extends string>(
  from: string,
  draw: Record<Name, () => ReactNode>,
): Drawings<Name> => ({ from, draw });
