/*
 * Builds one state object out of the files of a project folder. A record reader supplies raw
 * readings, each holding either a value or a reason; these are checked, sorted and split into
 * records and problems, and `state()` joins the results with the project file, the spend and the
 * waiting drafts. Sorted lists, journal and spend are remembered between calls, so an unchanged
 * folder can answer with the same objects. An unreadable record becomes a problem in the result,
 * while an unreadable journal file throws.
 */
import { existsSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { byCodeUnits } from "../../shared/fingerprint.ts";
import type {
  FolderState,
  LikenessRecord,
  ProblemKind,
  RecordProblem,
} from "../../shared/folder.ts";
import type { Character, Draft, Production, Take } from "../../shared/records.ts";
import { isRecordId } from "../../shared/rules.ts";
import { spendOf } from "../../shared/takes/spend.ts";
import { freeze, isRecord } from "../../shared/values.ts";
import { draftEpisodes, JOURNAL_FILE, type JournalReading, journalOf, waiting } from "./journal.ts";
import { EMPTY_LIKENESS, isLikenessRecord, LIKENESS_FILE, likenessProblem } from "./likeness.ts";
import { pendingProblems } from "./manifests.ts";
import { readProjectFile } from "./projectFile.ts";
import {
  anyRecord,
  type Check,
  characterProblem,
  draftProblem,
  passes,
  takeProblem,
} from "./recordChecks.ts";
import { createRecordReader, type FileReading } from "./recordReader.ts";

/** Reads a project folder. A record that does not read is left out and named, never taken as absent. */

export interface FolderReader {
  state(): FolderState;
  bible(): { entries: unknown[]; reason?: string };
  journal(): JournalReading;
  likeness(): { record: LikenessRecord } | { reason: string };
  draftFolders(): string[];
  /** Every draft, landed ones too. */
  drafts(): Records<Draft>;
}

export interface Records<T> {
  records: T[];
  problems: RecordProblem[];
}

/**
 * A sync tool that met two versions of a record leaves one beside it, under a name of its own. It is no second take
 * or episode: a record counts from the file that its id names, where that one reads.
 */
function isLeftBeside(file: string, id: string, reading: readonly FileReading[]): boolean {
  // Without a slash `lastIndexOf` gives -1, so `folder` is 0 and the whole path counts as the
  // name. A file `generations/a 2.json` with the id `a` looks for `generations/a.json`, and is
  // left beside only if that one has a value.
  const folder = file.lastIndexOf("/") + 1;
  if (file.slice(folder, -".json".length) === id) return false;
  const named = `${file.slice(0, folder)}${id}.json`;
  return reading.some((one) => one.file === named && "value" in one);
}

/**
 * The order of the tests matters: the id must be known to be text before it can be compared with
 * the file name, and a copy left beside is skipped before its content is checked, so it adds
 * neither a record nor a problem.
 */
function readAll<T>(reading: readonly FileReading[], kind: ProblemKind, check: Check): Records<T> {
  const all: Records<T> = { records: [], problems: [] };
  for (const one of reading) {
    const { file } = one;
    if ("reason" in one) all.problems.push({ file, kind, reason: one.reason });
    else if (!isRecord(one.value) || typeof one.value.id !== "string") {
      all.problems.push({ file, kind, reason: "not a Mivo record (it has no id)" });
    } else if (isLeftBeside(file, one.value.id, reading)) continue;
    else if (passes<T>(check, one.value)) all.records.push(one.value);
    else all.problems.push({ file, kind, reason: check(one.value) ?? "" });
  }
  return all;
}

/** Oldest first by a time as text, a missing one as empty text; equal times keep the folder's order. */
const byTime =
  <Time extends string>(time: Time) =>
  (a: Record<Time, string>, b: Record<Time, string>): number =>
    byCodeUnits(a[time] ?? "", b[time] ?? "");

const newestFirst =
  <T>(order: (a: T, b: T) => number) =>
  (a: T, b: T): number =>
    order(b, a);

/**
 * Lists are compared one level deep and by identity: a new array of the same objects counts as
 * unchanged, an equal but newly parsed object does not.
 */
const isUnchanged = (now: unknown, before: unknown): boolean =>
  now === before ||
  (Array.isArray(now) &&
    Array.isArray(before) &&
    now.length === before.length &&
    now.every((one, i) => one === before[i]));

/** Answers the same value for as long as it is asked of the same arguments, or of lists of the same things. */
function memo<Args extends readonly unknown[], T>(
  compute: (...args: Args) => T,
): (...args: Args) => T {
  let last: { args: Args; value: T } | undefined;
  return (...args) => {
    // On the first call `last` is undefined, so the value is computed. Only the latest arguments
    // are kept. If `compute` throws, `last` is not replaced and the next call compares with the
    // earlier arguments.
    if (!last?.args.every((arg, i) => isUnchanged(arg, args[i]))) {
      last = { args, value: compute(...args) };
      // Every later call with the same arguments gets this very value, so a change made by one
      // caller would reach the others.
      freeze(last.value);
    }
    return last.value;
  };
}

/**
 * Sorting in place is fine here, since `readAll` has just made the list and `memo` freezes it only
 * afterwards. Each call of `sorted` has a memory of its own, so one kind never pushes out another.
 */
const sorted = <T>(kind: ProblemKind, check: Check, order: (a: T, b: T) => number) =>
  memo((reading: readonly FileReading[]): Records<T> => {
    const all = readAll<T>(reading, kind, check);
    all.records.sort(order);
    return all;
  });

export function createFolderReader(root: string): FolderReader {
  const reader = createRecordReader(root);
  const takesOf = sorted<Take>("generation", takeProblem, newestFirst(byTime("createdAt")));
  const charactersOf = sorted<Character>("character", characterProblem, byTime("createdAt"));
  const productionsOf = sorted<Production>(
    "production",
    anyRecord,
    newestFirst(byTime("updatedAt")),
  );
  // The journal is compared as text, so an equal text gives the same entries again, and `spend`
  // below can then keep its value too.
  const journalFrom = memo(journalOf);
  const spend = memo(spendOf);

  // A missing file is an empty bible without a reason; one that does not read, or holds no list,
  // is empty with a reason. The entries themselves are not checked here.
  function bible(): ReturnType<FolderReader["bible"]> {
    const reading = reader.read("bible.json");
    if (!reading) return { entries: [] };
    if ("reason" in reading) return { entries: [], reason: reading.reason };
    const entries = isRecord(reading.value) ? reading.value.entries : undefined;
    return Array.isArray(entries) ? { entries } : { entries: [], reason: "no list of entries" };
  }

  function journal(): JournalReading {
    const reading = reader.read(JOURNAL_FILE);
    // Spend and drafts are worked out from the journal's entries, so going on with an empty one
    // would give wrong sums. A missing file does read as empty text.
    if (reading && "reason" in reading) throw new Error(reading.reason);
    return journalFrom(typeof reading?.value === "string" ? reading.value : "");
  }

  // A missing register is the empty one, but a damaged one gives only a reason, so that `state()`
  // leaves `likeness` out instead of showing it as empty.
  function likeness(): ReturnType<FolderReader["likeness"]> {
    const reading = reader.read(LIKENESS_FILE);
    if (!reading) return { record: EMPTY_LIKENESS };
    if ("reason" in reading) return { reason: reading.reason };
    const { value } = reading;
    return isLikenessRecord(value) ? { record: value } : { reason: likenessProblem(value) ?? "" };
  }

  function draftFolders(): string[] {
    const folder = join(root, "productions");
    const entries = existsSync(folder) ? readdirSync(folder, { withFileTypes: true }) : [];
    // A symbolic link is no directory to these entries, so drafts behind one are not read.
    const productions = entries
      .filter((entry) => entry.isDirectory() && isRecordId(entry.name))
      .map(({ name }) => `productions/${name}/drafts`);
    return ["drafts", ...productions];
  }

  // Nothing is remembered here: each call lists the folders again and makes new lists.
  function drafts(): Records<Draft> {
    const reading = draftFolders().flatMap((folder) => reader.folder(folder));
    return readAll<Draft>(reading, "draft", draftProblem);
  }

  return {
    bible,
    journal,
    likeness,
    draftFolders,
    drafts,
    state() {
      const file = readProjectFile(root);
      const takes = takesOf(reader.folder("generations"));
      const characters = charactersOf(reader.folder("characters"));
      const productions = productionsOf(reader.folder("productions"));
      const { entries, reason: bibleReason } = bible();
      const lines = journal();
      const written = drafts();
      const register = likeness();
      // Gives a list of none or one, ready to be spread below. Only undefined means no problem; an
      // empty text still counts as one.
      const problem = (kind: ProblemKind, of: string, reason?: string): RecordProblem[] =>
        reason === undefined ? [] : [{ file: of, kind, reason }];
      // The drafts are filtered before they are sorted, which leaves the list in `written` in its
      // order. `spend` gets the remembered lists themselves, since a copy of each record would
      // make it compute anew.
      return {
        root,
        file,
        bible: entries,
        characters: characters.records,
        productions: productions.records,
        generations: takes.records,
        drafts: draftEpisodes(
          written.records.filter(waiting).sort(newestFirst(byTime("startedAt"))),
          lines.entries,
        ),
        ...("record" in register ? { likeness: register.record } : {}),
        spend: spend(takes.records, lines.entries, productions.records),
        problems: [
          ...takes.problems,
          ...characters.problems,
          ...productions.problems,
          ...problem("bible", "bible.json", bibleReason),
          ...problem("journal", JOURNAL_FILE, lines.reason),
          ...written.problems,
          ...("reason" in register ? problem("likeness", LIKENESS_FILE, register.reason) : []),
          ...pendingProblems(root),
        ],
      };
    },
  };
}
