import { expect, test } from "vitest";
import type { CharacterSlot, ShotSlot, WindowIntent } from "../../../shared/intents.ts";
import type { Shot, Take, TakeLinks } from "../../../shared/records.ts";
import {
  pictureCurrent,
  pictureFingerprint,
  readFingerprint,
} from "../../../shared/shots/freshness.ts";
import { generationFile } from "../paths.ts";
import { type Folder, series, take } from "./commands.fixture.ts";
import { requireProduction, requireShow } from "./lookUps.ts";
import { commandFor } from "./table.ts";

const pickFor = (slot: ShotSlot, takeId: string | null, shotId = "shot_a"): WindowIntent => ({
  type: "pickForShot",
  productionId: "prod_one",
  shotId,
  slot,
  takeId,
});

const run = (folder: Folder, intent: WindowIntent) => folder.run(commandFor(intent), intent);
const firstShot = (folder: Folder): Shot | undefined =>
  requireProduction(folder, "prod_one").sequences[0]?.shots[0];

function withTake(folder: Folder, members: Partial<Take>): Folder {
  folder.put(generationFile("gen_x"), take("gen_x", members));
  return folder;
}
const links = { productionId: "prod_one", shotId: "shot_a" };

test.each<[ShotSlot, string, Partial<Shot>, Partial<Shot>]>([
  ["picture", "gen_picture", { picture: "gen_picture" }, { status: "planned" }],
  ["read", "gen_read", { read: "gen_read" }, { status: "planned" }],
  ["clip", "gen_clip", { selectedTake: "gen_clip", status: "selected" }, { status: "review" }],
])("a %s is chosen, cleared, and undone without a trace", (slot, takeId, chosen, left) => {
  const folder = series();
  const before = new Map(folder.files);
  const bare = firstShot(folder);
  const done = run(folder, pickFor(slot, takeId));
  expect(firstShot(folder)).toMatchObject({ ...chosen, takes: [takeId] });
  folder.undo(done);
  expect(folder.files).toEqual(before);
  run(folder, pickFor(slot, takeId));
  run(folder, pickFor(slot, null));
  expect(firstShot(folder)).toEqual({ ...bare, ...left, takes: [takeId] });
});

test.each<[string, ShotSlot, Partial<Take>, string]>([
  ["that did not land", "clip", { kind: "video", status: "running" }, "not_landed"],
  ["without a file", "clip", { kind: "video", output: { path: "", mediaType: "" } }, "not_landed"],
  ["of another kind", "picture", { kind: "voice" }, "wrong_task"],
  ["made for another shot", "picture", { links: { ...links, shotId: "shot_b" } }, "wrong_task"],
  ["made as a portrait", "picture", { links: { ...links, role: "portrait" } }, "wrong_task"],
  ["drawn, as the last", "last", { links: { ...links, role: "last" } }, "wrong_task"],
])("a take %s is not put on a shot", (_, slot, members, code) => {
  const folder = withTake(series(), members);
  expect(() => run(folder, pickFor(slot, "gen_x"))).toThrow(code);
});

test("a clip ends on the creator's own picture", () => {
  const folder = withTake(series(), { origin: "own", links: { ...links, role: "last" } });
  run(folder, pickFor("last", "gen_x"));
  expect(firstShot(folder)?.lastPicture).toBe("gen_x");
});

test("while the show waits for its originality check, only the creator's own picture goes on a shot", () => {
  const folder = series({ originality: { at: "", of: "earlier designs", findings: [] } });
  expect(() => run(folder, pickFor("picture", "gen_picture"))).toThrow("check_first");
  run(folder, pickFor("picture", "gen_own"));
  expect(firstShot(folder)).toMatchObject({ picture: "gen_own" });
  expect(firstShot(folder)).not.toHaveProperty("pictureOf");
});

test.each<["picture" | "read", Partial<Shot>]>([
  ["picture", { description: "She shuts the door." }],
  ["picture", { camera: "From above" }],
  ["read", { line: { characterId: "char_mara", text: "Who was there?" } }],
])("a %s made while its shot changed is out of date until the change is undone", (slot, patch) => {
  const folder = series();
  const printNow = (): string => {
    const [sequence] = requireProduction(folder, "prod_one").sequences;
    const shot = firstShot(folder) as Shot;
    const [speaker] = folder.characters();
    return slot === "read"
      ? readFingerprint(shot, speaker)
      : pictureFingerprint(shot, requireShow(folder), folder.characters(), sequence);
  };
  const isCurrent = () => firstShot(folder)?.[`${slot}Of`] === printNow();
  const kind = slot === "read" ? "voice" : "image";
  withTake(folder, { kind, links: { ...links, role: slot }, madeOf: printNow() });

  const changed = run(folder, { type: "editShowShot", ...links, patch });
  run(folder, pickFor(slot, "gen_x"));
  expect(isCurrent()).toBe(false);
  folder.undo(changed);
  expect(firstShot(folder)?.[slot]).toBe("gen_x");
  expect(isCurrent()).toBe(true);
});

test("a picture shows the designs that it was drawn from, whatever they were redrawn as meanwhile", () => {
  const look = "media/lab/look.png";
  const folder = series({ look });
  const mara: TakeLinks = { characterId: "char_mara", role: "portrait" };
  folder.put(generationFile("gen_old"), take("gen_old", { links: mara }));
  const isCurrent = (): boolean => {
    const [sequence] = requireProduction(folder, "prod_one").sequences;
    const [shot] = sequence?.shots ?? [];
    return !!shot && pictureCurrent(shot, requireShow(folder), folder.characters(), sequence);
  };
  const drawnFrom = (...paths: string[]): boolean => {
    withTake(folder, { references: paths.map((path) => ({ path, role: "reference" })) });
    run(folder, pickFor("picture", "gen_x"));
    return isCurrent();
  };
  expect(drawnFrom(look, "media/lab/mara.png")).toBe(true);
  // The model took one picture alone.
  expect(drawnFrom(look)).toBe(true);
  expect(drawnFrom(look, "media/lab/gen_old.png")).toBe(false);
  run(folder, {
    type: "pickForCharacter",
    characterId: "char_mara",
    slot: "portrait",
    takeId: "gen_old",
  });
  expect(isCurrent()).toBe(true);
});

test.each(["read", "revoice"] as const)(
  "an earlier read that the creator goes back to from a newer %s is right as it is, unless it says other words",
  (role) => {
    const folder = series();
    const [speaker] = folder.characters();
    const read = {
      kind: "voice",
      links: { ...links, role: "read" },
      prompt: "[low] Who is there?",
      madeOf: "an earlier delivery",
    } as const;
    const newer = take("gen_newer", { ...read, links: { ...links, role } });
    folder.put(generationFile("gen_newer"), newer);
    withTake(folder, { ...read, createdAt: "2020-01-01T00:00:00.000Z" });
    run(folder, pickFor("read", "gen_x"));
    expect(firstShot(folder)?.readOf).toBe(readFingerprint(firstShot(folder) as Shot, speaker));
    run(folder, pickFor("read", "gen_newer"));
    expect(firstShot(folder)?.readOf).toBe(read.madeOf);
    const line = { characterId: "char_mara", text: "Who was there?" };
    run(folder, { type: "editShowShot", ...links, patch: { line } });
    run(folder, pickFor("read", "gen_x"));
    expect(firstShot(folder)?.readOf).toBe(read.madeOf);
  },
);

test("an earlier picture that the creator goes back to is right as it is", () => {
  const folder = series();
  const mara: TakeLinks = { characterId: "char_mara", role: "portrait" };
  folder.put(generationFile("gen_old"), take("gen_old", { links: mara }));
  const references = [{ path: "media/lab/gen_old.png", role: "reference" }] as const;
  withTake(folder, { references: [...references], createdAt: "2020-01-01T00:00:00.000Z" });
  run(folder, pickFor("picture", "gen_picture"));
  const current = firstShot(folder)?.pictureOf;
  run(folder, pickFor("picture", "gen_x"));
  expect(firstShot(folder)).toMatchObject({ picture: "gen_x", pictureOf: current });
});

test("a picture tells what it was drawn from also where its clip's last picture is newer", () => {
  const folder = series();
  const last = take("gen_last", { links: { ...links, role: "last" } });
  folder.put(generationFile("gen_last"), { ...last, createdAt: "2100-01-01T00:00:00.000Z" });
  withTake(folder, { madeOf: "an earlier shot" });
  run(folder, pickFor("picture", "gen_x"));
  expect(firstShot(folder)?.pictureOf).toBe("an earlier shot");
});

test.each<[string, CharacterSlot, string[]]>([
  ["char_tom", "body", ["", "media/lab/gen_picture.png"]],
  ["char_mara", "body", ["media/lab/mara.png", "media/lab/gen_picture.png"]],
  ["char_mara", "portrait", ["media/lab/gen_picture.png"]],
])("%s is given a %s, and loses it", (characterId, slot, images) => {
  const folder = series();
  const pick = { type: "pickForCharacter", characterId, slot } as const;
  const before = folder.character(characterId)?.images;
  run(folder, { ...pick, takeId: "gen_picture" });
  expect(folder.character(characterId)?.images).toEqual(images);
  run(folder, { ...pick, takeId: null });
  expect(folder.character(characterId)?.images).toEqual(slot === "body" ? before : []);
});

test("a place and the look are given pictures, and lose them", () => {
  const folder = series();
  const placePick = { type: "pickForPlace", placeId: "place_quay" } as const;
  run(folder, { ...placePick, takeId: "gen_picture" });
  run(folder, { type: "pickLook", takeId: "gen_own" });
  const path = "media/lab/gen_picture.png";
  expect(requireShow(folder)).toMatchObject({
    look: "media/lab/gen_own.png",
    places: [{ picture: path }],
  });
  expect(() => run(folder, { type: "pickLook", takeId: "gen_read" })).toThrow("not_a_picture");
  expect(() => run(folder, { ...placePick, placeId: "place_gone", takeId: null })).toThrow(
    "unknown_record",
  );
  run(folder, { ...placePick, takeId: null });
  run(folder, { type: "pickLook", takeId: null });
  expect(requireShow(folder)).not.toHaveProperty("look");
  expect(requireShow(folder).places[0]).not.toHaveProperty("picture");
});
