import { readlinkSync, symlinkSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { expect, test } from "vitest";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { crewHash } from "../../shared/crews/hashes.ts";
import type { CreateShowInput } from "../../shared/show/startShow.ts";
import type { WriteAsk } from "../../shared/writer/asks.ts";
import { createCrewLibrary } from "../crews/library.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { productionFile } from "../store/paths.ts";
import { now } from "../store/recordFiles.ts";
import { openShow, type ShowDesk } from "./show.fixture.ts";

const FORM: CreateShowInput = {
  format: "series",
  idea: "A bell rings, and nobody is there",
  style: "noir",
  language: "fr",
  targetSec: 60,
};

test("a new show opens in a folder that its idea names", async () => {
  const { call } = await openShow();
  const names: string[] = [];
  for (const idea of [FORM.idea, FORM.idea, "--- a bell"]) {
    const { root, file, folder } = await call("createShow", { ...FORM, idea });
    names.push(basename(root));
    expect(file.channel.name).toBe(basename(root));
    expect(file.show).toMatchObject({ title: "Untitled", idea, style: "noir", plan: [] });
    expect(folder).toEqual({ writer: true });
  }
  expect(names).toEqual(["A bell rings", "A bell rings 2", "Untitled show"]);
});

test("a show that was moved to a disk which is not there now keeps its name", async () => {
  const { call } = await openShow();
  const home = dirname((await call("createShow", FORM)).root);
  const moved = join(home, "A bell rings 2");
  symlinkSync("/Volumes/Shows/A bell rings", moved);
  expect((await call("createShow", FORM)).root).toBe(join(home, "A bell rings 3"));
  expect(readlinkSync(moved)).toBe("/Volumes/Shows/A bell rings");
});

/** A crew of the creator's own for series, with this writer. */
function ownCrew({ shell }: ShowDesk, text: string) {
  const library = createCrewLibrary({ dir: join(shell.paths.userData, "crews"), now });
  const from = newShowCrew("series");
  const models = { ...from.models, text };
  const starts = { targetSec: 60, style: "noir", resolution: "720p" } as const;
  const own = library.create({ name: "Mine", format: "series", from: { ...from, models }, starts });
  if (!own.ok) throw new Error(own.refusal.code);
  return { own, models };
}

test("a writer that is not offered is named in place of its price, with the way to another one", async () => {
  const gone = "openrouter:anthropic/claude-gone";
  const folder = series({ models: { text: gone } });
  const [episode] = folder.productions();
  folder.put(productionFile("prod_one"), { ...episode, crew: newShowCrew("series") });
  const desk = await openShow(folder);
  const whyOf = async (ask: WriteAsk, form?: CreateShowInput) => {
    const { usd, why } = await desk.call("quoteWrite", ask, form);
    return { usd, why };
  };
  const told = (way: string) => ({
    usd: null,
    why: expect.stringMatching(new RegExp(`^anthropic/claude-gone isn’t offered.*${way}`)),
  });
  const rewrite = { what: "rewrite", productionId: "prod_one", note: "Rain." } as const;
  expect(await whyOf({ what: "episode", n: 2 })).toEqual(told("Adjust this crew\\.$"));
  expect(await whyOf(rewrite)).toEqual(told("the show’s crew for this episode"));
  const { crew } = ownCrew(desk, gone).own.file;
  const form = { ...FORM, crew: crew.id, ownHash: crewHash(crew, "series") };
  expect(await whyOf({ what: "show" }, form)).toEqual(told("adjust the crew above"));
  const beforeCrews = { ...newShowCrew("series"), schema: 1 };
  const early = await openShow(series({ models: { text: gone }, crew: beforeCrews }));
  expect(await early.call("quoteWrite", rewrite)).toMatchObject(told("try again later"));
});

test("a crew of the creator's own is taken as they saw it, or not at all", async () => {
  const desk = await openShow();
  const { call } = desk;
  const { own, models } = ownCrew(desk, "openrouter:google/gemini-4-argon");
  const { crew } = own.file;
  const form = { ...FORM, crew: crew.id, ownHash: crewHash(crew, "series") };

  const quote = await call("quoteWrite", { what: "show" }, form);
  expect(quote.model).toBe(models.text);
  await expect(call("createShow", { ...form, ownHash: "0".repeat(16) })).rejects.toThrow(
    "This crew changed since you opened it",
  );
  expect((await call("createShow", form)).file.show?.crew).toEqual(crew);
  expect(await call("quoteWrite", { what: "show" })).toEqual(quote);

  const lost = { ...FORM, crew: "crew_abcdefghij01", ownHash: "0123456789abcdef" };
  await expect(call("createShow", lost)).rejects.toThrow("This crew is no longer in your crews");
  expect(await call("quoteWrite", { what: "show" }, lost)).toMatchObject({ usd: null });
});

test("the price of a new show is that of its folder, and whatever form comes has an answer", async () => {
  const { call } = await openShow();
  const quote = await call("quoteWrite", { what: "show" }, FORM);
  expect(quote.usd).toBeGreaterThan(0);
  await call("createShow", FORM);
  expect(await call("quoteWrite", { what: "show" })).toEqual(quote);

  for (const form of [{}, "A bell", { ...FORM, format: "constructor" }, { ...FORM, crew: 4 }]) {
    const answer = await call("quoteWrite", { what: "show" }, form as CreateShowInput);
    expect(answer, JSON.stringify(form)).toHaveProperty("usd");
  }
});
