import {
  closeSync,
  fstatSync,
  fsyncSync,
  ftruncateSync,
  lstatSync,
  openSync,
  readSync,
  writeFileSync,
} from "node:fs";
import { dirname } from "node:path";
import type { Draft, JournalEntry } from "../../shared/records.ts";
import { parseRecord, readPlain } from "./plainFiles.ts";
import { isJournalEntry, journalProblem } from "./recordChecks.ts";
import { NO_LINK, reasonOf, syncFolder, UnreadableRecord, writeWhole } from "./recordFiles.ts";
import { wrote } from "./writes.ts";

/** The lines of the writer's runs, as the folder's journal holds them. */

export const JOURNAL_FILE = "journal.jsonl";

export interface JournalReading {
  entries: JournalEntry[];
  /** Which lines do not read, and why the first of them does not. */
  reason?: string;
}

/** No journal has so many lines in years, nor so many that don't read. */
const MOST_LINES = 1_000_000;
const MOST_BAD = 1000;

export function journalOf(text: string): JournalReading {
  const unreadable = (reason: string) => new UnreadableRecord(JOURNAL_FILE, reason);
  const lines = text.split("\n", MOST_LINES + 1);
  if (lines.length > MOST_LINES) throw unreadable("it has too many lines");
  const entries: JournalEntry[] = [];
  const bad: { line: number; reason: string }[] = [];
  lines.forEach((line, i) => {
    // Of a line that was being added a power cut may leave only its length.
    if (line.replaceAll("\0", "").trim() === "") return;
    try {
      const entry = parseRecord(line);
      if (isJournalEntry(entry)) entries.push(entry);
      else bad.push({ line: i + 1, reason: journalProblem(entry) ?? "" });
    } catch (error) {
      bad.push({ line: i + 1, reason: reasonOf(error) });
    }
    if (bad.length === MOST_BAD) throw unreadable(`${MOST_BAD} of its lines do not read`);
  });
  const [first] = bad;
  if (!first) return { entries };
  const numbers = bad.map(({ line }) => line).join(", ");
  return { entries, reason: `line${bad.length > 1 ? "s" : ""} ${numbers}: ${first.reason}` };
}

/** Whether the open file of that size ends in the middle of a line. */
function endsWithin(handle: number, size: number): boolean {
  const last = Buffer.alloc(1);
  return size > 0 && readSync(handle, last, 0, 1, size - 1) === 1 && last[0] !== 0x0a;
}

/** By another name the journal may be a file of another show, which the lines would damage: a copy takes its place. */
function takeForItself(file: string): void {
  const found = lstatSync(file, { throwIfNoEntry: false });
  if (found?.isFile() && found.nlink > 1) readPlain(file, (content) => writeWhole(file, content));
}

/** Adds lines, all or none: after half a line the folder's spending could not be told any more. */
export function appendLines(file: string, lines: readonly string[]): void {
  takeForItself(file);
  const handle = openSync(file, NO_LINK.atItsEnd);
  try {
    const { size } = fstatSync(handle);
    try {
      // A line glued to an unfinished one would be lost together with it.
      writeFileSync(handle, `${endsWithin(handle, size) ? "\n" : ""}${lines.join("\n")}\n`);
      fsyncSync(handle);
      wrote(file);
    } catch (error) {
      ftruncateSync(handle, size);
      throw error;
    }
    if (size === 0) syncFolder(dirname(file));
  } finally {
    closeSync(handle);
  }
}

/** Fills in which episode a draft was written for, where its run's lines name exactly one. */
export function draftEpisodes(drafts: Draft[], journal: readonly JournalEntry[]): Draft[] {
  const lacks = (draft: Draft): boolean => draft.task === "episode" && draft.episode === undefined;
  if (!drafts.some(lacks)) return drafts;
  const episodes = new Map<string, Set<number>>();
  for (const { runId, episode } of journal) {
    if (!runId || episode === undefined || !Number.isInteger(episode) || episode < 1) continue;
    episodes.set(runId, (episodes.get(runId) ?? new Set()).add(episode));
  }
  return drafts.map((draft) => {
    const [episode, ...others] = lacks(draft) ? (episodes.get(draft.id) ?? []) : [];
    return episode === undefined || others.length > 0 ? draft : { ...draft, episode };
  });
}

/** A draft is waiting until its answer was landed as records. */
const waiting = (draft: Draft): boolean => draft.settled === undefined;

const shotsOf = (productionId = "", shotId = ""): string => `${productionId} ${shotId}`;

/** When the newest rewrite began that has landed and stands, by the shots that it wrote: one, or a whole episode's. */
function landedRewrites(drafts: readonly Draft[]): ReadonlyMap<string, string> {
  const newest = new Map<string, string>();
  for (const { task, settled, startedAt, productionId, shotId } of drafts) {
    const shots = shotsOf(productionId, shotId);
    const stands = task === "rewrite" && settled && !settled.undone;
    if (stands && startedAt > (newest.get(shots) ?? "")) newest.set(shots, startedAt);
  }
  return newest;
}

export function waitingDrafts(drafts: readonly Draft[]): Draft[] {
  const landed = landedRewrites(drafts);
  const isOvertaken = ({ task, startedAt, productionId, shotId }: Draft): boolean =>
    task === "rewrite" &&
    [shotsOf(productionId), shotsOf(productionId, shotId)].some(
      (shots) => (landed.get(shots) ?? "") > startedAt,
    );
  return drafts.filter((draft) => waiting(draft) && !isOvertaken(draft));
}

/** The drafts that a desk left while they streamed: no run in `live` writes them. */
export const orphanedDrafts = (drafts: readonly Draft[], live: ReadonlySet<string>): Draft[] =>
  drafts.filter((draft) => draft.status === "streaming" && waiting(draft) && !live.has(draft.id));
