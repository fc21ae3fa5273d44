import { basename } from "node:path";
import type { InHiddenFolder } from "../exports/hiddenFolder.ts";
import { exportPlan } from "../exports/keptPlan.ts";
import { exportStart, refusedInto, writeExport } from "../exports/writeExport.ts";
import type { Application } from "../shell/types.ts";
import { projectFileIn } from "../store/projectFileIn.ts";
import { tm } from "../strings/lookup.ts";
import type { OpenFolder } from "./openFolder.ts";
import type { Pickers } from "./pickers.ts";

/** Exports the takes that the creator kept into a folder of their choice. */

export interface ExportKeptDeps {
  shell: Pick<Application, "paths" | "revealFile">;
  folder: Pick<OpenFolder, "required" | "store" | "writesHere">;
  pickers: Pick<Pickers, "pickKeptExport">;
  inHiddenFolder: InHiddenFolder;
}

/** Null when the creator cancels. */
export type ExportKept = () => Promise<{ name: string; written: number; missing: number } | null>;

export function createExportKept({
  shell,
  folder,
  pickers,
  inHiddenFolder,
}: ExportKeptDeps): ExportKept {
  const { downloads, documents, home } = shell.paths;
  return async () => {
    const store = folder.required();
    const { root } = store;
    projectFileIn(root);
    const plan = exportPlan(store.state(), (path) => store.hashMedia(path));
    if (!plan) throw new Error(tm("errors.export.noKept"));

    const into = await pickers.pickKeptExport(exportStart(root, [downloads, documents, home]));
    if (into === null) return null;
    projectFileIn(root);
    // Another folder may be open by now.
    const writes = folder.store() === store && folder.writesHere();
    const refusal = refusedInto(root, into, { writes });
    if (refusal) throw new Error(tm(`errors.export.${refusal}`));
    const { path, written, missing } = await writeExport(store, plan, into, inHiddenFolder);
    // The export is there whether or not it can be shown.
    shell.revealFile(path).catch((error) => console.error("The export can't be shown:", error));
    return { name: basename(path), written, missing };
  };
}
