import { expect, test } from "vitest";
import type { WindowIntent } from "../../../shared/intents.ts";
import { change } from "../../app/changeLine.ts";
import { undoableLine, undoNewest } from "./changes.ts";
import { episodeView, ID, openEpisode, shot } from "./episode.fixture.ts";

const pick = (shotId: string, takeId: string | null): WindowIntent => ({
  ...{ type: "pickForShot", productionId: ID, slot: "picture" },
  ...{ shotId, takeId },
});
const shots = ["shot_1", "shot_2"].map((id) => shot(id, { picture: `${id}_first` }));

test("what was changed as one is undone as one, the last change first", async () => {
  const { key, intents } = openEpisode(episodeView(shots));
  const line = undoableLine(key);
  await line((apply) => apply(pick("shot_1", "gen_a")));
  const failing = line(async (apply) => {
    await apply(pick("shot_1", "gen_b"));
    await apply(pick("shot_2", "gen_c"));
    throw new Error("No third.");
  });
  await expect(failing).rejects.toThrow("No third.");
  expect(await undoNewest(key)).toBe(true);
  expect(intents().slice(3)).toEqual([pick("shot_2", "shot_2_first"), pick("shot_1", "gen_a")]);
  expect([await undoNewest(key), await undoNewest(key)]).toEqual([true, false]);
  expect(intents().at(-1)).toEqual(pick("shot_1", "shot_1_first"));
});

test("an Undo takes back what was still being saved when it was pressed", async () => {
  const { key, intents } = openEpisode(episodeView(shots));
  const line = undoableLine(key);
  await line((apply) => apply(pick("shot_1", "gen_a")));
  void change({ type: "acceptPlan" });
  void line((apply) => apply(pick("shot_2", "gen_b")));
  await undoNewest(key);
  expect(intents().at(-1)).toEqual(pick("shot_2", "shot_2_first"));
});
