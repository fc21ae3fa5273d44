/*
 * Pins how seconds become SRT times and captions become blocks, with rounding, long hours and
 * negative input.
 */
import { expect, test } from "vitest";
import { srt, timestamp } from "./subtitles.ts";

test.each([
  [1.5, "00:00:01,500"],
  [59.9996, "00:01:00,000"],
  [3600, "01:00:00,000"],
  [450_061.0005, "125:01:01,001"],
  [-1, "00:00:00,000"],
])("%d s is written %s", (seconds, written) => {
  expect(timestamp(seconds)).toBe(written);
});

test("captions are numbered blocks, which no line of theirs ends early", () => {
  // The returns, the blank and the break after "One." fold into one line break; the tab stays, as
  // text follows it.
  const lines = ["Who\r\nis there?", "One.\r\r \n\tTwo.\n\nThree."];
  const captions = lines.map((text, n) => ({ startSec: n, endSec: n + 0.5, text }));
  expect(srt(captions)).toBe(
    [
      "1\n00:00:00,000 --> 00:00:00,500\nWho\nis there?\n",
      "2\n00:00:01,000 --> 00:00:01,500\nOne.\n\tTwo.\nThree.\n",
    ].join("\n"),
  );
  expect(srt([])).toBe("");
});
