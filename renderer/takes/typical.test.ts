/*
 * Checks the invented episode of `typical.ts` against numbers worked out by hand: first how many
 * shots of each kind it has, then what its parts cost, then what a missing price does to the sums.
 * `crewPrice` is asked the same questions, so that both keep giving the same figures. The expected
 * dollars rest on the fixed prices of the fixture catalog.
 */
import { expect, test } from "vitest";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { crewPrice } from "./crewPrices.ts";
import { retakesUsd } from "./prices.ts";
import { clipRequest } from "./requests/clips.ts";
import { catalog, context, production, shot } from "./takes.fixture.ts";
import { typicalEpisode, typicalEpisodeCosts } from "./typical.ts";

// 75 s at 3.5 s a shot are 21.4, so 21 shots; 0.7 of them is 14.7, so 15 lines; shots 0, 6, 12 and
// 18 are wide.
test("a typical episode has the shots, the lines and the key lines of its crew", () => {
  const crew = { ...newShowCrew("vertical"), averageShotSec: 3.5 };
  const { shots } = typicalEpisode({ format: "vertical", targetSec: 75, crew, catalog });
  // Each entry stands for `count` shots alike, so the counts are added up; the length of the list
  // would give the number of kinds.
  const counted = (which: (shot: (typeof shots)[number]["shot"]) => unknown) =>
    shots.reduce((sum, { shot, count }) => sum + (which(shot) ? count : 0), 0);
  expect([
    counted(() => true),
    counted(({ line }) => line),
    counted(({ lips }) => lips),
    counted(({ size }) => size === "wide"),
  ]).toEqual([21, 15, 3, 4]);
});

test("an episode costs the sum of its parts, each the price of its takes", () => {
  const crew = newShowCrew("series");
  // The seven pictures of `prep` are one look, two for each of two leads, and two places. In
  // `retakes`, 14.4 is all the film (9 + 2.4 + 3), shared among 15 clips, of which 5 are taken
  // again.
  const costs = typicalEpisodeCosts({ format: "series", targetSec: 60, crew, catalog });
  // 15 shots of 4 s: 3 with a key line, for clips of 4 s, and 3 of the others wide, for clips of 5 s. 11 lines.
  expect(costs).toEqual({
    image: expect.closeTo(15 * 0.05),
    video: expect.closeTo(9 * 5 * 0.2),
    lines: expect.closeTo(3 * 4 * 0.2),
    wides: expect.closeTo(3 * 5 * 0.2),
    voicesAndMusic: expect.closeTo(0.08 + (11 * 55 * 0.08) / 1000),
    retakes: expect.closeTo((14.4 / 15) * 5),
    episode: expect.any(Number),
    prep: expect.closeTo(7 * 0.05),
  });
  // `prep` is taken out because the episode does not include it, and `retakes` because `crewPrice`
  // gives the sum both without and with them.
  const { episode, retakes, prep, ...parts } = costs;
  const sum = Object.values(parts).reduce<number>((all, usd) => all + (usd ?? 0), 0);
  expect(episode).toBeCloseTo(sum + (retakes ?? 0));
  expect(crewPrice({ format: "series", targetSec: 60, crew, catalog })).toEqual({
    episodeUsd: expect.closeTo(sum),
    withRetakesUsd: episode,
    castUsd: prep,
  });
});

test("one price that is missing leaves the whole without one, not its other parts", () => {
  // Only the model that films the wide shots here loses its price, so the key lines keep theirs.
  const video = catalog.video.map((model) =>
    model.id === "alibaba/wan-3.0" ? { ...model, pricing: { kind: "unknown" } as const } : model,
  );
  const ask = {
    format: "series",
    crew: newShowCrew("series"),
    catalog: { ...catalog, video },
  } as const;
  const { wides, episode, image, lines } = typicalEpisodeCosts(ask);
  expect([wides, episode]).toEqual([null, null]);
  expect([image, lines]).toEqual([expect.any(Number), expect.any(Number)]);
  expect(crewPrice(ask)).toBeUndefined();
});

// In these rows it is a third of the clips, rounded up: 4 give 2, and 7 give 3.
test.each([
  [0, 0],
  [1, 1],
  [3, 1],
  [4, 2],
  [7, 3],
])("of %s clips, %s are filmed again", (clips, retakes) => {
  // One clip comes to 0.5, which is 5 s at the 720p rate of 0.1.
  const clip = clipRequest(context(), production([shot("shot_1")]), "shot_1");
  expect(retakesUsd(Array(clips).fill(clip), catalog)).toBeCloseTo(retakes * 0.5);
});
