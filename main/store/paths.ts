import { existsSync, mkdirSync, readdirSync } from "node:fs";
import { extname, join } from "node:path";
import type { Draft } from "../../shared/records.ts";
import { isMissing, reasonOf, UnreadableRecord, writeWhole } from "./recordFiles.ts";
import { withinFolder } from "./within.ts";

/** Where each thing lies in a project folder. Paths are relative to its root, with "/" between parts. */

export const PROJECT_FILE = "mivo.json";
export const FORMER_PROJECT_FILE = "plumbrook.json";
export const MIVO_DIR = ".mivo";
export const PENDING_DIR = `${MIVO_DIR}/pending`;

const RECORD_PATH =
  /^(?:(?:mivo|plumbrook|bible|likeness)\.json|(?:characters|productions|generations|drafts)\/[a-z]+_[a-z0-9]+\.json|productions\/[a-z]+_[a-z0-9]+\/drafts\/[a-z]+_[a-z0-9]+\.json)$/i;
export const isRecordPath = (path: string): boolean => RECORD_PATH.test(path);

/** Of the files in a folder of records. On some disks the Mac keeps a hidden one beside each, which holds none. */
const isRecordName = (name: string): boolean => name.endsWith(".json") && !name.startsWith(".");

/** None where there is no such folder. */
export function recordNamesIn(root: string, folder: string): string[] {
  try {
    return readdirSync(join(root, folder)).filter(isRecordName);
  } catch (error) {
    if (isMissing(error)) return [];
    throw new UnreadableRecord(folder, reasonOf(error));
  }
}

export const characterFile = (id: string) => `characters/${id}.json` as const;
export const productionFile = (id: string) => `productions/${id}.json` as const;
export const generationFile = (id: string): string => `generations/${id}.json`;
export const draftFile = (draft: Pick<Draft, "id" | "productionId">): string =>
  draft.productionId === undefined
    ? `drafts/${draft.id}.json`
    : `productions/${draft.productionId}/drafts/${draft.id}.json`;

type Exists = (path: string) => boolean;

/** The folder's project file under the name that the folder keeps it by. */
export function projectFile(root: string, exists: Exists = existsSync): string {
  const file = join(root, PROJECT_FILE);
  const former = join(root, FORMER_PROJECT_FILE);
  return !exists(file) && exists(former) ? former : file;
}

const projectExists = (root: string, exists: Exists): boolean =>
  exists(join(root, FORMER_PROJECT_FILE)) || exists(join(root, PROJECT_FILE));
export const isProject = (root: string): boolean => projectExists(root, existsSync);

export const IMAGE_EXT: readonly string[] = [".png", ".jpg", ".jpeg", ".webp"];
const MEDIA_EXT: readonly string[] = [
  ...IMAGE_EXT,
  ".mp4",
  ".mov",
  ".webm",
  ".mp3",
  ".wav",
  ".m4a",
];
export const isMediaFile = (path: string): boolean =>
  MEDIA_EXT.includes(extname(path).toLowerCase());

/** A show may come from anybody, and a link in the place of the desk's own working folder lead to another one's. */
export const isMivoDirLinked = (root: string): boolean => !withinFolder(root, PENDING_DIR);

/** The desk's own working folder, kept out of the creator's version control. */
export function ensureMivoDir(root: string): string {
  if (isMivoDirLinked(root)) throw new Error(`${MIVO_DIR} leads outside ${root}.`);
  const dir = join(root, MIVO_DIR);
  mkdirSync(dir, { recursive: true });
  const ignore = join(dir, ".gitignore");
  if (!existsSync(ignore)) writeWhole(ignore, "*\n");
  return dir;
}
