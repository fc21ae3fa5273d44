/*
 * Compares two ways to tell whether a movie has changed: the print that main takes of the full
 * render document, and the one that the window takes from show and production alone. For each
 * listed member of a shot, its edit or its line, changedBy alters that member and collects the
 * forms whose print moved, once per side. Both lists have to agree. A form missing on the window's
 * side would leave a stale movie looking current, and an extra one would ask for a render that
 * changes nothing.
 */
import { expect, test } from "vitest";
import { moviePrint } from "../../renderer/episode/rules/renderPrint.ts";
import type { CutForm } from "../../shared/cut/movieFile.ts";
import type { Shot, ShotEdit, Show, SpokenLine } from "../../shared/records.ts";
import { episode, made, scene } from "./episode.fixture.ts";
import { cutPrint } from "./print.ts";
import { renderSpec } from "./timeline.ts";

/** The window tells by the records alone whether a movie is current: by the same members that main renders. */

const takes = ["one", "two"].flatMap((name) => [
  made("image", `drawn-${name}`),
  made("voice", `read-${name}`, { links: { role: "read", characterId: "char_one" } }),
  made("video", `filmed-${name}`, { params: { audio: true } }),
]);
const files = [...takes.map(({ output }) => output?.path), "media/own.mp4", "media/own.png"];
/**
 * Each file has a length of its own, 4 seconds plus an eighth per place in the list, so a swap of
 * takes can show in the timing as well as in the path.
 */
const durations = Object.fromEntries(files.map((path, n) => [path, 4 + n / 8]));

const line: SpokenLine = { characterId: "char_one", text: "Who is there?" };
const filmed: Partial<Shot> = {
  ...{ picture: "drawn-one", selectedTake: "filmed-one", line },
  edit: { inSec: 1 },
};
/** Each shows what another one hides. */
const shots: Partial<Shot>[] = [
  { ...filmed, read: "read-one" },
  { ...filmed, lips: true },
  { line },
];

const forms = ["board", "cut"] as const;

function printsOf(shot: Partial<Shot>, form: CutForm, edited: Partial<Show>) {
  const input = episode("vertical", [scene([shot])], { generations: takes, durations, edited });
  return {
    main: cutPrint(renderSpec(input, form), input.root),
    window: moviePrint(input.show, input.production, form),
  };
}

/** The movies that the change makes another, by main and by the window. */
function changedBy(members: Partial<Shot>, edited: Partial<Show> = {}, among = shots) {
  // A form counts as soon as one of the shots gets another print, so a change that is hidden in
  // one shot can still show through another. Main's print is not compared with the window's, only
  // each with its own earlier value.
  const told = (by: "main" | "window") =>
    forms.filter((form) =>
      among.some(
        (shot) =>
          printsOf(shot, form, {})[by] !== printsOf({ ...shot, ...members }, form, edited)[by],
      ),
    );
  return { main: told("main"), window: told("window") };
}

const inLine = (members: Partial<SpokenLine>): Partial<Shot> => ({ line: { ...line, ...members } });
/**
 * Required makes the compiler ask for an entry here when the type gains a member, optional ones
 * included.
 */
const EACH_IN_LINE: { [Member in keyof Required<SpokenLine>]: Partial<Shot> } = {
  characterId: inLine({ characterId: "char_two" }),
  text: inLine({ text: "Nobody." }),
  delivery: inLine({ delivery: "low" }),
  offScreen: inLine({ offScreen: true }),
  through: inLine({ through: "phone" }),
};
/**
 * A new edit replaces the shot's whole edit, so the entries for other members repeat inSec: 1 to
 * leave the start of the clip as it was.
 */
const EACH_EDIT: { [Member in keyof Required<ShotEdit>]: Partial<Shot> } = {
  inSec: { edit: { inSec: 2 } },
  outSec: { edit: { inSec: 1, outSec: 3 } },
  holdFrames: { edit: { inSec: 1, holdFrames: 6 } },
  lineUnderNext: { edit: { inSec: 1, lineUnderNext: true } },
  lineDelaySec: { edit: { inSec: 1, lineDelaySec: 1 } },
  flip: { edit: { inSec: 1, flip: true } },
  ownSound: { edit: { inSec: 1, ownSound: 0.5 } },
  speed: { edit: { inSec: 1, speed: { rate: 2 } } },
};
const EACH: { [Member in Exclude<keyof Required<Shot>, "id" | "edit" | "line">]: Partial<Shot> } = {
  description: { description: "A whale." },
  prompt: { prompt: "A whale." },
  durationSec: { durationSec: 3 },
  camera: { camera: "pan" },
  characters: { characters: ["char_two"] },
  place: { place: "place_two" },
  size: { size: "wide" },
  sound: { sound: "A bell." },
  lips: { lips: true },
  still: { still: true },
  picture: { picture: "drawn-two" },
  pictureOf: { pictureOf: "v2:1" },
  lastPicture: { lastPicture: "drawn-two" },
  read: { read: "read-two" },
  readOf: { readOf: "1" },
  selectedTake: { selectedTake: "filmed-two" },
  model: { model: "google:veo" },
  attached: { attached: { kind: "image", path: "media/own.png" } },
  takes: { takes: ["filmed-two"] },
  status: { status: "review" },
};

test.each(Object.entries({ ...EACH, ...EACH_EDIT, ...EACH_IN_LINE }))(
  "a shot's other %s asks for the movies again that main would make anew, and for no other",
  (_, members) => {
    const { main, window } = changedBy(members);
    expect(window).toEqual(main);
  },
);

test("a clip of the creator's own is another cut, and another frame size another of both movies", () => {
  const attached = { kind: "video", path: "media/own.mp4" } as const;
  // The board shows no clips, so the attached video changes the cut alone, while the resolution
  // changes the frame of both.
  expect(changedBy({ attached, selectedTake: "" })).toEqual({ main: ["cut"], window: ["cut"] });
  expect(changedBy({}, { resolution: "1080p" })).toEqual({ main: forms, window: forms });
});

test("a line that was given to nobody is another sound of both movies where it was read, and else of none", () => {
  const nobodys: Partial<Shot> = { line: { text: line.text } };
  // The first shot has a read; the second has its line in the clip, and the third has no voice at
  // all.
  const [read = {}, ...unread] = shots;
  expect(changedBy(nobodys, {}, [read])).toEqual({ main: forms, window: forms });
  expect(changedBy(nobodys, {}, unread)).toEqual({ main: [], window: [] });
});
