import { isRecord } from "../../../shared/values.ts";
import { readRecord, removeFile } from "../../store/recordFiles.ts";
import { writeJson } from "../writeJson.ts";
import { isMonth } from "./months.ts";

/** The months that were built and have not left yet, the oldest first. */

export interface MonthRow {
  /** Of its message. */
  uuid: string;
  month: string;
  /** The generation of the consent that it was built under. */
  consent: number;
  /** The exact bytes of the message. */
  body: string;
  builtAt: string;
  /** It may leave without another look. */
  approved: boolean;
}

const DAY = 86_400_000;

const LIMITS = { maxBytes: 256 * 1024, maxRowBytes: 16 * 1024, maxAgeMs: 92 * DAY, now: Date.now };

type Keep = (row: MonthRow) => boolean;

const rowOk = (value: unknown): value is MonthRow =>
  isRecord(value) &&
  typeof value.uuid === "string" &&
  typeof value.body === "string" &&
  isMonth(value.month) &&
  Number.isInteger(value.consent) &&
  typeof value.builtAt === "string" &&
  !Number.isNaN(Date.parse(value.builtAt)) &&
  typeof value.approved === "boolean";

const bytesOf = (value: unknown): number => Buffer.byteLength(JSON.stringify(value));

export class MonthQueue {
  private readonly file: string;
  private readonly limits: typeof LIMITS;
  private rows: readonly MonthRow[] = [];
  /** False while the file holds other rows: it is written anew at the next occasion. */
  private isSaved = true;

  constructor(file: string, limits: Partial<typeof LIMITS> = {}) {
    this.file = file;
    this.limits = { ...LIMITS, ...limits };
  }

  /** A damaged file is removed: what may leave is never guessed. */
  load(): void {
    const reading = readRecord(this.file);
    if (!reading) return;
    const rows = "value" in reading ? reading.value : undefined;
    if (Array.isArray(rows) && rows.every(rowOk)) this.rows = this.evicted(rows);
    else removeFile(this.file);
  }

  /** What can't be saved is built again after the next start, or never: it is only a month's counts. */
  private keep(rows: readonly MonthRow[]): void {
    this.rows = rows;
    this.isSaved = writeJson(this.file, rows, 0);
  }

  private evicted(rows: readonly MonthRow[]): MonthRow[] {
    const { maxAgeMs, maxBytes, now } = this.limits;
    const kept = rows.filter(({ builtAt }) => Date.parse(builtAt) >= now() - maxAgeMs);
    while (bytesOf(kept) > maxBytes) kept.shift();
    return kept;
  }

  push(row: MonthRow): "queued" | "too_large" {
    if (bytesOf(row) > this.limits.maxRowBytes) return "too_large";
    this.keep(this.evicted([...this.rows.filter(({ uuid }) => uuid !== row.uuid), row]));
    return "queued";
  }

  all(): readonly MonthRow[] {
    return this.rows;
  }

  get(uuid: string): MonthRow | undefined {
    return this.rows.find((row) => row.uuid === uuid);
  }

  /** What may leave under that consent. */
  ready(generation: number): MonthRow[] {
    return this.rows.filter(({ consent, approved }) => consent === generation && approved);
  }

  /** What waits for the creator's look. */
  waiting(generation: number): MonthRow[] {
    return this.rows.filter(({ consent, approved }) => consent === generation && !approved);
  }

  /** Answers whether the next start knows it too. */
  approve(which: Keep, approved = true): boolean {
    const changes: Keep = (row) => row.approved !== approved && which(row);
    if (!this.isSaved || this.rows.some(changes)) {
      this.keep(this.rows.map((row) => (changes(row) ? { ...row, approved } : row)));
    }
    return this.isSaved;
  }

  /** Drops what the test does not keep. */
  purge(keeps: Keep): void {
    if (!this.isSaved || !this.rows.every(keeps)) this.keep(this.rows.filter(keeps));
  }

  remove(uuid: string): void {
    this.purge((row) => row.uuid !== uuid);
  }
}
