import { byCodeUnits } from "../../shared/fingerprint.ts";
import type { ProblemKind, RecordProblem } from "../../shared/folder.ts";
import { freeze, isRecord, same } from "../../shared/values.ts";
import { type Check, passes } from "./recordChecks.ts";
import type { FileReading } from "./recordReader.ts";

/** The records of one kind. One that does not read is left out and named, never taken as absent. */
export interface Records<T> {
  records: T[];
  problems: RecordProblem[];
}

type ByFile = ReadonlyMap<string, FileReading>;

const byFile = (reading: readonly FileReading[]): ByFile =>
  new Map(reading.map((one) => [one.file, one]));

/**
 * A sync tool that met two versions of a record leaves one beside it, under a name of its own. It is no second take
 * or episode: a record counts from the file that its id names, where that one reads. Answers that file's reading.
 */
function leftBeside(one: FileReading, files: ByFile): FileReading | undefined {
  if (!("value" in one) || !isRecord(one.value) || typeof one.value.id !== "string") return;
  const { file } = one;
  const { id } = one.value;
  const folder = file.lastIndexOf("/") + 1;
  if (file.slice(folder, -".json".length) === id) return;
  const named = files.get(`${file.slice(0, folder)}${id}.json`);
  return named && "value" in named ? named : undefined;
}

export function readAll<T>(
  reading: readonly FileReading[],
  kind: ProblemKind,
  check: Check,
): Records<T> {
  const all: Records<T> = { records: [], problems: [] };
  const files = byFile(reading);
  for (const one of reading) {
    const { file } = one;
    if ("reason" in one) all.problems.push({ file, kind, reason: one.reason });
    else if (!isRecord(one.value) || typeof one.value.id !== "string") {
      all.problems.push({ file, kind, reason: "not a Mivo record (it has no id)" });
    } else if (leftBeside(one, files)) continue;
    else if (passes<T>(check, one.value)) all.records.push(one.value);
    else all.problems.push({ file, kind, reason: check(one.value) ?? "" });
  }
  return all;
}

/** For records that hold the creator's words: those that a sync tool left beside may be the newer ones. */
export function otherVersions(reading: readonly FileReading[], kind: ProblemKind): RecordProblem[] {
  const files = byFile(reading);
  return reading.flatMap((one) => {
    const counts = leftBeside(one, files);
    if (!counts || same({ ...counts, file: one.file }, one)) return [];
    const about = counts.file;
    return { file: one.file, kind, reason: `another version of ${about}`, about };
  });
}

/** Oldest first by a time as text, a missing one as empty text; equal times keep the folder's order. */
export const byTime =
  <Time extends string>(time: Time) =>
  (a: Record<Time, string>, b: Record<Time, string>): number =>
    byCodeUnits(a[time] ?? "", b[time] ?? "");

export const newestFirst =
  <T>(order: (a: T, b: T) => number) =>
  (a: T, b: T): number =>
    order(b, a);

const isUnchanged = (now: unknown, before: unknown): boolean =>
  now === before ||
  (Array.isArray(now) &&
    Array.isArray(before) &&
    now.length === before.length &&
    now.every((one, i) => one === before[i]));

/** Answers the same value for as long as it is asked of the same arguments, or of lists of the same things. */
export function memo<Args extends readonly unknown[], T>(
  compute: (...args: Args) => T,
): (...args: Args) => T {
  let last: { args: Args; value: T } | undefined;
  return (...args) => {
    if (!last?.args.every((arg, i) => isUnchanged(arg, args[i]))) {
      last = { args, value: freeze(compute(...args)) };
    }
    return last.value;
  };
}
