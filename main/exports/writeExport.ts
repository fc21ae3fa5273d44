import { existsSync, mkdirSync, renameSync, statSync } from "node:fs";
import { dirname, join } from "node:path";
import { isMediaFile } from "../store/paths.ts";
import { freeFolder } from "../store/placement.ts";
import { copyWhole, PRIVATE, syncFolder, writeWhole } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { below, inside, liesIn } from "../store/within.ts";
import { tm } from "../strings/lookup.ts";
import { exportFailure, reasonIn } from "./failure.ts";
import type { InHiddenFolder } from "./hiddenFolder.ts";
import type { ExportPlan, PlannedFile } from "./keptPlan.ts";

/** Where an export may go, and how it gets there: whole, or not at all. */

/** The first of the folders that is there and not in the project's own. */
export const exportStart = (root: string, candidates: readonly string[]): string =>
  candidates.find((folder) => existsSync(folder) && !liesIn(folder, root)) ?? dirname(root);

/** `writes` tells whether this desk may write in the project folder. */
export const refusedInto = (
  root: string,
  into: string,
  { writes }: { writes: boolean },
): "insideRead" | undefined => (!writes && liesIn(into, root) ? "insideRead" : undefined);

/** A medium of the project folder. A pipe in its place would wait for its writer. */
export function mediumAt(root: string, path: string): string | null {
  const file = isMediaFile(path) ? inside(root, path) : null;
  return file !== null && statSync(file, { throwIfNoEntry: false })?.isFile() ? file : null;
}

/** False for a medium that is no longer in the project folder. */
async function writeFile(root: string, file: PlannedFile, into: string): Promise<boolean> {
  const to = join(into, file.path);
  if (!below(to, into)) throw new Error(`outside the export: ${file.path}`);
  if ("text" in file) {
    writeWhole(to, file.text);
    return true;
  }
  const medium = mediumAt(root, file.copy);
  if (medium === null) return false;
  mkdirSync(dirname(to), { recursive: true });
  await copyWhole(medium, to);
  return true;
}

/** Makes a new folder of the plan's files. Nothing of it stays when one of them can't be written. */
export const writeExport = (
  store: ProjectStore,
  { name, files, missing }: ExportPlan,
  into: string,
  inHiddenFolder: InHiddenFolder,
): Promise<{ path: string; written: number; missing: number }> =>
  inHiddenFolder(
    into,
    async (hidden) => {
      try {
        let written = 0;
        for (const file of files) if (await writeFile(store.root, file, hidden)) written += 1;
        if (written < files.length && !store.isInPlace()) throw new Error(tm("show.exportMoved"));
        const path = freeFolder(into, name);
        renameSync(hidden, path);
        syncFolder(into);
        return { path, written, missing: missing + files.length - written };
      } catch (error) {
        throw exportFailure(reasonIn(store, error));
      }
    },
    PRIVATE.folder,
  );
