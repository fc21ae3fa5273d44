import { expect, test, vi } from "vitest";
import { markReplacements, replacementsKey } from "../../takes/replacements.ts";
import { awaitedSlots, pickLanded } from "./autoPick.ts";
import { undoNewest } from "./changes.ts";
import { episodeView, ID, now, openEpisode, pictureFor, push, shot } from "./episode.fixture.ts";
import { bringOwnPicture } from "./ownPicture.ts";

const ask = { productionId: ID, shotId: "shot_1", use: "picture" } as const;
const before = {
  type: "pickForShot",
  productionId: ID,
  shotId: "shot_1",
  slot: "picture",
} as const;

test("a redraw that was asked for earlier does not take the place of the creator's own picture", async () => {
  const view = episodeView([shot("shot_1", { picture: "gen_1" })]);
  const { key, intents } = openEpisode(view, {
    ownPicture: () => ({ ok: true, takeId: "gen_own", inverse: { ...before, takeId: "gen_1" } }),
  });
  markReplacements(replacementsKey(view.file.id, ID), ["picture:shot_1"], new Date().toISOString());
  expect(await bringOwnPicture(ask, vi.fn(), view)).toBe(true);

  const createdAt = new Date(Date.now() + 1000).toISOString();
  pickLanded(push({ generations: [pictureFor("shot_1", "gen_2", { createdAt })] }), ID);
  expect([...awaitedSlots(key)]).toEqual([]);
  expect(await undoNewest(key)).toBe(true);
  expect(intents()).toEqual([{ ...before, takeId: "gen_1" }]);
});

test("a refused picture is told, a closed dialog is not", async () => {
  const toast = vi.fn();
  const refusal = { ok: false, code: "shape", message: "It is too wide." } as const;
  const answers = [null, refusal];
  openEpisode(episodeView([shot("shot_1")]), { ownPicture: () => answers.shift() ?? null });
  for (const _ of answers.slice()) expect(await bringOwnPicture(ask, toast, now())).toBe(false);
  expect(toast.mock.calls).toEqual([["It is too wide.", "error"]]);
});
