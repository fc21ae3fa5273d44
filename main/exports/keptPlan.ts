import type { FolderState } from "../../shared/folder.ts";
import { startOf } from "../../shared/words.ts";
import type { HashOf } from "../store/likeness.ts";
import { folderName } from "../store/placement.ts";
import { tm } from "../strings/lookup.ts";
import { type KeptTake, keptTakes } from "./kept.ts";
import { provenanceText } from "./provenance.ts";
import { keptSummary } from "./summary.ts";

/** The export of a folder's kept takes: a summary, and each take with a document of where it comes from. */

export interface ExportPlan {
  /** What the new folder is to be called. */
  name: string;
  files: PlannedFile[];
  /** How many takes have no file in the folder any more. */
  missing: number;
}

/** A text to write, or one of the folder's media to copy. Paths have "/" between their parts. */
export type PlannedFile = { path: string } & ({ text: string } | { copy: string });

const NAME_MAX = 80;

/** Null when the creator kept none. */
export function exportPlan(state: FolderState, hash: HashOf): ExportPlan | null {
  const kept = keptTakes(state, hash);
  if (kept.length === 0) return null;
  const { channel, sample = false } = state.file;
  const filesOf = (one: KeptTake): PlannedFile[] => [
    ...(one.file === null ? [] : [{ path: `takes/${one.file}`, copy: one.take.output.path }]),
    { path: `takes/${one.base}.provenance.json`, text: provenanceText(one, state) },
  ];
  return {
    name: startOf(folderName(tm("export.kept.name", { channel: channel.name })), NAME_MAX),
    files: [
      { path: "summary.md", text: keptSummary(kept, { channel: channel.name, sample }) },
      ...kept.flatMap(filesOf),
    ],
    missing: kept.filter(({ file }) => file === null).length,
  };
}
