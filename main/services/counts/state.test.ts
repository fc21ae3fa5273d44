/*
 * Checks how the state and the receipts of the counts are read back from disk, and when consent is
 * due. The readers get real files through fileOf, as their rule is to drop what does not read and
 * carry on, while shouldAsk and withDay take plain values.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { FRESH, readReceipts, readState, shouldAsk, withDay } from "./state.ts";

/**
 * A string is written as it stands, so that broken JSON can be tested too.
 */
function fileOf(value: unknown): string {
  const folder = mkdtempSync(join(tmpdir(), "mivo-counts-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "state.json");
  writeFileSync(file, typeof value === "string" ? value : JSON.stringify(value));
  return file;
}

test("each member that does not read is left out by itself", () => {
  const days = ["2026-02-03", "2026-02-01", 7, "2026-02-03", "yesterday"];
  const built = ["2026-01", "January"];
  // A count below one reads as 0, and a date without a time is no moment, so both end as in FRESH.
  const file = fileOf({ days, built, sessions: -1, lastSeenAt: "2026-02-03", more: true });
  expect(readState(file)).toEqual({
    ...FRESH,
    days: ["2026-02-01", "2026-02-03"],
    built: ["2026-01"],
  });
  expect(readState(fileOf("{"))).toEqual(FRESH);
  expect(readState("/nowhere/state.json")).toEqual(FRESH);
});

test("the last receipts are kept", () => {
  const text = { uuid: "u", installId: "i", body: "b", firstAt: "f", lastAt: "l" };
  const receipt = (n: number) => ({ ...text, month: `20${n + 10}-01`, outcome: "accepted" });
  const all = Array.from({ length: 30 }, (_, n) => receipt(n));
  // The receipt with the unknown outcome is dropped before the last 24 are taken, so 30 sound ones
  // leave those from index 6 on.
  const file = fileOf([...all, { ...receipt(1), outcome: "lost" }]);
  expect(readReceipts(file)).toEqual(all.slice(6));
});

test("consent is asked for after a week of use and a second start, once", () => {
  const days = Array.from({ length: 7 }, (_, n) => `2026-02-0${n + 1}`);
  const state = { ...FRESH, days, sessions: 2 };
  expect(shouldAsk(state, true)).toBe(true);
  expect(shouldAsk(state, false)).toBe(false);
  expect(shouldAsk({ ...state, sessions: 1 }, true)).toBe(false);
  expect(shouldAsk({ ...state, days: days.slice(1) }, true)).toBe(false);
  expect(shouldAsk({ ...state, consent: { ...FRESH.consent, answered: true } }, true)).toBe(false);
});

test("days only move forward", () => {
  const days = ["2026-02-03"];
  // The same array must come back, not a copy: the service tells a new day by that identity.
  expect(withDay(days, "2026-02-03")).toBe(days);
  expect(withDay(days, "2025-12-31")).toBe(days);
  expect(withDay(days, "2026-02-04")).toEqual(["2026-02-03", "2026-02-04"]);
});
