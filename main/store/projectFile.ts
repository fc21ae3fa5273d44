import { existsSync, renameSync } from "node:fs";
import { join } from "node:path";
import type { ProjectFile } from "../../shared/records.ts";
import { isRecord } from "../../shared/values.ts";
import { pendingWritesTo } from "./manifests.ts";
import { FORMER_PROJECT_FILE, PROJECT_FILE } from "./paths.ts";
import { readJson } from "./recordFiles.ts";

/** The project file under its present and its former name, and the desk that it asks for. */

/** An object with an object for its show, if any, stands for the project file: it is not checked further. */
const isProjectFile = (value: unknown): value is ProjectFile =>
  isRecord(value) && (value.show == null || isRecord(value.show));

/**
 * The former file counts only where there is no present one: a damaged project file must never give way to the show
 * as it was before the move.
 */
export function readProjectFile(root: string): ProjectFile {
  const present = join(root, PROJECT_FILE);
  const former = (): unknown =>
    existsSync(present) ? null : readJson(join(root, FORMER_PROJECT_FILE));
  // Another desk may move the former file between the two reads.
  const value = readJson(present) ?? former() ?? readJson(present);
  if (!isProjectFile(value)) throw new Error("not_a_project");
  return value;
}

/** Moves the former project file to its present name. Answers whether it did. */
export function migrateProjectFile(root: string): boolean {
  const former = join(root, FORMER_PROJECT_FILE);
  const present = join(root, PROJECT_FILE);
  if (!existsSync(former) || existsSync(present)) return false;
  try {
    renameSync(former, present);
    return true;
  } catch {
    return false;
  }
}

const versionOf = (text: string): number[] | undefined =>
  /^(\d+)\.(\d+)\.(\d+)/.exec(text.trim())?.slice(1).map(Number);

export function needsNewerDesk(requires: unknown, version: string): boolean {
  const asked = typeof requires === "string" ? versionOf(requires) : undefined;
  const mine = versionOf(version);
  if (!asked || !mine) return false;
  const first = asked.findIndex((part, i) => part !== mine[i]);
  return first >= 0 && (mine[first] ?? 0) < (asked[first] ?? 0);
}

function parsed(text: string | null): unknown {
  try {
    return text === null ? null : JSON.parse(text);
  } catch {
    return null;
  }
}

/** Whether the folder, or an unfinished change of it, asks for a newer desk than this one. */
export const asksNewerDesk = (root: string, version: string): boolean =>
  [PROJECT_FILE, FORMER_PROJECT_FILE]
    .flatMap((file) => [readJson(join(root, file)), ...pendingWritesTo(root, file).map(parsed)])
    .some((value) => isRecord(value) && needsNewerDesk(value.requires, version));
