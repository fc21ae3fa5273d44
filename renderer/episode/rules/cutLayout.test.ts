import { expect, test } from "vitest";
import type { Shot } from "../../../shared/records.ts";
import { landed, production, shot, show } from "../../takes/takes.fixture.ts";
import { blockAt, firstFrameSec, layoutCut } from "./cutLayout.ts";

const takes = [
  landed("read", { kind: "voice" }),
  landed("clip", { kind: "video", params: { audio: true } }),
  landed("picture"),
];
const lengths = { "media/lab/read": 3, "media/lab/clip": 6 };
const layout = (...shots: Shot[]) =>
  layoutCut(production(shots), { show: show({}, "film"), takes, lengths });

const says = (id: string, members: Partial<Shot> = {}) =>
  shot(id, { durationSec: 2, line: { text: " Wait. " }, read: "read", ...members });

test("lines lie where they are heard, and shots that take no time have no block", () => {
  const { picture, dialogue, card, lengthSec } = layout(
    says("1", { edit: { lineDelaySec: 0.5, lineUnderNext: true }, picture: "picture" }),
    shot("2", { durationSec: 0 }),
    says("3", { lips: true, selectedTake: "clip", edit: { lineUnderNext: true } }),
    shot("4", { durationSec: 1 }),
  );
  expect(picture.map((block) => [block.n, block.startSec, block.lengthSec, block.poster])).toEqual([
    [1, 0, 2, "media/lab/picture"],
    [3, 2, 6, "media/lab/clip"],
    [4, 8, 1, undefined],
  ]);
  expect(dialogue.map(({ n, ...at }) => [n, at.startSec, at.lengthSec, at.under, at.text])).toEqual(
    [
      [1, 0.5, 3, true, "Wait."],
      // Said in its clip.
      [3, 2, 6, false, "Wait."],
    ],
  );
  expect(card?.startSec).toBe(9);
  expect(card && lengthSec - card.lengthSec).toBe(9);
});

test("a time belongs to the shot that starts then, and past the last one still to it", () => {
  const { picture } = layout(says("1"), shot("2"));
  const [, second] = picture;
  const shown = [0, 3.2, 3.3, 99].map((sec) => blockAt(picture, sec)?.shotId);
  expect(shown).toEqual(["1", "1", "2", "2"]);
  // The movie's first frame of it comes after the cut, which lies between two frames.
  expect(second && firstFrameSec(second)).toBe(80 / 24);
});
