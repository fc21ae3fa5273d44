import { expect, test } from "vitest";
import type { SoundEntry } from "../renderSpec.ts";
import { levelAt } from "./level.ts";

const music: SoundEntry = {
  path: "/music.mp3",
  atSec: 10,
  inSec: 0,
  durationSec: 20,
  gain: 0.25,
  loop: true,
  fadeInSec: 1,
  fadeOutSec: 2,
  sourceDurationSec: 90,
  giveWay: {
    db: 20,
    attackSec: 0.1,
    releaseSec: 0.4,
    spans: [
      [15, 17],
      [17.2, 18],
    ],
  },
};

test.each([
  ["fades in", 0.5, 0.5],
  ["plays in full", 2, 1],
  ["begins to give way", 4.95, 0.55],
  ["lies under the line", 5, 0.1],
  ["lies there until the line's end", 7, 0.1],
  ["between two lines the nearer one counts", 7.15, 0.1 + 0.9 * 0.375],
  ["comes back", 8.2, 0.55],
  ["fades out", 19, 0.5],
  ["is over", 20.5, 0],
])("music %s", (_, sec, level) => {
  expect(levelAt(music, sec)).toBeCloseTo(level, 9);
});
