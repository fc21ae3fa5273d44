import { basename } from "node:path";
import type { ProjectFile } from "../../shared/records.ts";
import { FORMAT_IDS } from "../../shared/show/formats.ts";
import { tm } from "../strings/lookup.ts";
import { isProject, PROJECT_FILE, projectFile } from "./paths.ts";
import { readProjectFile } from "./projectFile.ts";
import { reasonOf, UnreadableRecord } from "./recordFiles.ts";

/** Fails, in the creator's words, when it doesn't read. */
export function projectFileIn(root: string): ProjectFile {
  try {
    const file = readProjectFile(root);
    requireFormat(file);
    return file;
  } catch (error) {
    if (!isProject(root)) throw new Error(tm("errors.folderMoved"));
    throw inWords(new UnreadableRecord(basename(projectFile(root)), reasonOf(error)));
  }
}

/** What a show is can't be guessed: one of an unknown format reads as damaged. */
export function requireFormat({ show }: ProjectFile): void {
  if (!show || FORMAT_IDS.includes(show.format)) return;
  throw new UnreadableRecord(PROJECT_FILE, `its format (${show.format}) is not one Mivo knows`);
}

/** A record that doesn't read is told in the creator's words, and every other failure as it is. */
export const inWords = (error: unknown): unknown =>
  error instanceof UnreadableRecord
    ? new Error(tm("errors.unreadableRecord", { file: error.file }))
    : error;
