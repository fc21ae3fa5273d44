import { expect, test } from "vitest";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import type { Production, Shot } from "../../../shared/records.ts";
import { character, production, shot, show } from "../../takes/takes.fixture.ts";
import { moviePrint, renderFingerprint, sceneMusicCues } from "./renderPrint.ts";
import { speakersOf, unvoicedLines } from "./speakers.ts";

const episode = (members: Partial<Shot> = {}, more: Partial<Production> = {}) =>
  production([shot("shot_1", { picture: "gen_1", ...members })], { music: " strings " }, more);
const prints = (movie: Production, letterbox?: number) =>
  (["board", "cut"] as const).map((form) => renderFingerprint(movie, form, letterbox));

test.each<[string, Production, changed: string]>([
  ["a line that comes later", episode({ edit: { lineDelaySec: 1 } }), "board cut"],
  ["other words", episode({ line: { characterId: "a", text: "No." } }), "board cut"],
  ["music", episode({}, { sound: { music: "media/a.mp3" } }), "board cut"],
  ["another clip", episode({ selectedTake: "gen_2" }), "cut"],
  ["a held picture", episode({ still: true }), "cut"],
  ["a trim", episode({ edit: { inSec: 1 } }), "cut"],
  ["a shot set back by hand", episode({ edit: {} }), ""],
  ["another description", episode({ description: "New" }), ""],
])("%s changes: %s", (_, after, changed) => {
  const before = prints(episode());
  const now = prints(after);
  const differing = ["board", "cut"].filter((_, form) => now[form] !== before[form]);
  expect(differing.join(" ")).toBe(changed);
});

test("the bars of a film change its movies", () => {
  expect(prints(episode(), 2.39)).not.toEqual(prints(episode()));
});

test("another crew's cut changes the cut of the episodes that it makes, and no board", () => {
  const [former, crew] = [show({ crew: undefined }), newShowCrew("vertical")];
  const changed = (made: Production) =>
    (["board", "cut"] as const).filter(
      (form) => moviePrint(former, episode(), form) !== moviePrint(former, made, form),
    );
  expect(changed(episode({}, { crew }))).toEqual(["cut"]);
  expect(changed(episode())).toEqual([]);
});

test("another title changes a film, which closes on it, and no board or episode", () => {
  const changed = (format: "film" | "vertical") =>
    (["board", "cut"] as const).filter((form) => {
      const print = (title: string) => moviePrint(show({ title }, format), episode(), form);
      return print("Last Boat") !== print("Le dernier bateau");
    });
  expect([changed("film"), changed("vertical")]).toEqual([["cut"], []]);
});

test("a scene without a cue plays on with the one before", () => {
  const scene = (id: string, music: string, shots: number) => ({
    id,
    title: "",
    summary: "",
    music,
    shots: Array.from({ length: shots }, (_, n) => shot(`${id}_${n}`)),
  });
  const sequences = [scene("a", " rain ", 1), scene("b", " ", 2), scene("c", "none", 1)];
  expect(sceneMusicCues({ sequences, sound: { music: "media/a.mp3" } })).toEqual([
    ["rain", 3],
    ["none", 1],
  ]);
  expect(sceneMusicCues({ sequences, sound: { music: "" } })).toBeUndefined();
});

test("who speaks, in the order of the shots, and which lines have no voice", () => {
  const says = (id: string, characterId?: string, text = "Yes.") =>
    shot(id, characterId ? { line: { characterId, text } } : {});
  const names = ["Ines", "Tomas", "Rui"];
  const cast = names
    .map((name) => character(name.toLowerCase(), name))
    .map(({ voice, ...mute }, n) => (n === 0 && voice ? { ...mute, voice } : mute));
  const shots = [
    says("1"),
    says("2", "tomas"),
    says("3", "gone"),
    says("4", "ines"),
    says("5", "tomas"),
    says("6", "rui", " "),
  ];
  expect(speakersOf(shots, cast).map(({ id }) => id)).toEqual(["tomas", "ines"]);
  expect(unvoicedLines(shots, cast).map(({ id }) => id)).toEqual(["2", "5"]);
});
