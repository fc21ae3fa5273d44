import { createHash, randomBytes } from "node:crypto";
import {
  closeSync,
  existsSync,
  fsyncSync,
  lstatSync,
  mkdirSync,
  openSync,
  readFileSync,
  readSync,
  realpathSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { extname, join } from "node:path";
import { codeOf, syncFolder } from "./recordFiles.ts";

/** The pictures, clips and recordings of a folder: how they are named, kept and told apart by their content. */

const NAME_MAX = 60;
const NAMES_TRIED = 33;
const CHUNK = 1024 * 1024;
/** No output comes near it. One without an end, in a show from anybody, would hold up the desk for its digest. */
const MOST_BYTES = 1024 ** 3;

/** A file name made of letters, marks, digits, ".", "_" and "-", whatever the creator's file is called. */
function importedName(name: string): string {
  const safe = name
    .normalize("NFC")
    .replace(/[^\p{L}\p{M}\p{N}._-]+/gu, "-")
    .replace(/^[-.]+|-+$/gu, "");
  return [...safe].slice(0, NAME_MAX).join("") || "file";
}

/** Tries random endings until the file is new. `write` must fail with EEXIST rather than write over a file. */
function underNewName(name: string, extension: string, write: (name: string) => void): string {
  for (let tries = 1; ; tries++) {
    const fileName = `${importedName(name)}-${randomBytes(2).toString("hex")}${extension}`;
    try {
      write(fileName);
      return fileName;
    } catch (error) {
      if (codeOf(error) !== "EEXIST" || tries === NAMES_TRIED) throw error;
    }
  }
}

/** Keeps bytes as a new file of the folder. Null, with nothing written, where a folder below `media/` is a link. */
export function keepMedia(
  root: string,
  bytes: Uint8Array,
  name: string,
  extension: string,
  folder: string,
): string | null {
  mkdirSync(join(root, "media"), { recursive: true });
  let into = realpathSync(join(root, "media"));
  for (const part of folder.split("/")) {
    if (part === "" || part === "." || part === "..") return null;
    into = join(into, part);
    if (!lstatSync(into, { throwIfNoEntry: false })) mkdirSync(into, { recursive: true });
    // A link to a folder is no folder here.
    if (!lstatSync(into).isDirectory()) return null;
  }
  const kept = underNewName(name, extension, (fileName) => {
    const handle = openSync(join(into, fileName), "wx");
    try {
      writeFileSync(handle, bytes);
      fsyncSync(handle);
    } catch (error) {
      rmSync(join(into, fileName), { force: true });
      throw error;
    } finally {
      closeSync(handle);
    }
  });
  syncFolder(into);
  return `media/${folder}/${kept}`;
}

/** A file that can't be read holds nothing. */
export function holds(file: string, bytes: Uint8Array): boolean {
  try {
    return statSync(file).size === bytes.length && readFileSync(file).equals(bytes);
  } catch {
    return false;
  }
}

/** The SHA-256 of a file, read in pieces: a clip is never held whole for its digest. */
function digestOfFile(file: string): string {
  const hash = createHash("sha256");
  const chunk = Buffer.allocUnsafe(CHUNK);
  const handle = openSync(file, "r");
  try {
    for (let read = readSync(handle, chunk); read > 0; read = readSync(handle, chunk)) {
      hash.update(chunk.subarray(0, read));
    }
  } finally {
    closeSync(handle);
  }
  return hash.digest("hex");
}

/** Digests by content, read once for as long as a file keeps its size and time. */
export function createMediaHashes(): (file: string) => string | null {
  const known = new Map<string, { stamp: string; digest: string }>();
  return (file) => {
    const stats = existsSync(file) ? statSync(file) : undefined;
    if (!stats?.isFile() || stats.size > MOST_BYTES) return null;
    const stamp = `${stats.size}:${stats.mtimeMs}`;
    const cached = known.get(file);
    if (cached?.stamp === stamp) return cached.digest;
    const digest = digestOfFile(file);
    known.set(file, { stamp, digest });
    return digest;
  };
}

/** What can be sent to a service as a reference. */
const REFERENCE_TYPES: ReadonlyMap<string, string> = new Map([
  [".png", "image/png"],
  [".webp", "image/webp"],
  [".jpg", "image/jpeg"],
  [".jpeg", "image/jpeg"],
  [".mp3", "audio/mpeg"],
  [".wav", "audio/wav"],
  [".m4a", "audio/mp4"],
]);

export function referenceType(path: string): string {
  const type = REFERENCE_TYPES.get(extname(path).toLowerCase());
  if (type === undefined) {
    throw new Error(
      "Only PNG, JPEG or WebP images, or MP3, WAV or M4A recordings, can be sent as references.",
    );
  }
  return type;
}
