/*
 * Pins the ruler's arithmetic: the step chosen for a length and width, the marks that lose their
 * label, and how a time is rounded before it is split.
 */
import { expect, onTestFinished, test } from "vitest";
import { applyWindowLanguage } from "../../app/words.ts";
import { rulerMarks, rulerStep, showsSeconds, timeLabel } from "./ruler.ts";

test.each([
  [93, 744, 10],
  [93, 4000, 2],
  [10, 640, 1],
  [0, 744, 300],
  [93, 0, 300],
  [7200, 744, 300],
])("%s s on %s px are marked every %s s", (lengthSec, width, step) => {
  // At 93 s on 744 px a second takes 8 px: a step of 5 leaves 40 px, under the 64 wanted, so 10
  // wins with 80.
  expect(rulerStep(lengthSec, width)).toBe(step);
});

test("a mark too near the end has no label", () => {
  // Mark 90 has 3 s left, 24 px, under the 34 a label needs.
  const marks = rulerMarks(93, 744);
  expect(marks.map(({ sec }) => sec)).toEqual([0, 10, 20, 30, 40, 50, 60, 70, 80, 90]);
  expect(marks.slice(-2)).toEqual([{ sec: 80, label: "1:20" }, { sec: 90 }]);
  expect([showsSeconds(93, 744), showsSeconds(200, 744)]).toEqual([true, false]);
});

test.each([
  [65.4, false, "1:05"],
  [59.6, false, "1:00"],
  [65.46, true, "1:05.5"],
  [59.96, true, "1:00.0"],
  [-1, true, "0:00.0"],
])("%s s, tenths %s, read %s", (sec, tenths, label) => {
  expect(timeLabel(sec, tenths)).toBe(label);
});

test("a tenth stands behind the language's own sign", async () => {
  await applyWindowLanguage("fr");
  onTestFinished(() => applyWindowLanguage("en"));
  expect(timeLabel(65.46, true)).toBe("1:05,5");
});
