/*
 * Runs the queue against a real file in a temporary folder: what a reopened queue still holds,
 * which months may leave, and what becomes of a damaged file. Opening a second queue on the same
 * path stands for a new start, and the clock is handed in, so age is tested without waiting.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { MonthQueue, type MonthRow } from "./queue.ts";

const DAY = 86_400_000;
const NOW = Date.parse("2026-06-10T12:00:00.000Z");

let dir: string;
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), "mivo-counts-"));
});
afterEach(() => rmSync(dir, { recursive: true }));

const file = () => join(dir, "stats", "queue.json");

function open(now = NOW): MonthQueue {
  const queue = new MonthQueue(file(), { now: () => now });
  queue.load();
  return queue;
}

const row = (uuid: string, more: Partial<MonthRow> = {}): MonthRow => ({
  uuid,
  month: "2026-05",
  consent: 2,
  body: "{}",
  builtAt: new Date(NOW).toISOString(),
  approved: false,
  ...more,
});

const uuids = (queue: MonthQueue) => queue.all().map(({ uuid }) => uuid);

test("what is queued is there after a start, until it is too old or too much", () => {
  const queue = open();
  // The body alone fills the 16 KiB; the limit measures the whole row, so the other fields push it
  // over.
  expect(queue.push(row("long", { body: "x".repeat(16 * 1024) }))).toBe("too_large");
  for (const uuid of ["a", "b", "a"]) expect(queue.push(row(uuid))).toBe("queued");
  expect(uuids(open())).toEqual(["b", "a"]);
  // Exactly 92 days is still young enough; a millisecond more is not.
  expect(uuids(open(NOW + 92 * DAY))).toEqual(["b", "a"]);
  expect(uuids(open(NOW + 92 * DAY + 1))).toEqual([]);

  // Each "é" takes two bytes, so a row has about 10,100 and 25 of the 30 fit into 262,144. Counted
  // in characters, all would fit.
  const body = "é".repeat(5000);
  const many = Array.from({ length: 30 }, (_, n) => row(`${n}`, { body }));
  writeFileSync(file(), JSON.stringify(many));
  const kept = open();
  expect(uuids(kept).at(-1)).toBe("29");
  const bytes = Buffer.byteLength(JSON.stringify(kept.all()));
  expect(bytes).toBeLessThanOrEqual(256 * 1024);
  expect(bytes + 10_000).toBeGreaterThan(256 * 1024 - 1000);
});

test("only approved months of the same consent are ready", () => {
  const queue = open();
  for (const one of [row("a"), row("b"), row("c", { consent: 1 })]) queue.push(one);
  queue.approve(({ uuid }) => uuid !== "b");
  expect([queue.ready(2), queue.waiting(2)]).toMatchObject([[{ uuid: "a" }], [{ uuid: "b" }]]);
  expect(JSON.parse(readFileSync(file(), "utf8"))[0].approved).toBe(true);
});

test.each([
  ["half of it", "[{"],
  ["no list", "{}"],
  ["a month without its bytes", JSON.stringify([row("a"), { ...row("b"), body: 1 }])],
])("a file that holds %s is removed", (_, text) => {
  // The push also makes the stats folder, which writeFileSync would not.
  open().push(row("a"));
  writeFileSync(file(), text);
  expect(uuids(open())).toEqual([]);
  expect(existsSync(file())).toBe(false);
});
