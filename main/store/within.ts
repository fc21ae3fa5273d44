import { existsSync, lstatSync, realpathSync } from "node:fs";
import { dirname, isAbsolute, resolve, sep } from "node:path";

/** Whether a path that a record or a request names stays inside the folder. */

export const below = (path: string, folder: string): boolean =>
  path.startsWith(folder.endsWith(sep) ? folder : folder + sep);

/** Whether a folder is the other one or lies in it, links followed. One that has gone lies nowhere. */
export function liesIn(folder: string, root: string): boolean {
  if (!existsSync(folder)) return false;
  const [inner, outer] = [realpathSync(folder), realpathSync(root)];
  return inner === outer || below(inner, outer);
}

/** The path against the folder's real path, when it lies strictly below it. */
function resolvedIn(root: string, path: string): { real: string; resolved: string } | null {
  if (path === "" || path.includes("\0") || isAbsolute(path) || !existsSync(root)) return null;
  const real = realpathSync(root);
  const resolved = resolve(real, path);
  return below(resolved, real) ? { real, resolved } : null;
}

export function isLink(path: string): boolean {
  try {
    return lstatSync(path).isSymbolicLink();
  } catch {
    return false;
  }
}

/** For writes: the nearest parent that exists must lie in the folder, links followed. */
export function withinFolder(root: string, path: string): boolean {
  const place = resolvedIn(root, path);
  if (place === null) return false;
  let nearest = place.resolved;
  while (!existsSync(nearest)) {
    // To nowhere: what is written there would land wherever it points.
    if (isLink(nearest)) return false;
    const parent = dirname(nearest);
    if (parent === nearest) return false;
    nearest = parent;
  }
  const real = realpathSync(nearest);
  return real === place.real || below(real, place.real);
}

/**
 * For reads: the absolute path, or null. `media/`, or a folder below it, may be a link to another disk; the file
 * itself may not be a link that leads out.
 */
export function inside(root: string, path: string): string | null {
  const place = resolvedIn(root, path);
  if (place === null) return null;
  const { real, resolved } = place;
  if (!existsSync(resolved)) return resolved;
  const target = realpathSync(resolved);
  if (below(target, real)) return resolved;
  const inMedia = below(resolved, resolve(real, "media"));
  return inMedia && below(target, realpathSync(dirname(resolved))) ? resolved : null;
}
