/*
 * Checks how far an episode has come, what the writer does next in a show, and which writing steps
 * that takes. The builders `episode`, `done` and `season` lay just the members a case needs over
 * the shared fixtures, so each row shows what its result depends on.
 */
import { expect, test } from "vitest";
import type { Production, Shot } from "../../../shared/records.ts";
import { production, shot, show } from "../../takes/takes.fixture.ts";
import { episodeStepOf, episodesInOrder, nextWriterAct, stepsOfAct } from "./acts.ts";

const DRAWN: Partial<Shot> = { picture: "gen_1" };
const FILMED: Partial<Shot> = { selectedTake: "gen_2" };

/** An episode whose shots hold just this. */
const episode = (shots: Partial<Shot>[], members: Partial<Production> = {}): Production =>
  production(
    shots.map((held, n) => shot(`shot_${n}`, held)),
    {},
    members,
  );
const done = (n: number) => episode([FILMED], { episode: n, cut: "cuts/1.mp4" });

// A selected take, an attachment and `still` all count as filmed, which is why [FILMED, still] is
// already at its cut. One filmed shot of two is still at "film", and an episode without shots is
// at "script".
test.each([
  ["script", episode([])],
  ["script", episode([{}])],
  ["board", episode([{}, DRAWN])],
  ["film", episode([DRAWN, FILMED])],
  ["cut", episode([FILMED, { still: true }])],
  [
    "done",
    episode([FILMED, { attached: { kind: "image", path: "a.png" } }], { cut: "cuts/1.mp4" }),
  ],
])("an episode is at its %s", (step, made) => {
  expect(episodeStepOf(made)).toBe(step);
});

const season = (beats: number, seasonSize = 8) =>
  show({
    seasonSize,
    plan: Array.from({ length: beats }, (_, n) => ({ n: n + 1, title: "", summary: "" })),
  });

// Episode 8 stands before 7 on purpose: the last one is found by number, not by place. The plan of
// ten beats reaches past the season size of 8, so episode 9 follows.
test.each([
  ["its plan", season(0), [], { act: "writeShow" }],
  ["its first episode", season(8), [], { act: "writeEpisode", n: 1 }],
  ["the one after the last", season(10), [done(8), done(7)], { act: "writeEpisode", n: 9 }],
  ["the cut of the last", season(8), [episode([FILMED])], { act: "continue", id: "prod_1", n: 1 }],
  ["nothing after its season", season(8), [done(8)], undefined],
  ["nothing after the film", { ...season(3), format: "film" as const }, [done(1)], undefined],
])("what comes next in a show is %s", (_, made, productions, act) => {
  expect(nextWriterAct(made, productions, false)).toEqual(act);
  // The same rows while writing is under way: even unfinished work then gives no act.
  expect(nextWriterAct(made, productions, true)).toBeUndefined();
});

test("episodes stand by their number, without what has none", () => {
  const { episode: _, ...loose } = episode([]);
  // Numbers 10 and 9 also tell sorting by value from sorting as text, which would put 10 first.
  const found = episodesInOrder([done(10), loose, done(9)]);
  expect(found.map((one) => one.episode)).toEqual([9, 10]);
});

test("a new show is written with its first episode, and a later one alone", () => {
  expect(stepsOfAct({ act: "writeShow" })).toEqual([{ what: "show" }, { what: "episode", n: 1 }]);
  expect(stepsOfAct({ act: "writeEpisode", n: 4 })).toEqual([{ what: "episode", n: 4 }]);
  expect(stepsOfAct({ act: "continue", id: "prod_1", n: 1 })).toBeUndefined();
});
