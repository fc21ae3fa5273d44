import { type BigIntStats, closeSync, constants, fstatSync, openSync, readSync } from "node:fs";
import { freeze } from "../../shared/values.ts";

/**
 * How the files of a show are read. It may come from anybody: a pipe in the place of a record, or a link to a device,
 * would hold up the desk for good, and so would a record without an end.
 */

/** No journal grows so large in years. */
const MOST_BYTES = 64 * 1024 * 1024;
/** No record comes near it, and what walks through one would fail far below. */
const MOST_LEVELS = 200;

const { O_NONBLOCK, O_RDONLY } = constants;

/** Used again for each file: a folder has thousands. */
let buffer = Buffer.alloc(64 * 1024);

/** Reads a file and what tells it apart in one opening. The content is gone with the next file that is read. */
export function readPlain<T>(file: string, take: (content: Buffer, stats: BigIntStats) => T): T {
  const handle = openSync(file, O_RDONLY | O_NONBLOCK);
  try {
    const stats = fstatSync(handle, { bigint: true });
    if (!stats.isFile()) throw new Error("it is not a plain file");
    const size = Number(stats.size);
    if (size > MOST_BYTES) throw new Error("it is larger than 64 MB");
    if (size > buffer.length) buffer = Buffer.alloc(size);
    let length = 0;
    for (let read = -1; read !== 0 && length < size; length += read) {
      read = readSync(handle, buffer, length, size - length, null);
    }
    return take(buffer.subarray(0, length), stats);
  } finally {
    closeSync(handle);
  }
}

export const readText = (file: string): string =>
  readPlain(file, (content) => content.toString("utf8"));

/** No record holds as many. Millions, in a few megabytes, would hold up the desk for a minute. */
const MOST_VALUES = 500_000;

/** About as many as a text of JSON holds. */
export function valuesIn(text: string): number {
  let count = 0;
  for (const mark of ",[{") {
    for (let at = text.indexOf(mark); at >= 0; at = text.indexOf(mark, at + 1)) count++;
  }
  return count;
}

/** The value of a record's text. It is frozen: whoever changes it changes a copy. */
export function parseRecord(text: string): unknown {
  // One that is shorter can't hold them.
  if (text.length > MOST_VALUES && valuesIn(text) > MOST_VALUES) {
    throw new Error("it holds too many values");
  }
  const value: unknown = JSON.parse(text);
  return freeze(value, MOST_LEVELS);
}
