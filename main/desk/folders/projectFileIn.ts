import { basename } from "node:path";
import type { ProjectFile } from "../../../shared/records.ts";
import { isProject, projectFile } from "../../store/paths.ts";
import { readProjectFile } from "../../store/projectFile.ts";
import { reasonOf, UnreadableRecord } from "../../store/recordFiles.ts";
import { tm } from "../../strings/lookup.ts";

/** Fails, in the creator's words, when it doesn't read. */
export function projectFileIn(root: string): ProjectFile {
  try {
    return readProjectFile(root);
  } catch (error) {
    if (!isProject(root)) throw new Error(tm("errors.folderMoved"));
    throw inWords(new UnreadableRecord(basename(projectFile(root)), reasonOf(error)));
  }
}

/** A record that doesn't read is told in the creator's words, and every other failure as it is. */
export const inWords = (error: unknown): unknown =>
  error instanceof UnreadableRecord
    ? new Error(tm("errors.unreadableRecord", { file: error.file }))
    : error;
