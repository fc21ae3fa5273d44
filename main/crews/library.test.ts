import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { adjustmentOf } from "../../shared/crews/adjust.ts";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { releasedCatalog as catalog } from "../../shared/crews/crews.fixture.ts";
import { CREW_RELEASES } from "../../shared/crews/crews.ts";
import { withTestReleases } from "../../shared/crews/offers.ts";
import type { OwnCrewFile } from "../../shared/crews/ownFile.ts";
import { type CrewLibrary, createCrewLibrary, type Saved } from "./library.ts";

let profile: string;
let dir: string;
let minutes: number;
let library: CrewLibrary;

const ids = ["a", "b", "c", "d", "e"].map((letter) => letter.repeat(12));

beforeEach(() => {
  profile = mkdtempSync(join(tmpdir(), "mivo-crews-"));
  dir = join(profile, "crews");
  minutes = 10;
  const left = [...ids];
  library = createCrewLibrary({
    dir,
    now: () => `2026-01-01T00:${minutes++}:00.000Z`,
    random: () => left.shift() ?? "none left",
  });
});
afterEach(() => rmSync(profile, { recursive: true }));

const fileOf = (saved: Saved): OwnCrewFile => {
  if (!saved.ok) throw new Error(saved.refusal.code);
  return saved.file;
};

const create = (name = "Night shift"): OwnCrewFile =>
  fileOf(
    library.create({
      name,
      format: "series",
      from: newShowCrew("series"),
      starts: { targetSec: 240, style: "noir", resolution: "720p", styleNote: "dusty" },
    }),
  );

const refusal = (code: string) => ({ ok: false, refusal: { code } });
const pathOf = ({ crew }: OwnCrewFile): string => join(dir, `${crew.id}.json`);
const modeOf = (path: string): number => statSync(path).mode & 0o777;

test("a crew is kept in the creator's own profile until it is removed", () => {
  const file = create();
  expect(library.get(file.crew.id)).toEqual(file);
  expect(library.get(file.crew.id, "film")).toBeUndefined();
  expect([modeOf(dir), modeOf(pathOf(file))]).toEqual([0o700, 0o600]);

  const later = create("Day shift");
  const names = () => library.list().map((entry) => entry.readable && entry.file.crew.name);
  expect(names()).toEqual(["Day shift", "Night shift"]);

  const { id } = later.crew;
  expect(library.remove({ id })).toEqual(refusal("crew_moved"));
  expect(library.remove({ id, rev: 1 })).toEqual({ ok: true });
  expect(library.remove({ id, rev: 1 })).toEqual(refusal("own_crew_gone"));
  expect(names()).toEqual(["Night shift"]);
});

test("a change is made only on the crew that the creator's sheet had read", () => {
  const { crew } = create();
  const renamed = fileOf(library.rename({ id: crew.id, rev: 1, name: ` ${"é".repeat(100)}` }));
  expect(renamed).toMatchObject({ rev: 2, crew: { name: "é".repeat(80) } });
  expect(library.rename({ id: crew.id, rev: 1, name: "Late" })).toEqual(refusal("crew_moved"));
  expect(library.rename({ id: crew.id, rev: 2, name: " \n " })).toEqual(refusal("crew_moved"));
  expect(library.rename({ id: "crew_nosuchcrewid", rev: 1, name: "A" })).toEqual(
    refusal("own_crew_gone"),
  );
  expect(library.get(crew.id)).toEqual(renamed);
});

test("an adjusted crew is saved over the old one, or as a new one beside it", () => {
  const file = create();
  const adjustment = { ...adjustmentOf({ copy: file.crew, format: "series" }), sound: false };
  const request = { id: file.crew.id, rev: 1, adjustment, catalog };
  const beside = fileOf(library.edit({ ...request, asNew: { name: "Silent" } }));
  expect(beside).toMatchObject({ rev: 1, crew: { sound: false, starts: file.crew.starts } });
  expect(library.get(file.crew.id)).toEqual(file);

  expect(fileOf(library.edit(request))).toMatchObject({ rev: 2, crew: { sound: false } });
  const models = { ...adjustment.models, text: "openrouter:no/writer" };
  expect(library.edit({ ...request, rev: 2, adjustment: { ...adjustment, models } })).toEqual({
    ok: false,
    refusal: { code: "model_unfit", role: "text" },
  });
});

test("a newer release is laid on a crew or set aside, which is no save of the creator's", () => {
  const { crew, savedAt } = create();
  const releases = withTestReleases(CREW_RELEASES);
  const request = { id: crew.id, version: 2 };
  const declined = fileOf(library.decline({ ...request, rev: 1 }));
  expect(declined).toMatchObject({ savedAt, rev: 2, crew: { origin: { declined: 2 } } });
  const update = { ...request, rev: 2, take: [] };
  expect(library.update({ ...update, releases })).toEqual(refusal("no_update"));
  const newest = withTestReleases(releases);
  expect(fileOf(library.update({ ...update, version: 3, releases: newest }))).toMatchObject({
    savedAt,
    rev: 3,
    crew: { version: 3, name: "Night shift", starts: crew.starts },
  });
});

test("a file that does not read stays until the creator removes it", () => {
  const file = create();
  const damaged = `crew_${"b".repeat(12)}`;
  writeFileSync(join(dir, `${damaged}.json`), library.exported(file));
  writeFileSync(join(dir, "notes.json"), "{}");
  const [, entry] = library.list();
  expect(entry).toEqual({
    id: damaged,
    readable: false,
    fingerprint: expect.stringMatching(/^[0-9a-f]{32}$/),
  });
  expect(library.newId()).toBe(`crew_${"c".repeat(12)}`);
  expect(library.remove({ id: damaged, rev: 1 })).toEqual(refusal("crew_moved"));
  const fingerprint = entry && !entry.readable ? entry.fingerprint : "";
  expect(library.remove({ id: damaged, fingerprint })).toEqual({ ok: true });
  expect(library.list()).toHaveLength(1);
});

test("a crew that could not be saved, or would not read again, is not called saved", () => {
  const file = create();
  const before = readFileSync(pathOf(file), "utf8");
  const from = { ...newShowCrew("series"), averageShotSec: 100 };
  const crew = { name: "A", format: "series", from, starts: {} } as const;
  expect(library.create(crew)).toEqual(refusal("unwritable"));
  // A folder in the place of the file that is written beside the crew's.
  mkdirSync(`${pathOf(file)}.${process.pid}.tmp`);
  expect(library.rename({ id: file.crew.id, rev: 1, name: "B" })).toEqual(refusal("unwritable"));
  expect(readFileSync(pathOf(file), "utf8")).toBe(before);
});

test("an exported crew is imported once, and again when it would start shows otherwise", () => {
  const text = library.exported(create());
  const importText = (content: string) =>
    library.importFile({ bytes: Buffer.from(content), catalog, fallbackName: "Imported crew" });
  expect(importText(text)).toMatchObject({ ok: true, already: true });

  const other = importText(text.replace("dusty", "wet"));
  expect(other).toMatchObject({ already: false, file: { crew: { name: "Night shift" } } });
  expect(importText(text.replace("dusty", "wet"))).toEqual({ ...other, already: true });
  const { kind, format, crew } = JSON.parse(text);
  const { name: _, ...nameless } = crew;
  expect(importText(JSON.stringify({ kind, format, crew: nameless, mood: "calm" }))).toMatchObject({
    already: false,
    file: { rev: 1, crew: { name: "Imported crew" } },
  });
  expect(readdirSync(dir)).toHaveLength(3);
});

test("an imported crew has no half characters, which the window would not have either", () => {
  const text = library.exported(create()).replace("dusty", "dusty \\ud83d");
  const rules = text.replace(/"rules": \[/, '"rules": ["Nobody lies\\ude00.",');
  const bytes = Buffer.from(rules);
  const { crew } = fileOf(library.importFile({ bytes, catalog, fallbackName: "" }));
  expect(crew.rules[0]).toBe("Nobody lies.");
  expect(crew.starts?.styleNote).toBe("dusty");
});

test.each([
  ["no text", Buffer.from([0xff, 0x7b])],
  ["no crew", Buffer.from("[]")],
  ["too large", Buffer.alloc(1024 * 1024 + 1, " ")],
])("a file that is %s is not imported", (_, bytes) => {
  expect(library.importFile({ bytes, catalog, fallbackName: "A" })).toEqual(refusal("not_a_crew"));
  expect(existsSync(dir)).toBe(false);
});

test("an import names the role whose model is not here", () => {
  const bytes = Buffer.from(library.exported(create()));
  expect(library.importFile({ bytes, catalog: undefined, fallbackName: "A" })).toEqual({
    ok: false,
    refusal: { code: "import_model_unfit", role: "text" },
  });
});

test("no crew is made under a taken id", () => {
  const taken = createCrewLibrary({ dir, now: () => "", random: () => "a".repeat(12) });
  create();
  expect(() => taken.newId()).toThrow("No free crew id");
  expect(createCrewLibrary({ dir, now: () => "" }).newId()).toMatch(/^crew_[a-z0-9]{12}$/);
});
