/** When each record of the open folder was last written, on the desk's one clock of revisions. */
export interface Revisions {
  touch(file: string, rev: number): void;
  changedSince(file: string, rev: number): boolean;
}

/** A record that was not written since the opening counts as written then. */
export function createRevs(openedAt: number): Revisions {
  const written = new Map<string, number>();
  return {
    touch: (file, rev) => void written.set(file, rev),
    changedSince: (file, rev) => (written.get(file) ?? openedAt) > rev,
  };
}
