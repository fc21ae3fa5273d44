import { afterEach, expect, it, test } from "vitest";
import { applyWindowLanguage } from "../app/words.ts";
import {
  formatClock,
  formatLongDate,
  formatShortDate,
  formatTime,
  formatUtcDate,
  monthLabel,
  relativeTime,
} from "./dates.ts";

afterEach(() => applyWindowLanguage("en"));

// Local times: which day it was is the creator's to say.
const now = new Date(2026, 2, 14, 9, 30);
const ago = (seconds: number) => new Date(now.getTime() - seconds * 1000).toISOString();
// Which blank stands between a number and its word depends on the release of the language data.
const plain = (text: string) => text.replace(/\s/g, " ");

test.each([
  [-60, "now", "maintenant"],
  [59, "now", "maintenant"],
  [90, "1 min. ago", "il y a 1 min"],
  [7199, "1 hr. ago", "il y a 1 h"],
  [25 * 3600, "Mar 13", "13 mars"],
])("%d seconds ago reads %s, %s", async (seconds, english, french) => {
  expect(plain(relativeTime(ago(seconds), now.getTime()))).toBe(english);
  await applyWindowLanguage("fr");
  expect(plain(relativeTime(ago(seconds), now.getTime()))).toBe(french);
});

it("words days, times and months", () => {
  const time = ago(0);
  expect([formatShortDate(time), formatLongDate(time), plain(formatTime(time))]).toEqual([
    "Mar 14",
    "March 14",
    "9:30 AM",
  ]);
  expect(formatUtcDate("2026-03-14T23:59:00Z")).toBe("Mar 14, 2026");
  expect(["2025-03", "2025-3", ""].map((month) => monthLabel(month))).toEqual([
    "March 2025",
    "",
    "",
  ]);
});

it("starts a French month with a capital, but within a sentence", async () => {
  await applyWindowLanguage("fr");
  expect([monthLabel("2025-03"), monthLabel("2025-03", true)]).toEqual(["Mars 2025", "mars 2025"]);
});

it("shows a time that does not read as it is written, and none as nothing", () => {
  for (const words of [relativeTime, formatShortDate, formatLongDate, formatUtcDate, formatTime]) {
    expect([words("last summer"), words(""), words(undefined), words(null)]).toEqual([
      "last summer",
      "",
      "",
      "",
    ]);
  }
});

test.each([
  [-3, "00:00"],
  [59.9, "00:59"],
  [3600, "60:00"],
  [7500, "125:00"],
  [Number.NaN, "00:00"],
])("%d seconds stand at %s", (seconds, clock) => {
  expect(formatClock(seconds)).toBe(clock);
});
