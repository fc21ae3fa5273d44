import { basename } from "node:path";
import type { ProjectFile } from "../../../shared/records.ts";
import { isProject, projectFile } from "../../store/paths.ts";
import { readProjectFile } from "../../store/projectFile.ts";
import { tm } from "../../strings/lookup.ts";

/** Fails, in the creator's words, when it doesn't read. */
export function projectFileIn(root: string): ProjectFile {
  try {
    return readProjectFile(root);
  } catch {
    if (!isProject(root)) throw new Error(tm("errors.folderMoved"));
    const file = basename(projectFile(root));
    throw new Error(tm("errors.unreadableRecord", { file }));
  }
}
