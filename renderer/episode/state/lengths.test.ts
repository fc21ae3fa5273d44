import { expect, test } from "vitest";
import { landed, production, shot } from "../../takes/takes.fixture.ts";
import { episodeMediaPaths } from "./lengths.ts";

test("what an episode plays is measured, also a take that only its shots name", () => {
  const clip = (id: string, productionId?: string) =>
    landed(id, { kind: "video", links: { role: "clip", ...(productionId && { productionId }) } });
  const takes = [
    clip("gen_own", "prod_1"),
    clip("gen_named"),
    clip("gen_other", "prod_2"),
    landed("gen_picture", { links: { role: "picture", productionId: "prod_1" } }),
  ];
  const episode = production([
    shot("shot_1", { picture: "gen_picture", selectedTake: "gen_named" }),
  ]);
  expect(episodeMediaPaths(takes, episode)).toEqual(["media/lab/gen_own", "media/lab/gen_named"]);
});
