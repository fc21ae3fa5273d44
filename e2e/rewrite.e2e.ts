// An episode and one of its shots are rewritten by the stand-in writer, and taken back.
import { beforeAll, expect, test } from "vitest";
import { ProjectStore } from "../main/store/store.ts";
import type { Mock } from "../mock/server.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { writeLastBoatHome } from "./shows.ts";

const home = makeHome();
const root = writeLastBoatHome(home.folder);
let desk: Desk;
let services: Mock;

beforeAll(async () => {
  services = await home.startServices();
  desk = await home.openDesk();
  await desk.call("openProject", root);
  await desk.page.getByRole("button", { name: /^Open Episode 3/ }).click();
  await desk.page.getByRole("tab", { name: "Script" }).click();
  await desk.page.getByRole("button", { name: "Shot 4", exact: true }).click();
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

test("a key that is held down pays for one rewrite, also when that is lost at once", async () => {
  const { page } = desk;
  const sent = () => services.requests.filter(({ operation }) => operation === "text").length;
  const before = sent();
  services.script("openrouter", "text", { ends: "reset-after" }, 9);
  await page.getByRole("button", { name: "Rewrite this shot with a note…" }).click();
  await page.keyboard.type("Louder.");
  const field = page.getByRole("textbox", { name: /What should change/ });
  await page.getByRole("button", { name: /^Rewrite shot 4.*up to/ }).waitFor();
  await page.keyboard.down("Control");
  await page.keyboard.down("Enter");
  await expect.poll(sent).toBe(before + 1);
  await field.and(page.locator(":focus")).waitFor();
  for (let held = 0; held < 5; held++) await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  await page.keyboard.up("Control");
  // Another press is answered after all that the key has sent.
  await page.keyboard.press("Control+Enter");
  await expect.poll(sent).toBe(before + 2);
});
