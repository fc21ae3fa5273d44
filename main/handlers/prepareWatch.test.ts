/*
 * Checks what a model is shown of an episode, by preparing a watch over a filmed folder whose
 * shots each test chooses. The fixture's pictures hold readable text instead of an image, so a
 * test can decode a frame and see which file, and which second of it, was asked for. Tests that
 * pass `false` for `extract` look at the layout, the prices or the refusals, for which no picture
 * has to be read.
 */
import { readdirSync } from "node:fs";
import { expect, test, vi } from "vitest";
import type { Character, Shot } from "../../shared/records.ts";
import type { PicturePart } from "../providers/textRun.ts";
import { openFilmed } from "./filmed.fixture.ts";
import { FILMED, SPOKEN } from "./filmedFolder.fixture.ts";
import { createPrepareWatch } from "./prepareWatch.ts";

async function watch(shots: Partial<Shot>[], extract = true) {
  const filmed = openFilmed(shots);
  // Spied on before the preparation runs, so that its calls are counted from the first.
  const hashed = vi.spyOn(filmed.store, "hashMedia");
  const prepare = createPrepareWatch(filmed.deps, filmed.readInput);
  const prepared = await prepare(filmed.store, "prod_one", extract);
  // Narrows the answer's type to the watch, without which `frames` could not be read below.
  if (prepared.task !== "watch") throw new Error("This is no watch.");
  return { ...filmed, ...prepared, hashed };
}

const seen = ({ data }: PicturePart) => Buffer.from(data, "base64").toString();

test("the model sees the cast's designs, and each shot as the cut plays it", async () => {
  // `char_gone` is in the shot but not in the show: it gets no designs, and its id stands in for
  // its name in `cast`.
  const { frames, sources, temp } = await watch([
    { ...SPOKEN, characters: ["char_mara", "char_gone"] },
    { ...SPOKEN, still: true },
    FILMED,
  ]);
  expect(frames.references.map(({ name, role, image }) => [name, role, seen(image)])).toEqual([
    ["Mara Voss", "portrait", "gen_mara.png"],
    ["Mara Voss", "body", "gen_body.png"],
  ]);
  const [spoken, still, silent] = frames.shots;
  // Compared as text because the order of the members matters, which `toEqual` would ignore.
  // Overwriting `frames` leaves it in its place, and `JSON.stringify` drops `pictureImage` because
  // it is undefined.
  expect(JSON.stringify({ ...spoken, frames: [], pictureImage: undefined })).toBe(
    JSON.stringify({
      of: spoken?.of,
      n: 1,
      shotId: "shot_1",
      clip: "gen_clip",
      picture: "gen_picture",
      description: "What shot_1 shows",
      cast: ["Mara Voss", "char_gone"],
      speaker: "Mara Voss",
      words: "Who is there?",
      onScreen: true,
      route: "default",
      frames: [],
    }),
  );
  expect(spoken?.pictureImage && seen(spoken.pictureImage)).toBe("gen_picture.png");
  expect(still).toMatchObject({ route: "still", onScreen: true });
  expect(still?.frames.map(seen)).toEqual(["gen_picture.png"]);
  expect([still?.pictureImage, silent?.pictureImage]).toEqual([undefined, undefined]);
  // The first two sources are Mara's designs. The spoken shot then gives its clip once for each of
  // its two people and its picture once; the still gives its picture in place of a clip, and then
  // again as its picture.
  expect(sources.slice(2, 7)).toEqual([
    { path: "media/lab/clip.mp4", role: "reference", characterId: "char_mara" },
    { path: "media/lab/clip.mp4", role: "reference", characterId: "char_gone" },
    { path: "media/lab/gen_picture.png", role: "reference" },
    { path: "media/lab/gen_picture.png", role: "reference", characterId: "char_mara" },
    { path: "media/lab/gen_picture.png", role: "reference" },
  ]);
  // Nothing may be left behind in the temporary folder once the pictures are extracted.
  expect(readdirSync(temp)).toEqual([]);
});

test("what is landed knows which part of its clip each shot plays, and how long that takes", async () => {
  const edit = { inSec: 1, speed: { rate: 2 } } as const;
  const { frames } = await watch(
    [
      { ...SPOKEN, edit },
      { ...SPOKEN, still: true },
    ],
    false,
  );
  // From second 1 to second 4 are 3 seconds of clip, which at double speed play in 1.5. The still
  // has no clip, and so no entry.
  expect(frames.clips).toEqual({ shot_1: { inSec: 1, outSec: 4, playedSec: 1.5 } });
});

test("the model is told whom a shot's words still call by an earlier name", async () => {
  const { store, deps, readInput } = openFilmed([{ ...SPOKEN, description: "Mara waits." }]);
  const { file, characters } = store.state();
  const [mara] = characters as [Character];
  const { id, role, look, personality } = mara;
  const character = { id, name: "Ruth", role, look, personality };
  const intent = { type: "editCast", character } as const;
  deps.applier.apply({ intent, rev: Number.MAX_SAFE_INTEGER, folder: file.id });
  const prepared = await createPrepareWatch(deps, readInput)(store, "prod_one", false);
  // The description says only “Mara”, yet the earlier name is given in full beside the new one.
  expect(prepared.task === "watch" && prepared.frames.shots).toMatchObject([
    { cast: ["Ruth"], renamed: { "Mara Voss": "Ruth" } },
  ]);
});

test("somebody who is only heard need not be drawn", async () => {
  const line = { characterId: "char_tom", text: "Years went by.", offScreen: true };
  const { frames } = await watch([{ ...SPOKEN, line }], false);
  // Both names are Mara's, for her portrait and her body. Tom has no designs, and is left out of
  // the references instead of failing the watch.
  expect(frames.references.map(({ name }) => name)).toEqual(["Mara Voss", "Mara Voss"]);
  expect(frames.shots[0]).toMatchObject({ speaker: "Tom Reed", onScreen: false });
});

/**
 * The clip is 4 seconds long, and a look is held one thirtieth of a second before its out point.
 */
const LAST = 4 - 1 / 30;

// Looks fall at the start, middle and end of the stretch, are held inside the clip, and equal ones
// are merged. With an in point of 1 and a delay of 2, a line of 2 seconds gives 3, 4 and 5; the
// last two are both held at LAST, which leaves two looks.
test.each<[string, Partial<Shot>, number[]]>([
  ["without a line from end to end", FILMED, [0, 2, LAST]],
  [
    "with a narrator's line from end to end",
    { ...FILMED, line: { text: "Years went by." } },
    [0, 2, LAST],
  ],
  ["while its line is read", { ...SPOKEN, edit: { lineDelaySec: 0.5 } }, [0.5, 1.5, 2.5]],
  [
    "up to its end, where the line runs on",
    { ...SPOKEN, edit: { inSec: 1, lineDelaySec: 2 } },
    [3, LAST],
  ],
  ["once, where it is one frame long", { ...FILMED, edit: { inSec: 1, outSec: 1.01 } }, [1]],
])("a clip is looked at %s", async (_, shot, moments) => {
  const { frames } = await watch([shot]);
  // The fixture's text ends in “ at ” and the second, which is read back as a number here.
  const looks = frames.shots[0]?.frames.map((frame) => Number(seen(frame).split(" at ")[1]));
  expect(looks).toEqual(moments.map((sec) => expect.closeTo(sec, 9)));
});

test("a price needs no picture", async () => {
  const { frames, cut, hashed } = await watch([SPOKEN], false);
  // The three looks are still laid out, but no still is cut and no file is hashed for them.
  expect(frames.shots[0]?.frames.map(seen)).toEqual(["", "", ""]);
  expect([cut.still.mock.calls, hashed.mock.calls]).toEqual([[], []]);
});

// These fail at different steps, but with the same words. 601 is one shot more than the most that
// is allowed.
test.each<[string, Partial<Shot>[]]>([
  ["no shots", []],
  ["more shots than a model can watch", Array(601).fill(FILMED)],
  ["a shot without a picture", [{ selectedTake: "gen_clip" }]],
  ["a clip that is gone", [{ ...FILMED, selectedTake: "gen_gone" }]],
  ["a clip without a length", [{ ...FILMED, selectedTake: "gen_own" }]],
  ["a line that nobody reads", [{ ...SPOKEN, read: "gen_gone" }]],
  ["somebody without designs", [{ ...FILMED, characters: ["char_tom"] }]],
])("an episode with %s can't be watched", async (_, shots) => {
  await expect(watch(shots, false)).rejects.toThrow("Draw every shot’s picture");
});
