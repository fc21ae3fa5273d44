import { createHash } from "node:crypto";
import { statSync } from "node:fs";
import { relative } from "node:path";
import { type CutForm, cutFilePath } from "../../shared/cut/movieFile.ts";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { isRecord } from "../../shared/values.ts";
import { readJson } from "../store/recordFiles.ts";
import { showPath } from "./showPath.ts";

/** Tells whether a movie on disk is still the one that its episode's records describe. */

/** The folder path of the print beside an episode's movie. */
export const printOf = (productionId: string, which: CutForm = "cut"): string =>
  `media/cuts/${productionId}-${which}.json`;

/** What is written beside a movie once it is rendered. */
export interface CutPrintRecord {
  spec: string;
  /** The movie's size then. */
  bytes: number;
}

/** The same for two documents that render the same picture and sound from the same files of the folder. */
export function cutPrint(spec: RenderSpec, root: string): string {
  return printWith(spec, root, (path) => relative(root, path));
}

/** Movies were once rendered with this one path left absolute: they are no less current for it. */
const formerPrint = (spec: RenderSpec, root: string): string =>
  printWith(spec, root, (path) => path);

function printWith(spec: RenderSpec, root: string, duckPath: (path: string) => string): string {
  const { out: _, ...rendered } = spec;
  const text = JSON.stringify({
    ...rendered,
    picture: spec.picture.map((part) =>
      "path" in part ? { ...part, path: relative(root, part.path) } : part,
    ),
    sound: spec.sound.map((entry) => ({
      ...entry,
      path: relative(root, entry.path),
      ...(entry.duck && { duck: duckPath(entry.duck) }),
    })),
  });
  return createHash("sha256").update(text).digest("hex");
}

export function cutCurrent(
  root: string,
  productionId: string,
  spec: RenderSpec,
  which: CutForm = "cut",
): boolean {
  try {
    const print = readJson(showPath(root, printOf(productionId, which)));
    if (!isRecord(print)) return false;
    const { size } = statSync(showPath(root, cutFilePath(productionId, which)));
    const same = print.spec === cutPrint(spec, root) || print.spec === formerPrint(spec, root);
    return same && print.bytes === size;
  } catch {
    return false;
  }
}
