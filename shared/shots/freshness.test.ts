import { expect, test } from "vitest";
import { fnv } from "../fingerprint.ts";
import type { Character, Shot, Show, SpokenLine, Take } from "../records.ts";
import { take } from "../takes/takes.fixture.ts";
import {
  pictureCurrent,
  pictureFingerprint,
  readDrives,
  readFingerprint,
  revoiceStale,
  saidInClip,
} from "./freshness.ts";

const line: SpokenLine = { characterId: "char_a", text: "I know.", delivery: "dry" };
const shot = (members: Partial<Shot> = {}): Shot => ({
  id: "shot_1",
  description: "Ada opens the door",
  prompt: "Ada opens the door",
  camera: "slow push in",
  durationSec: 3,
  characters: ["char_a", "char_gone"],
  place: "place_1",
  line,
  takes: [],
  status: "planned",
  ...members,
});
const ada = {
  id: "char_a",
  look: "grey coat",
  images: ["media/a.png", "media/b.png", "media/c.png"],
  voice: { provider: "elevenlabs", voiceId: "v1", name: "Ada" },
} as Character;
const show = {
  style: "noir",
  look: "media/look.png",
  places: [{ id: "place_1", name: "Hall", look: "tall windows" }],
} as unknown as Show;

const parts = [
  "Ada opens the door",
  "slow push in",
  "char_a:grey coat:media/a.png,media/b.png|?",
  "place_1:tall windows:",
  "noir",
  "",
  "media/look.png",
];

// Folders keep these prints: a change of the recipe would mark every picture and read in them as out of date.
test("prints follow their recipes to the letter", () => {
  const print = (...more: string[]) => `v2:${fnv([...parts, ...more].join("␞"))}`;
  expect(pictureFingerprint(shot(), show, [ada])).toBe(print("char_a:on:says", ""));
  expect(pictureFingerprint(shot({ lips: true }), show, [ada], { light: "dusk" })).toBe(
    print("char_a:on:says", "lips", "scene::dusk"),
  );
  expect(readFingerprint(shot(), ada)).toBe(fnv("I know.␞dry␞elevenlabs:v1"));
});

test("a picture of the earlier recipe stays current whatever its line", () => {
  const pictureOf = fnv(parts.join("␞"));
  expect(pictureCurrent(shot({ pictureOf, lips: true }), show, [ada])).toBe(true);
  expect(pictureCurrent(shot({ pictureOf, camera: "wide" }), show, [ada])).toBe(false);
  expect(pictureCurrent(shot(), show, [ada])).toBe(false);
});

const ben = { id: "char_ben", look: "bald" } as Character;
const both = ["char_a", "char_ben"];
const narrated = { text: "Night falls." };

test.each<[string, Partial<Shot>, Partial<Shot>, current: boolean]>([
  ["a line that is left blank", {}, { line: { characterId: "char_a", text: " " } }, true],
  ["a blank line that is taken away", { line: { text: "" } }, {}, true],
  ["a voice-over", {}, { line: { ...line, offScreen: true } }, true],
  [
    "the narrator's line in the voice of somebody off screen",
    { line: narrated },
    { line: { ...narrated, characterId: "char_ben", offScreen: true } },
    true,
  ],
  ["a line of somebody who isn't there", {}, { line: { ...line, characterId: "char_ben" } }, true],
  ["a sync without a mouth", { line: narrated }, { line: narrated, lips: true }, true],
  ["a line that turns its speaker away", {}, { line }, false],
  ["a line that is taken from them", { line }, {}, false],
  ["a mouth that speaks", { line }, { line, lips: true }, false],
  [
    "another speaker",
    { line, characters: both },
    { line: { ...line, characterId: "char_ben" }, characters: both },
    false,
  ],
  ["somebody who comes in to speak", {}, { line, characters: both }, false],
])("a picture after %s", (_, drawn, members, current) => {
  const { line: _line, ...silent } = shot();
  const light = { light: "dusk" };
  const pictureOf = pictureFingerprint({ ...silent, ...drawn }, show, [ada, ben], light);
  const now = { ...silent, ...members, pictureOf };
  expect(pictureCurrent(now, show, [ada, ben], light)).toBe(current);
  expect(pictureCurrent({ ...now, camera: "wide" }, show, [ada, ben], light)).toBe(false);
});

const clip = (id: string, members: Partial<Take> = {}) =>
  take({
    id,
    kind: "video",
    output: { path: `media/${id}.mp4`, mediaType: "video/mp4" },
    params: { audio: true },
    links: { role: "lips" },
    ...members,
  });
const revoice = take({
  id: "gen_voice",
  kind: "voice",
  output: { path: "media/voice.mp3", mediaType: "audio/mpeg" },
  links: { role: "revoice" },
  references: [{ path: "media/gen_old.mp4", role: "audio" }],
});

test("a new voice for a clip goes stale with the clip, unless the next one was made to it", () => {
  const speaks = shot({ lips: true, read: "gen_voice", selectedTake: "gen_new" });
  const replaced = [revoice, clip("gen_new")];
  expect(revoiceStale({ ...speaks, selectedTake: "gen_old" }, [revoice, clip("gen_old")])).toBe(
    false,
  );
  expect(revoiceStale(speaks, replaced)).toBe(true);
  expect(saidInClip(speaks, replaced)).toBe(true);

  const made = clip("gen_new", { references: [{ path: "media/voice.mp3", role: "audio" }] });
  expect(readDrives(speaks, [revoice, made])).toBe(true);
  expect(revoiceStale(speaks, [revoice, made])).toBe(false);
  expect(saidInClip(speaks, [revoice, made])).toBe(false);
});

test.each([
  ["a plain clip", {}, { links: { role: "clip" } }],
  ["a silent clip", {}, { params: {} }],
  ["a voice off screen", { line: { ...line, offScreen: true } }, {}],
  ["a still", { still: true }, {}],
  ["a clip that failed", {}, { status: "failed" }],
] satisfies [string, Partial<Shot>, Partial<Take>][])(
  "the line is not heard from %s",
  (_, shotMembers, clipMembers) => {
    const speaks = shot({ lips: true, selectedTake: "gen_c", ...shotMembers });
    expect(saidInClip(speaks, [clip("gen_c", clipMembers)])).toBe(false);
  },
);

test("records that lost their members are judged all the same", () => {
  const bare = { id: "shot_1", read: "gen_1", selectedTake: "gen_1" } as Shot;
  const lost = [{ id: "gen_1", status: "succeeded" } as Take];
  expect(pictureFingerprint(bare, {} as Show, [])).toMatch(/^v2:/);
  expect([revoiceStale(bare, lost), readDrives(bare, lost)]).toEqual([false, false]);
});
