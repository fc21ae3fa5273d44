import { expect, test } from "vitest";
import type { Production, Shot, Show } from "../../../shared/records.ts";
import { characterFile, PROJECT_FILE, productionFile } from "../paths.ts";
import { changed, restoreShowRecords } from "./changed.ts";
import type { Command } from "./command.ts";
import { contextFor, type Folder, film, series } from "./commands.fixture.ts";
import { requireCharacter, requireProduction, requireShow } from "./lookUps.ts";
import { putCharacter, putProduction, putShow, replaceShot } from "./putRecords.ts";
import { SHOW_EDITS } from "./show.ts";

const context = contextFor();
const anyIntent = { type: "acceptPlan" } as const;

/** Renames the show, adds a character, removes another and gives a shot a picture. */
const change: Command = (state) => {
  const episode = requireProduction(state, "prod_one");
  const drawn = replaceShot(episode, "shot_a", (shot) => [{ ...shot, picture: "gen_picture" }]);
  const newcomer = { ...requireCharacter(state, "char_mara"), id: "char_new", images: [] };
  return changed(state, [
    putShow(state, { ...requireShow(state), title: "Renamed" }),
    putCharacter(newcomer),
    { file: characterFile("char_tom"), next: null },
    putProduction(drawn, context),
  ]);
};

const rewrite = (folder: Folder, file: string, edit: (record: object) => object): void =>
  folder.put(file, edit(JSON.parse(folder.files.get(file) ?? "")));

test("an Undo brings back every record byte for byte, and its Redo the change", () => {
  const folder = series();
  const before = new Map(folder.files);
  const done = folder.run(change, anyIntent);
  const after = new Map(folder.files);
  const undone = folder.undo(done);
  expect(folder.files).toEqual(before);
  folder.undo(undone);
  expect(folder.files).toEqual(after);
});

test.each([
  ["the show", PROJECT_FILE, (file: object) => ({ ...file, show: { title: "Mine" } })],
  ["an episode", productionFile("prod_one"), (record: object) => ({ ...record, title: "Mine" })],
  ["a character", characterFile("char_new"), (record: object) => ({ ...record, look: "Mine" })],
])("an Undo never writes over later work on %s", (_, file, edit) => {
  const folder = series();
  const done = folder.run(change, anyIntent);
  rewrite(folder, file, edit);
  const later = new Map(folder.files);
  expect(() => folder.undo(done)).toThrow("moved_since");
  expect(folder.files).toEqual(later);
});

const landed = { cut: "media/cuts/prod_one-cut.mp4", sound: { music: "media/lab/gen_music.mp3" } };

/** What the desk itself writes into an episode: takes that land, their first picks, and its movie. */
function land(folder: Folder, shotId: string, members: Partial<Shot>): void {
  const episode = requireProduction(folder, "prod_one");
  const filled = replaceShot(episode, shotId, (shot) => [{ ...shot, ...members }]);
  const updatedAt = "2026-04-01T00:00:00.000Z";
  folder.put(productionFile("prod_one"), { ...filled, ...landed, updatedAt });
}

const arrived: Partial<Shot> = {
  ...{ picture: "gen_picture", pictureOf: "v2:1", selectedTake: "gen_clip" },
  ...{ takes: ["gen_picture", "gen_clip"], status: "selected" },
};

const shotsOf = (folder: Folder) =>
  requireProduction(folder, "prod_one").sequences.flatMap(({ shots }) => shots);

test("an Undo keeps what landed meanwhile, and so does its Redo", () => {
  const folder = series();
  const reword = replaceShot(requireProduction(folder, "prod_one"), "shot_a", (shot) => [
    { ...shot, description: "Reworded" },
  ]);
  const done = folder.run(() => changed(folder, [putProduction(reword, context)]), anyIntent);
  land(folder, "shot_a", arrived);
  land(folder, "shot_b", { takes: ["gen_read"], status: "review" });
  const undone = folder.undo(done);
  expect(requireProduction(folder, "prod_one")).toMatchObject(landed);
  const others = [
    { takes: ["gen_read"], status: "review" },
    { takes: [], status: "planned" },
  ];
  expect(shotsOf(folder)).toMatchObject([
    { ...arrived, description: "What shot_a shows" },
    ...others,
  ]);
  folder.undo(undone);
  expect(shotsOf(folder)).toMatchObject([{ ...arrived, description: "Reworded" }, ...others]);
});

test("an Undo in a film holds also where that got another title since, which stays", () => {
  const folder = film();
  const written = requireProduction(folder, "prod_film");
  const shorter = replaceShot(written, "shot_a", () => []);
  const done = folder.run(() => changed(folder, [putProduction(shorter, context)]), anyIntent);
  folder.run(SHOW_EDITS.editShow, { type: "editShow", patch: { title: "La Dernière Fournée" } });
  folder.undo(done);
  expect(requireProduction(folder, "prod_film")).toEqual({
    ...written,
    title: "La Dernière Fournée",
  });
});

test("an Undo brings back a pick also where another take landed since", () => {
  const folder = series();
  land(folder, "shot_a", { picture: "gen_own", takes: ["gen_own", "gen_picture"] });
  const pick = replaceShot(requireProduction(folder, "prod_one"), "shot_a", (shot) => [
    { ...shot, picture: "gen_picture" },
  ]);
  const done = folder.run(() => changed(folder, [putProduction(pick, context)]), anyIntent);
  land(folder, "shot_a", { takes: ["gen_own", "gen_picture", "gen_late"] });
  folder.undo(done);
  expect(shotsOf(folder)[0]).toMatchObject({
    ...{ picture: "gen_own", takes: ["gen_own", "gen_picture", "gen_late"] },
  });
});

test("an Undo keeps the designs that were drawn meanwhile, and the verdict on them", () => {
  const folder = series();
  const edit = (file: string, members: object) =>
    rewrite(folder, file, (one) => ({ ...one, ...members }));
  const mara = characterFile("char_mara");
  const place = { id: "place_new", name: "The quay", look: "Wet stone" };
  const design = (members: Partial<Show>) =>
    edit(PROJECT_FILE, { show: { ...requireShow(folder), ...members } });
  edit(mara, { images: [] });
  design({ look: "", places: [place] });
  const renamed = folder.run(
    (state) =>
      changed(state, [
        putShow(state, { ...requireShow(state), title: "Renamed" }),
        putCharacter({ ...requireCharacter(state, "char_mara"), personality: "Loud" }),
      ]),
    anyIntent,
  );
  const drawn = {
    ...{ look: "media/look.png", places: [{ ...place, picture: "media/quay.png" }] },
    originality: { at: "", of: "these designs", findings: [] },
  };
  design(drawn);
  edit(mara, { images: ["", "media/body.png"], updatedAt: "2026-04-01T00:00:00.000Z" });
  folder.undo(renamed);
  expect(requireShow(folder)).toMatchObject({ title: "Harbour Lights", ...drawn });
  expect(requireCharacter(folder, "char_mara")).toMatchObject({
    ...{ personality: expect.not.stringMatching("Loud"), images: ["", "media/body.png"] },
  });

  const picked = folder.run(
    (state) => changed(state, [putShow(state, { ...requireShow(state), look: "media/other.png" })]),
    anyIntent,
  );
  design({ look: "media/mine.png" });
  expect(() => folder.undo(picked)).toThrow("moved_since");
});

test("an Undo never removes a shot that got a take since, nor overwrites a pick of the creator's", () => {
  const folder = series();
  const episode = requireProduction(folder, "prod_one");
  const added = replaceShot(episode, "shot_c", (last) => [last, { ...last, id: "shot_d" }]);
  const done = folder.run(() => changed(folder, [putProduction(added, context)]), anyIntent);
  land(folder, "shot_d", { takes: ["gen_late"] });
  expect(() => folder.undo(done)).toThrow("moved_since");

  land(folder, "shot_d", { takes: [] });
  land(folder, "shot_a", { picture: "gen_picture" });
  folder.undo(done);
  expect(shotsOf(folder).map(({ id }) => id)).toEqual(["shot_a", "shot_b", "shot_c"]);
  const undone = folder.run(change, anyIntent);
  land(folder, "shot_a", { picture: "gen_own" });
  expect(() => folder.undo(undone)).toThrow("moved_since");
});

test("an Undo leaves the rest of the project file as it is now", () => {
  const folder = series();
  const done = folder.run(change, anyIntent);
  rewrite(folder, PROJECT_FILE, (file) => ({ ...file, budgetUsd: 7 }));
  folder.undo(done);
  expect(folder.file()).toMatchObject({ budgetUsd: 7, show: { title: "Harbour Lights" } });
});

test.each([[null], [7], [[null]]])("an Undo holds where a show has %j for places", (places) => {
  const folder = series();
  const show = { ...requireShow(folder), places };
  rewrite(folder, PROJECT_FILE, (file) => ({ ...file, show }));
  const file = productionFile("prod_one");
  const before = folder.files.get(file);
  const renamed = { ...requireProduction(folder, "prod_one"), title: "Renamed" };
  folder.undo(folder.run(() => changed(folder, [{ file, next: renamed }]), anyIntent));
  expect(folder.files.get(file)).toBe(before);
});

test("an Undo never takes back that a character is a real person", () => {
  const folder = series();
  const file = characterFile("char_mara");
  const declared = { ...requireCharacter(folder, "char_mara"), realPerson: true };
  const done = folder.run(() => changed(folder, [{ file, next: declared }]), anyIntent);
  expect(() => folder.undo(done)).toThrow("moved_since");
});

test.each([
  ["gen_picture", "check_first"],
  ["gen_gone", "check_first"],
  ["gen_own", undefined],
])("while the show waits for its originality check, an Undo that draws %s: %s", (picture, code) => {
  const folder = series({ originality: { at: "", of: "earlier designs", findings: [] } });
  const withPicture = (production: Production) =>
    replaceShot(production, "shot_b", (shot) => [{ ...shot, picture }]);
  const file = productionFile("prod_one");
  folder.put(file, withPicture(requireProduction(folder, "prod_one")));
  const cleared = replaceShot(
    requireProduction(folder, "prod_one"),
    "shot_b",
    ({ picture: _, ...shot }) => [shot],
  );
  const done = folder.run(() => changed(folder, [{ file, next: cleared }]), anyIntent);
  if (code) expect(() => folder.undo(done)).toThrow(code);
  else folder.undo(done);
});

test("an Undo names only records of its own", () => {
  const mara = requireCharacter(series(), "char_mara");
  const records = { characters: [{ id: "char_tom", record: mara }] };
  expect(() =>
    restoreShowRecords(series(), { type: "restoreShowRecords", records, expect: records }, context),
  ).toThrow("unknown_record");
});
