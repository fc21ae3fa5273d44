import { realpathSync, statSync } from "node:fs";
import { dirname, relative, resolve } from "node:path";
import { isProject } from "../store/paths.ts";
import { inside, withinFolder } from "../store/within.ts";
import { tm } from "../strings/lookup.ts";

/**
 * The absolute path of a file that a record or the window names in a show's folder. It throws where the path leaves
 * the folder, and for a file that is not there, unless it may be `missing`.
 */
export function showPath(root: string, path: string, missing = false): string {
  if (inside(root, path) === null) throw new Error("invalid_payload");
  const file = resolve(root, path);
  // A pipe would wait for its writer.
  if (!missing && !statSync(file).isFile()) throw new Error("invalid_payload");
  return file;
}

/**
 * Where the show keeps a file that is to be written below `media/`. That may be a link to another disk, but not into
 * another show, whose own movie would be written over; no folder below it may lead further.
 */
export function mediaPlace(root: string, path: string): string {
  const file = resolve(root, path);
  const media = resolve(root, "media");
  const isKept =
    withinFolder(root, path) ||
    (withinFolder(media, relative(media, file)) && !isInShow(realpathSync(media)));
  if (!isKept) throw new Error(tm("show.mediaElsewhere"));
  return file;
}

function isInShow(folder: string): boolean {
  const parent = dirname(folder);
  return isProject(folder) || (parent !== folder && isInShow(parent));
}
