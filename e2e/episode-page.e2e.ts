// An episode's page, in a desk on stand-in services, while its pictures land.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { lastBoatHome } from "../renderer/takes/lastBoatHome/show.fixture.ts";
import { filesOf } from "./changes.ts";
import { type Desk, openDesk } from "./desk.ts";
import { priceOf, wanted } from "./takeRequest.ts";

const folder = mkdtempSync(join(tmpdir(), "mivo-episode-page-"));
const root = join(folder, "Last Boat Home");
let desk: Desk;

beforeAll(async () => {
  // Nobody is asked at the end about takes that are still on their way.
  const generations = lastBoatHome.generations.filter(({ output }) => output);
  writeFolder(root, { files: filesOf({ ...lastBoatHome, generations }) });
  desk = await openDesk(join(folder, "profile"));
  await desk.call("openProject", root);
});
afterAll(async () => {
  await desk?.quit();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

const episode = () => new ProjectStore(root).production("prod_3");
const pictureOf = (shotId: string) =>
  episode()
    ?.sequences.flatMap(({ shots }) => shots)
    .find(({ id }) => id === shotId)?.picture;

test("a picture that lands is chosen, and a change from before it can still be undone", async () => {
  const { page } = desk;
  await page.getByRole("button", { name: /^Open Episode 3/ }).click();
  await page.getByRole("button", { name: /^Change this episode’s ceiling/ }).click();
  await page.keyboard.type("12");
  await page.keyboard.press("Enter");
  await page.getByText("ceiling $12").waitFor();

  const { image } = await desk.call("catalog");
  const model = image.find(({ provider }) => provider === "openrouter");
  if (!model) throw new Error("nobody draws");
  const links = { productionId: "prod_3", shotId: "shot_3x8", role: "picture" } as const;
  const request = { ...wanted(model, "The old ticket on black water", ""), links };
  const { slots } = await desk.call("generateMany", [request], [priceOf(model, request)]);
  expect(slots).toMatchObject([{ take: {} }]);
  await expect.poll(() => pictureOf("shot_3x8"), { timeout: 30_000 }).toBeTruthy();

  await page.keyboard.press("Control+z");
  await page.getByText("Undone.").waitFor();
  await page.getByText("ceiling $9").waitFor();
  expect(episode()?.brief.budgetUsd).toBe(9);
  expect(pictureOf("shot_3x8")).toBeTruthy();
});
