// An episode and one of its shots are rewritten by the stand-in writer, and taken back.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { lastBoatHome } from "../renderer/takes/lastBoatHome/show.fixture.ts";
import { filesOf } from "./changes.ts";
import { type Desk, openDesk } from "./desk.ts";

const folder = mkdtempSync(join(tmpdir(), "mivo-rewrite-"));
const root = join(folder, "Last Boat Home");
let desk: Desk;

beforeAll(async () => {
  // Nobody is asked at the end about takes that are still on their way.
  const generations = lastBoatHome.generations.filter(({ output }) => output);
  writeFolder(root, { files: filesOf({ ...lastBoatHome, generations }) });
  desk = await openDesk(join(folder, "profile"));
  await desk.call("openProject", root);
  await desk.page.getByRole("button", { name: /^Open Episode 3/ }).click();
  await desk.page.getByRole("tab", { name: "Script" }).click();
  await desk.page.getByRole("button", { name: "Shot 4", exact: true }).click();
});
afterAll(async () => {
  await desk?.quit();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

const sequences = () => new ProjectStore(root).production("prod_3")?.sequences;

test.each([
  [
    "the episode",
    "Rewrite with a note…",
    /^Rewrite the episode.*up to/,
    "The episode is rewritten.",
  ],
  ["a shot", "Rewrite this shot with a note…", /^Rewrite shot 4.*up to/, "Shot 4 is rewritten."],
])("%s is rewritten with a note, and taken back", async (_, open, rewrite, told) => {
  const { page } = desk;
  const written = sequences();
  await page.getByRole("button", { name: open }).click();
  await page.keyboard.type("She should not say it aloud.");
  await page.getByRole("button", { name: rewrite }).click();
  await page.getByText(told).waitFor();
  expect(sequences()).not.toEqual(written);

  await page.getByRole("button", { name: "Undo" }).click();
  await expect.poll(sequences).toEqual(written);
});
