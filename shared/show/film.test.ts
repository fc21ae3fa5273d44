import { expect, test } from "vitest";
import type { PlanBeat } from "../records.ts";
import { filmTemplate, fitScenes } from "./film.ts";

test.each([
  [30, 8, 30, "a short short: one situation, one turn"],
  [150, 8, 142, "a short short: one situation, one turn"],
  [151, 6, 145, "a short short: one situation, one turn"],
  [210, 8, 202, "a short short: one situation, one turn"],
  [211, 8, 203, "a five-minute short"],
  [421, 17, 404, "a ten-minute short"],
  [721, 29, 692, "a fifteen-minute short"],
])(
  "a film of %d seconds has %d of credits and %d of story, as %s",
  (target, credits, story, label) => {
    expect(filmTemplate(target)).toMatchObject({ creditsSec: credits, storySec: story, label });
  },
);

test("the shots and the inciting incident follow from the story's length", () => {
  const { shots, beats } = filmTemplate(120);
  expect(shots).toBe(27);
  expect(beats).toContain("at about 19 seconds");
});

const beats = (...seconds: (number | undefined)[]): PlanBeat[] =>
  seconds.map((sec, i) => ({
    n: i + 1,
    title: "",
    summary: "",
    ...(sec === undefined ? {} : { seconds: sec }),
  }));
const secondsIn = (plan: PlanBeat[]) => plan.map((beat) => beat.seconds);

test.each([
  ["in proportion", [10, 20, 30], 100, 1, [17, 33, 50]],
  ["an equal fraction to the earlier scene", [30, 30, 30], 100, 1, [34, 33, 33]],
  ["the longest trimmed for the floors", [1, 1, 100], 30, 2, [2, 2, 26]],
  ["in tenths when crowded", Array(20).fill(5), 30, 2, Array(20).fill(1.5)],
  ["in tenths when the story does not end on a second", [10, 30], 67.5, 2, [16.9, 50.6]],
  ["already the story's length", [12.5, 17.5], 30, 2, [12.5, 17.5]],
  ["not with an untimed scene", [10, undefined], 30, 2, [10, undefined]],
])("scenes are fitted to the story: %s", (_, asked, storySec, least, fitted) => {
  expect(secondsIn(fitScenes(beats(...asked), storySec, least))).toEqual(fitted);
});
