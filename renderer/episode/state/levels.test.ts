import { expect, test } from "vitest";
import type { IntentEnvelope } from "../../../shared/intents.ts";
import { patched } from "../../../shared/values.ts";
import { setFolderSnapshot } from "../../app/folder.ts";
import { undoableLine, undoNewest } from "./changes.ts";
import { episodeView, ID, now, openEpisode, push, shot } from "./episode.fixture.ts";
import { type LevelTarget, queueLevelChange } from "./levels.ts";

const musicLevel: LevelTarget = {
  key: "music",
  read: ({ productions }) => productions[0]?.sound?.musicLevel ?? 0.25,
  intentOf: (_, level) => ({
    type: "editEpisodeSound",
    productionId: ID,
    patch: { musicLevel: level },
  }),
};

function open() {
  const desk = openEpisode(episodeView([shot("shot_1")]), {
    apply: ({ intent }: IntentEnvelope) => {
      if (intent.type !== "editEpisodeSound") throw new Error("another change");
      const sound = { musicLevel: musicLevel.read(now()) };
      push({
        productions: now().productions.map((one) =>
          patched(one, { sound: patched({}, intent.patch) }),
        ),
      });
      return { ok: true, rev: now().rev, inverse: { ...intent, patch: sound } };
    },
  });
  const sent = () =>
    desk.intents().map((intent) => intent.type === "editEpisodeSound" && intent.patch.musicLevel);
  return { ...desk, sent };
}

test("of the levels that wait for their turn only the last is written", async () => {
  const { key, sent } = open();
  const line = undoableLine(key);
  const first = queueLevelChange(musicLevel, 0.6, line);
  await expect.poll(sent).toEqual([0.6]);
  await Promise.all([
    first,
    ...[0.3, 0.9, 0.45].map((to) => queueLevelChange(musicLevel, to, line)),
  ]);
  expect(sent()).toEqual([0.6, 0.45]);
  await queueLevelChange(musicLevel, 0.45, line);
  expect(sent()).toEqual([0.6, 0.45]);
  await undoNewest(key);
  expect(musicLevel.read(now())).toBe(0.6);
});

test("a level that waits while another folder is opened is neither written nor refused", async () => {
  const { key, sent } = open();
  const line = undoableLine(key);
  const writes = [0.6, 0.3].map((to) => queueLevelChange(musicLevel, to, line));
  setFolderSnapshot(episodeView([shot("shot_1")]));
  await Promise.all(writes);
  expect(sent()).toEqual([]);
});
