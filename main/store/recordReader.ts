import {
  type BigIntStats,
  closeSync,
  fstatSync,
  openSync,
  readdirSync,
  readSync,
  statSync,
} from "node:fs";
import { join } from "node:path";
import { freeze } from "../../shared/values.ts";
import { codeOf, reasonOf } from "./recordFiles.ts";

/**
 * Reads the files of a project folder, each only once as long as it stays the same file. A send reads the whole
 * folder several times between a quote and a written record, and nothing there may wait: so within one stretch of
 * the event loop a folder is also listed only once, and the desk's own writes are laid over that listing.
 */

/** The value of a JSON file, or the text of another. It is shared, and frozen. */
export type FileReading = { file: string; value: unknown } | { file: string; reason: string };

/** The same list as long as no file of the folder changed. */
export type FolderReading = readonly FileReading[];

export interface RecordReader {
  /** Nothing when there is no such file. */
  read(file: string): FileReading | undefined;
  /** The JSON files of a folder, in the order in which it lists them. */
  folder(folder: string): FolderReading;
  /** This desk wrote the file, or removed it. */
  wrote(file: string): void;
}

interface Listing {
  files: Map<string, FileReading>;
  reading: FolderReading;
  /** The files that this desk wrote since. */
  written: Set<string>;
  /** Whether the stretch in which the folder was listed goes on. */
  current: boolean;
}

/** Tells a file from the one that takes its place. As text, since the system's own record is many times as large. */
const identityOf = ({ ino, size, mtimeNs, ctimeNs }: BigIntStats): string =>
  `${ino} ${size} ${mtimeNs} ${ctimeNs}`;

/** There is no such file, or what should be its folder is none. */
export const isMissing = (error: unknown): boolean =>
  codeOf(error) === "ENOENT" || codeOf(error) === "ENOTDIR";

interface Kept {
  identity: string;
  reading: FileReading;
}

function parsed(file: string, text: string): FileReading {
  try {
    const value: unknown = file.endsWith(".json") ? JSON.parse(text) : text;
    freeze(value);
    return { file, value };
  } catch (error) {
    return { file, reason: reasonOf(error) };
  }
}

export function createRecordReader(root: string): RecordReader {
  const kept = new Map<string, Kept>();
  const listings = new Map<string, Listing>();
  let buffer = Buffer.alloc(64 * 1024);

  /** Reads the file and what tells it apart in one opening: a folder has thousands. */
  function open(file: string): { identity: string; text: string } {
    const handle = openSync(`${root}/${file}`, "r");
    try {
      const stats = fstatSync(handle, { bigint: true });
      const size = Number(stats.size);
      if (size > buffer.length) buffer = Buffer.alloc(size);
      let length = 0;
      for (let read = -1; read !== 0 && length < size; length += read) {
        read = readSync(handle, buffer, length, size - length, null);
      }
      return { identity: identityOf(stats), text: buffer.toString("utf8", 0, length) };
    } finally {
      closeSync(handle);
    }
  }

  function readNow(file: string): FileReading | undefined {
    try {
      const { identity, text } = open(file);
      const reading = parsed(file, text);
      kept.set(file, { identity, reading });
      return reading;
    } catch (error) {
      kept.delete(file);
      // A file that went since it was listed is none.
      return isMissing(error) ? undefined : { file, reason: reasonOf(error) };
    }
  }

  function isStill(file: string, identity: string): boolean {
    try {
      return identityOf(statSync(`${root}/${file}`, { bigint: true })) === identity;
    } catch {
      return false;
    }
  }

  function read(file: string): FileReading | undefined {
    const known = kept.get(file);
    return known && isStill(file, known.identity) ? known.reading : readNow(file);
  }

  function filesIn(folder: string): string[] {
    try {
      return readdirSync(join(root, folder))
        .filter((name) => name.endsWith(".json"))
        .map((name) => `${folder}/${name}`);
    } catch (error) {
      if (isMissing(error)) return [];
      throw error;
    }
  }

  function list(folder: string, earlier: Listing | undefined): Listing {
    const files = new Map<string, FileReading>();
    for (const file of filesIn(folder)) {
      const reading = read(file);
      if (reading) files.set(file, reading);
    }
    const reading = [...files.values()];
    const unchanged =
      earlier?.reading.length === reading.length &&
      reading.every((one, i) => one === earlier.reading[i]);
    return {
      files,
      reading: unchanged ? earlier.reading : reading,
      written: new Set(),
      current: true,
    };
  }

  /** Lays this desk's own writes over the listing. */
  function layOver(listing: Listing): void {
    for (const file of listing.written) {
      const reading = read(file);
      if (reading) listing.files.set(file, reading);
      else listing.files.delete(file);
    }
    listing.written.clear();
    listing.reading = [...listing.files.values()];
  }

  function endStretch(): void {
    for (const listing of listings.values()) listing.current = false;
  }

  return {
    read,
    folder(folder) {
      const earlier = listings.get(folder);
      if (earlier?.current) {
        if (earlier.written.size > 0) layOver(earlier);
        return earlier.reading;
      }
      const listing = list(folder, earlier);
      listings.set(folder, listing);
      queueMicrotask(endStretch);
      return listing.reading;
    },
    wrote(file) {
      kept.delete(file);
      listings.get(file.slice(0, file.lastIndexOf("/")))?.written.add(file);
    },
  };
}
