// What a creator takes along: a crew of their own to another Mac, and the takes that they kept in an earlier Mivo.
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { earlierFolder } from "../main/exports/kept.fixture.ts";
import { series } from "../main/store/commands/fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { adjustmentOf } from "../shared/crews/adjust.ts";
import { crewHash, crewStamp } from "../shared/crews/hashes.ts";
import type { WindowIntent } from "../shared/intents.ts";
import { type Desk, openDesk } from "./desk.ts";

const home = mkdtempSync(join(tmpdir(), "mivo-crews-"));
const documents = join(home, "Documents");
const mivo = (profile: string) => join(home, profile, "Mivo");
let one: Desk;
let two: Desk;

beforeAll(async () => {
  vi.stubEnv("HOME", home);
  mkdirSync(documents);
  writeFolder(join(mivo("one"), "Harbour"), series());
  writeFolder(join(mivo("two"), "Earlier"), earlierFolder({ prompt: "A bell." }));
  [one, two] = (await Promise.all(["one", "two"].map((name) => openDesk(join(home, name))))) as [
    Desk,
    Desk,
  ];
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await Promise.all([one?.quit(), two?.quit()]);
  rmSync(home, { recursive: true, force: true, maxRetries: 5 });
});

/** Answers the dialog that a call opens, by keyboard. */
async function answer(desk: Desk, words: string, ...keys: string[]): Promise<void> {
  await expect.poll(desk.question).toContain(words);
  for (const key of keys) await desk.page.keyboard.press(key);
}

test("an adjusted crew is exported, and starts a show on another Mac", async () => {
  const view = await one.call("openProject", join(mivo("one"), "Harbour"));
  if (!view || !("productions" in view)) throw new Error("The show did not open.");
  const { file, rev, productions } = view;
  const { show } = file;
  if (!show?.crew) throw new Error("The show has no crew.");
  const read = { expect: crewStamp(show), from: productions.length + 1 };
  const adjustment = adjustmentOf({ copy: show.crew, format: "series" });
  const intent: WindowIntent = {
    type: "adjustShowCrew",
    ...read,
    clear: [],
    ...adjustment,
    sound: false,
  };
  const adjusted = await one.call(
    "adjustCrew",
    { intent, rev, folder: file.id },
    { name: "Silent" },
  );
  if (!adjusted.ok) throw new Error(adjusted.message);
  const exported = one.call("exportOwnCrew", adjusted.saved);
  await answer(one, "Export the crew", "Enter");
  expect(await exported).toEqual({ ok: true, saved: true });
  expect(existsSync(join(documents, "Silent.mivocrew"))).toBe(true);

  const imported = two.call("importOwnCrews");
  await answer(two, "Documents", "d", "Enter");
  await answer(two, "Silent.mivocrew", "End", "Enter");
  expect(await imported).toMatchObject({ files: [{ outcome: "added", name: "Silent" }] });
  const [own] = await two.call("ownCrews");
  if (!own?.readable) throw new Error("The crew doesn't read.");
  const { crew } = own.file;
  const started = await two.call("createShow", {
    format: "series",
    idea: "A bell",
    style: "noir",
    language: "en",
    targetSec: 60,
    crew: crew.id,
    ownHash: crewHash(crew, "series"),
  });
  expect(started.file.show?.crew).toEqual(crew);
  expect(crew).toMatchObject({ name: "Silent", sound: false });
});

test("a folder of an earlier Mivo gives its kept takes", async () => {
  await two.call("openProject", join(mivo("two"), "Earlier"));
  await two.page.getByText("Export its kept takes").click();
  await answer(two, "There is no folder in here.", "Enter");
  const name = "Harbour — kept takes";
  await two.page.getByText(name).waitFor();
  expect(readdirSync(join(documents, name))).toEqual(["summary.md", "takes"]);
  expect(readFileSync(join(documents, name, "summary.md"), "utf8")).toContain("Prompt: A bell.");
});
