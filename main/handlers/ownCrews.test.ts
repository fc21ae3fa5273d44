import { mkdirSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { adjustmentOf } from "../../shared/crews/adjust.ts";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { crewStamp } from "../../shared/crews/hashes.ts";
import type { CrewAdjustment, IntentEnvelope } from "../../shared/intents.ts";
import type { Crew, FormatId } from "../../shared/records.ts";
import { besideOf } from "../store/recordFiles.ts";
import { openShow, type ShowDesk } from "./show.fixture.ts";

const silent = (copy: Crew, format: FormatId): CrewAdjustment => ({
  ...adjustmentOf({ copy, format }),
  sound: false,
});

/** The show's crew without sound, as the creator's sheet would send it now. */
function silenced({ store, view }: Pick<ShowDesk, "store" | "view">) {
  const { file, productions } = store.state();
  const { show } = file;
  if (!show?.crew) throw new Error("The show has no crew.");
  const read = { expect: crewStamp(show), from: productions.length + 1 };
  const adjustment = silent(show.crew, show.format);
  const envelope: IntentEnvelope = {
    intent: { type: "adjustShowCrew", ...read, clear: [], ...adjustment },
    rev: view.rev,
    folder: file.id,
  };
  return { read, adjustment, envelope };
}

test("an adjusted crew is the show's and the creator's own in one step, and is taken back whole", async () => {
  const desk = await openShow();
  const before = desk.store.file().show;
  const answer = await desk.call("adjustCrew", silenced(desk).envelope, { name: "  No \n sound " });
  if (!answer.ok) throw new Error(answer.message);
  const { saved, inverse, rev } = answer;

  const [own] = await desk.call("ownCrews");
  if (!own?.readable) throw new Error("The crew doesn't read.");
  expect(own).toMatchObject({ id: saved.id, file: { rev: saved.rev, format: "series" } });
  expect(own.file.crew).toMatchObject({ name: "No sound", sound: false });
  expect(own.file.crew.starts).toEqual({ targetSec: 60, style: "painted", resolution: "720p" });
  expect(desk.store.file().show?.crew).toEqual(own.file.crew);

  if (!inverse) throw new Error("No Undo.");
  await desk.call("apply", { intent: inverse, rev, folder: desk.view.file.id });
  expect(await desk.call("removeOwnCrew", saved)).toEqual({ ok: true });
  expect(desk.store.file().show).toEqual(before);
});

test("a crew whose show did not change is not kept either", async () => {
  const desk = await openShow();
  const { envelope } = silenced(desk);
  const name = "Mine";
  const refused: [IntentEnvelope, name: string, code: string][] = [
    [envelope, " \n ", "crew_moved"],
    [{ ...envelope, folder: "prj_other" }, name, "wrong_folder"],
    [{ ...envelope, intent: { ...envelope.intent, from: 7 } as never }, name, "stale"],
  ];
  for (const [sent, as, code] of refused) {
    const answer = await desk.call("adjustCrew", sent, { name: as });
    expect(answer, code).toMatchObject({
      ok: false,
      refusal: { code },
      message: expect.stringMatching(/\.$/),
    });
  }

  // The project file can't be written.
  mkdirSync(besideOf(desk.store.p("mivo.json")));
  await expect(desk.call("adjustCrew", envelope, { name })).rejects.toThrow("EISDIR");
  expect(readdirSync(join(desk.shell.paths.userData, "crews"))).toEqual([]);
  expect(desk.store.file().show?.crew?.sound).toBe(true);
});

test("the show's crew is kept as one's own while the show goes on with its own", async () => {
  const desk = await openShow();
  const { read, adjustment } = silenced(desk);
  const ask = { ...read, adjustment, name: "Mine" };
  const models = { ...adjustment.models, image: "openrouter:no/model" };
  const rules = ["x".repeat(2000), "y".repeat(2000), "z"];
  const refused: [Partial<typeof ask>, code: string, words: string][] = [
    [{ expect: "another" }, "crew_moved", "This crew changed"],
    [{ from: 1 }, "crew_moved", "This crew changed"],
    [{ name: " " }, "crew_moved", "This crew changed"],
    [{ adjustment: { ...adjustment, models } }, "model_unfit", "“Draws the shots”"],
    [{ adjustment: { ...adjustment, rules } }, "rules_too_long", "past their limit"],
  ];
  for (const [change, code, words] of refused) {
    const answer = await desk.call("saveCrew", { ...ask, ...change });
    expect(answer).toEqual({ ok: false, code, message: expect.stringContaining(words) });
  }
  const before = desk.store.file();
  expect(await desk.call("saveCrew", ask)).toMatchObject({
    ok: true,
    file: { rev: 1, crew: { name: "Mine", sound: false, starts: { style: "painted" } } },
  });
  expect(desk.store.file()).toEqual(before);
});

test("a released crew becomes one's own before any show has it", async () => {
  const { call } = await openShow();
  const base = newShowCrew("series");
  const ask = {
    format: "series",
    base: base.id,
    adjustment: silent(base, "series"),
    name: "Mine",
    starts: { targetSec: 30, style: "noir", styleNote: " dusty " },
  } as const;
  const made = await call("createOwnCrew", ask);
  if (!made.ok) throw new Error(made.message);
  expect(made.file.crew.starts).toEqual({
    targetSec: 60,
    style: "noir",
    resolution: "1080p",
    styleNote: "dusty",
  });

  const { id } = made.file.crew;
  const renamed = await call("renameOwnCrew", { id, rev: 1, name: "Ours" });
  expect(renamed).toMatchObject({ ok: true, file: { rev: 2, crew: { name: "Ours" } } });
  const edit = { id, rev: 1, adjustment: ask.adjustment };
  expect(await call("editOwnCrew", edit)).toMatchObject({ ok: false, code: "crew_moved" });
  expect(await call("updateOwnCrew", { id, rev: 2, version: 9, take: [] })).toEqual({
    ok: false,
    code: "no_update",
    message: "This update is no longer the one offered: look at it again.",
  });
});
