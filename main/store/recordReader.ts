import { type BigIntStats, readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import { isRecord } from "../../shared/values.ts";
import { reasonOf } from "./recordFiles.ts";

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

/** Makes a value that is handed out more than once safe from its readers. */
export function freeze(value: unknown): void {
  if (value === null || typeof value !== "object" || Object.isFrozen(value)) return;
  Object.freeze(value);
  for (const member of Object.values(value)) freeze(member);
}

const sameFile = (a: BigIntStats, b: BigIntStats): boolean =>
  a.ino === b.ino && a.size === b.size && a.mtimeNs === b.mtimeNs && a.ctimeNs === b.ctimeNs;

const isMissing = (error: unknown): boolean =>
  isRecord(error) && (error.code === "ENOENT" || error.code === "ENOTDIR");

export function createRecordReader(root: string): RecordReader {
  const kept = new Map<string, { identity: BigIntStats; reading: FileReading }>();
  const listings = new Map<string, Listing>();

  function readNow(file: string): FileReading | undefined {
    try {
      const text = readFileSync(join(root, file), "utf8");
      const value: unknown = file.endsWith(".json") ? JSON.parse(text) : text;
      freeze(value);
      return { file, value };
    } catch (error) {
      // A file that went since it was listed is none.
      return isMissing(error) ? undefined : { file, reason: reasonOf(error) };
    }
  }

  function read(file: string): FileReading | undefined {
    const identity = statSync(join(root, file), { bigint: true, throwIfNoEntry: false });
    const known = kept.get(file);
    if (identity && known && sameFile(known.identity, identity)) return known.reading;
    const reading = identity && readNow(file);
    if (reading) kept.set(file, { identity, reading });
    else kept.delete(file);
    return reading;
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
