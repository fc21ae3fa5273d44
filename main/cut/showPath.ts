import { existsSync, lstatSync, realpathSync } from "node:fs";
import { dirname, isAbsolute, resolve } from "node:path";
import { below } from "../store/within.ts";

const refused = () => new Error("invalid_payload");

/**
 * The absolute path of a file that a record or the window names in a show's folder. It throws where the path leaves
 * the folder, also through a link. A file that is `missing` may still be written there.
 */
export function showPath(root: string, relative: string, missing = false): string {
  if (relative === "" || relative.includes("\0") || isAbsolute(relative)) throw refused();
  const folder = resolve(root);
  const path = resolve(folder, relative);
  if (!below(path, folder)) throw refused();

  const realFolder = realpathSync(folder);
  let nearest = path;
  while (missing && !existsSync(nearest)) {
    // A link to nowhere: what is written there would land wherever it points.
    if (isLink(nearest)) throw refused();
    nearest = dirname(nearest);
  }
  const real = realpathSync(nearest);
  if (real !== realFolder && !below(real, realFolder)) throw refused();
  return path;
}

function isLink(path: string): boolean {
  try {
    return lstatSync(path).isSymbolicLink();
  } catch {
    return false;
  }
}
