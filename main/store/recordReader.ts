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
import { codeOf, reasonOf, writesInAll, writesOf } from "./recordFiles.ts";

/** Reads the files of a project folder, each only once for as long as it stays as it was. */

/** The value of a JSON file, or the text of another. It is shared, and frozen. */
export type FileReading = { file: string; value: unknown } | { file: string; reason: string };

export interface RecordReader {
  /** Nothing when there is no such file. A file that did not change gives the same reading. */
  read(file: string): FileReading | undefined;
  /** The JSON files of a folder, in the order in which it lists them. */
  folder(folder: string): readonly FileReading[];
}

/** Tells a file from the one that takes its place. As text, since the system's own record is many times as large. */
const identityOf = ({ ino, size, mtimeNs, ctimeNs }: BigIntStats): string =>
  `${ino} ${size} ${mtimeNs} ${ctimeNs}`;

/** There is no such file, or what should be its folder is none. */
export const isMissing = (error: unknown): boolean =>
  codeOf(error) === "ENOENT" || codeOf(error) === "ENOTDIR";

interface Kept {
  path: string;
  reading: FileReading;
  identity: string;
  /** How often this desk had written the file by then. */
  writes: number;
  /** The stretch of running code in which the file was last looked at. */
  seen: object;
}

/** What a folder held, for the stretch in which it was listed and until this desk writes anything. */
interface Listing {
  readings: readonly FileReading[];
  writes: number;
  seen: object;
}

let stretch: object | undefined;

/** The same until the running code pauses. */
function presentStretch(): object {
  if (!stretch) {
    stretch = {};
    queueMicrotask(() => {
      stretch = undefined;
    });
  }
  return stretch;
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

function isStill({ path, identity }: Kept): boolean {
  try {
    return identityOf(statSync(path, { bigint: true })) === identity;
  } catch {
    return false;
  }
}

/**
 * The one rule: a reading holds until this desk writes the file, or somebody else does. A send reads the thousands of
 * files of a folder several times without a pause: there, what others do is looked for once in a stretch.
 */
const holds = (kept: Kept, oncePerStretch: boolean): boolean =>
  kept.writes === writesOf(kept.path) &&
  ((oncePerStretch && kept.seen === stretch) || isStill(kept));

export function createRecordReader(root: string): RecordReader {
  const readings = new Map<string, Kept>();
  const listings = new Map<string, Listing>();
  const prefix = join(root, "/");
  let buffer = Buffer.alloc(64 * 1024);

  /** Reads the file and what tells it apart in one opening: a folder has thousands. */
  function open(path: string): { identity: string; text: string } {
    const handle = openSync(path, "r");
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

  function read(file: string, oncePerStretch = false): FileReading | undefined {
    const kept = readings.get(file);
    if (kept && holds(kept, oncePerStretch)) {
      kept.seen = presentStretch();
      return kept.reading;
    }
    const path = prefix + file;
    const writes = writesOf(path);
    try {
      const { identity, text } = open(path);
      const reading = parsed(file, text);
      readings.set(file, { path, reading, identity, writes, seen: presentStretch() });
      return reading;
    } catch (error) {
      readings.delete(file);
      // A file that went since it was listed is none.
      return isMissing(error) ? undefined : { file, reason: reasonOf(error) };
    }
  }

  function filesIn(folder: string): string[] {
    try {
      return readdirSync(prefix + folder)
        .filter((name) => name.endsWith(".json"))
        .map((name) => `${folder}/${name}`);
    } catch (error) {
      if (isMissing(error)) return [];
      throw error;
    }
  }

  return {
    read: (file) => read(file),
    folder(folder) {
      const writes = writesInAll();
      const listed = listings.get(folder);
      if (listed && listed.seen === stretch && listed.writes === writes) return listed.readings;
      const found = filesIn(folder).flatMap((file) => read(file, true) ?? []);
      listings.set(folder, { readings: found, writes, seen: presentStretch() });
      return found;
    },
  };
}
