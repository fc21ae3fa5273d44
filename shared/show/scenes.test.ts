/*
 * Checks the scene helpers on small films built in memory. `shot` and `scene` fill in the members
 * that the types require, and `film` adds just enough of a brief to count as a film. Shots are
 * found by id, so each film here gives its shots different letters.
 */
import { expect, test } from "vitest";
import type { Sequence, Shot } from "../records.ts";
import {
  asPlanned,
  cannotJoin,
  cannotSplit,
  filmScenes,
  partTitles,
  placeInScenes,
  withoutEmptySplits,
} from "./scenes.ts";

const shot = (id: string): Shot => ({
  id,
  description: "",
  prompt: "",
  durationSec: 2,
  camera: "",
  characters: [],
  takes: [],
  status: "planned",
});

/**
 * Parts with the same title get the same id here, which the helpers tested do not look at. Without
 * `seconds` in `more`, the scene is untimed.
 */
const scene = (title: string, shots: string[], more: Partial<Sequence> = {}): Sequence => ({
  id: `seq_${title}`,
  title,
  summary: "",
  shots: shots.map(shot),
  ...more,
});

const film = (...sequences: Sequence[]) => ({ brief: { format: "film" }, sequences });

test("a scene splits before any shot but its first, and only a split part joins back", () => {
  const production = film(
    scene("Kitchen", ["a", "b"]),
    scene("Kitchen", ["c"], { split: true }),
    scene("Credits", ["d"], { role: "credits" }),
    scene("Street", ["e"]),
  );
  expect(placeInScenes(production, "c")).toMatchObject({ scene: 1, index: 0 });
  // `d` stands in the credits, which have a role and so are no scene: its shot counts as unknown.
  expect(["a", "b", "d", "e"].map((id) => cannotSplit(production, id))).toEqual([
    "scene_starts_here",
    undefined,
    "unknown_shot",
    "scene_starts_here",
  ]);
  // With the credits left out, `e` is in scene 2, but a scene without the `split` mark was planned
  // and stays apart.
  expect(["a", "c", "e"].map((id) => cannotJoin(production, id))).toEqual([
    "scene_planned",
    undefined,
    "scene_planned",
  ]);
});

test("a film that is one untimed sequence has no scenes, nor has an episode or a damaged record", () => {
  expect(cannotSplit(film(scene("All", ["a", "b"])), "b")).toBe("no_scenes");
  // One sequence is enough once it has a length, unlike the untimed one above.
  expect(filmScenes(film(scene("All", ["a"], { seconds: 20 })))).toHaveLength(1);
  expect(
    filmScenes({ brief: { format: "series" }, sequences: [scene("A", []), scene("B", [])] }),
  ).toEqual([]);
  expect(filmScenes({})).toEqual([]);
});

test("a scene whose file lost its shots has none", () => {
  // `JSON.parse` returns `any`, which lets a sequence without `shots` pass as a `Sequence`.
  const lost: Sequence = JSON.parse('{"id":"seq_lost","title":"","summary":"","split":true}');
  const production = film(scene("Kitchen", ["a", "b"]), lost, scene("Street", ["c"]));
  expect(["b", "c"].map((id) => cannotSplit(production, id))).toEqual([
    undefined,
    "scene_starts_here",
  ]);
  // The lost scene is marked `split` and has no shots, so it is dropped as an empty part and two
  // of the three remain.
  expect(withoutEmptySplits(production.sequences)).toHaveLength(2);
  expect(asPlanned(production.sequences)[0]?.shots).toHaveLength(2);
});

test("the parts of a scene are numbered from 2, whatever stands between them", () => {
  const sequences = [
    scene("Kitchen", ["a"]),
    scene("Kitchen", ["b"], { split: true }),
    scene("Titles", ["c"], { role: "titles" }),
    scene("Kitchen", [], { split: true }),
    scene("Kitchen", ["d"], { split: true }),
    scene("Street", ["e"]),
  ];
  const titles = (of: Sequence[]) => of.map(({ title }) => title);
  // A sequence with a role passes through and does not restart the count.
  expect(titles(partTitles(sequences))).toEqual([
    "Kitchen",
    "Kitchen (2)",
    "Titles",
    "Kitchen (3)",
    "Kitchen (4)",
    "Street",
  ]);
  // The empty part goes before the numbering, so the part with `d` moves up from "(4)" to "(3)".
  expect(titles(withoutEmptySplits(sequences))).toEqual([
    "Kitchen",
    "Kitchen (2)",
    "Titles",
    "Kitchen (3)",
    "Street",
  ]);
});

test("as planned, a scene holds the shots and the seconds of its parts", () => {
  const parts = [
    scene("Kitchen", ["a"], { seconds: 12.3, want: "tea" }),
    scene("Kitchen (2)", ["b"], { seconds: 4.45, split: true }),
    scene("Street", ["c"]),
  ];
  const [kitchen, street] = asPlanned(parts);
  // 12.3 + 4.45 is 16.75, rounded to 16.8.
  expect(kitchen).toMatchObject({ title: "Kitchen", seconds: 16.8, want: "tea" });
  expect(kitchen?.shots.map(({ id }) => id)).toEqual(["a", "b"]);
  expect(street).toEqual(parts[2]);
  // Joining builds new objects, so the first part still has its one shot.
  expect(parts[0]?.shots).toHaveLength(1);
});
