import { expect, test } from "vitest";
import type { IntentEnvelope } from "../../../shared/intents.ts";
import { undoableLine } from "../state/changes.ts";
import { episodeView, ID, now, openEpisode, push, shot } from "../state/episode.fixture.ts";
import { splitShotLine } from "./splitShotLine.ts";

const line = { characterId: "char_ines", text: "Who rang? Nobody did.", delivery: "dry" };
const added = { type: "addShowShot", afterShotId: "shot_1" };
const staged = { sound: "A bell", lips: true, model: "openrouter:maker/clips" };
const second = {
  shotId: "shot_new",
  patch: { ...staged, line: { ...line, text: "Nobody did." } },
};
const first = { shotId: "shot_1", patch: { line: { ...line, text: "Who rang?" } } };
const unread = { type: "pickForShot", shotId: "shot_1", slot: "read", takeId: null };

test.each([
  ["is made", {}, [added, second, first, unread]],
  ["can't be filled", { refuses: "shot_new" }, [added, second]],
  ["is not told", { created: {} }, [added]],
])(
  "a line is cut short only once its other half has a shot: one that %s",
  async (_, main, asked) => {
    const { refuses, created = { shotId: "shot_new" } }: Main = main;
    const { key, intents } = openEpisode(episodeView([shot("shot_1", { line, ...staged })]), {
      apply({ intent }: IntentEnvelope) {
        if ("shotId" in intent && intent.shotId === refuses) throw new Error("Refused.");
        push({});
        return { ok: true, rev: now().rev, inverse: null, created };
      },
    });
    const splitting = splitShotLine({ change: undoableLine(key) }, ID, "shot_1", line.text);
    await (refuses ? expect(splitting).rejects.toThrow() : splitting);
    expect(intents()).toMatchObject(asked);
  },
);

test("a line is split as it was shown, once", async () => {
  const split = { ...line, text: "Who rang?" };
  const { key, intents } = openEpisode(episodeView([shot("shot_1", { line: split })]));
  await splitShotLine({ change: undoableLine(key) }, ID, "shot_1", line.text);
  expect(intents()).toEqual([]);
});

interface Main {
  refuses?: string;
  created?: Record<string, string>;
}
