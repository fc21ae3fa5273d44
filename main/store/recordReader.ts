import { type BigIntStats, statSync } from "node:fs";
import { dirname, join } from "node:path";
import { recordNamesIn } from "./paths.ts";
import { parseRecord, readPlain, valuesIn } from "./plainFiles.ts";
import { isMissing, reasonOf, UnreadableRecord } from "./recordFiles.ts";
import { presentStretch, type Stretch, writesSoFar, writtenSince } from "./writes.ts";

/**
 * Reads the files of a project folder, each only once for as long as it stays as it was. A send goes through thousands
 * of them several times without a pause: in that stretch of running code, what others do to a folder of records is
 * looked for once, and what this desk writes there every time.
 */

/** The value of a JSON file, or the text of another. It is shared, and frozen. */
export type FileReading = { file: string; value: unknown } | { file: string; reason: string };

export interface RecordReader {
  /**
   * A file that lies in the project folder itself; nothing when there is none. One that did not change gives the same
   * reading.
   */
  read(file: string): FileReading | undefined;
  /** The JSON files of a folder. */
  folder(folder: string): readonly FileReading[];
  /** What others did to a folder since it was last looked through is left for a later reading. */
  glance<T>(read: () => T): T;
}

/** Tells a file from the one that takes its place. As text, since the system's own record is many times as large. */
const identityOf = ({ ino, size, mtimeNs, ctimeNs }: BigIntStats): string =>
  `${ino} ${size} ${mtimeNs} ${ctimeNs}`;

interface Kept {
  path: string;
  reading: FileReading;
  identity: string;
  bytes: number;
}

/**
 * What is read and held of a folder: a stranger's could fill the memory. A hundred long episodes, with 30,000 takes and
 * all that the writer wrote for them, have half of it.
 */
const MOST_BYTES = 512 * 1024 * 1024;
/** What each value of a record takes beside its text. */
const BYTES_PER_VALUE = 16;

const bytesFor = (text: string, reading: FileReading): number =>
  text.length + ("value" in reading ? BYTES_PER_VALUE * valuesIn(text) : 0);

interface Folder {
  files: Map<string, Kept>;
  readings: readonly FileReading[];
  /** The stretch of running code in which every file was looked at. */
  seen?: Stretch;
  /** What this desk wrote there since the last reading. */
  written: Set<string>;
}

function parsed(file: string, text: string): FileReading {
  try {
    return { file, value: file.endsWith(".json") ? parseRecord(text) : text };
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

export function createRecordReader(root: string): RecordReader {
  const prefix = join(root, "/");
  const folders = new Map<string, Folder>();
  let held = 0;
  let writes = writesSoFar();
  let glancing = false;

  function known(name: string): Folder {
    followWrites();
    const folder = folders.get(name) ?? { files: new Map(), readings: [], written: new Set() };
    folders.set(name, folder);
    return folder;
  }

  function forget(): void {
    folders.clear();
    held = 0;
  }

  /** A file that this desk wrote is read anew, whatever the system tells of it. */
  function followWrites(): void {
    const written = writtenSince(writes);
    writes = writesSoFar();
    if (!written) forget();
    for (const path of written ?? []) {
      if (!path.startsWith(prefix)) continue;
      const file = path.slice(prefix.length);
      const name = dirname(file);
      folders.get(name === "." ? "" : name)?.written.add(file);
    }
  }

  /** Reads the file where it is not the one that was read before. */
  function look({ files, written }: Folder, file: string): void {
    const kept = files.get(file);
    const isWritten = written.delete(file);
    if (kept && !isWritten && isStill(kept)) return;
    const path = prefix + file;
    try {
      const read = readPlain(path, (content, stats) => {
        const text = content.toString("utf8");
        const reading = parsed(file, text);
        return { path, reading, identity: identityOf(stats), bytes: bytesFor(text, reading) };
      });
      files.set(file, read);
    } catch (error) {
      const reading = { file, reason: reasonOf(error) };
      if (isMissing(error)) files.delete(file);
      else files.set(file, { path, reading, identity: "", bytes: 0 });
    }
    held += (files.get(file)?.bytes ?? 0) - (kept?.bytes ?? 0);
    if (held <= MOST_BYTES) return;
    forget();
    throw new UnreadableRecord(file, "the records of its folder are larger than 512 MB");
  }

  return {
    read(file) {
      const alone = known("");
      look(alone, file);
      return alone.files.get(file)?.reading;
    },
    folder(name) {
      const folder = known(name);
      const isSeen = folder.seen && (glancing || folder.seen === presentStretch());
      const files = isSeen
        ? new Set([...folder.written].filter((file) => file.endsWith(".json")))
        : new Set([
            ...folder.files.keys(),
            ...recordNamesIn(root, name).map((one) => `${name}/${one}`),
          ]);
      if (!isSeen) folder.seen = presentStretch();
      if (files.size > 0) {
        for (const file of files) look(folder, file);
        folder.readings = [...folder.files.values()].map(({ reading }) => reading);
      }
      return folder.readings;
    },
    glance(read) {
      glancing = true;
      try {
        return read();
      } finally {
        glancing = false;
      }
    },
  };
}
