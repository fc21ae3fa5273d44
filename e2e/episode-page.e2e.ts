// An episode's page, in a desk on stand-in services, while its pictures land.
import { beforeAll, expect, test } from "vitest";
import { ProjectStore } from "../main/store/store.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { writeLastBoatHome } from "./shows.ts";
import { priceOf, wanted } from "./takeRequest.ts";

const home = makeHome();
const root = writeLastBoatHome(home.folder);
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
  await desk.call("openProject", root);
});

/**
 * Read from disk at each call, so the expectations see what the desk has saved and not just what
 * its page shows.
 */
const episode = () => new ProjectStore(root).production("prod_3");
const pictureOf = (shotId: string) =>
  episode()
    ?.sequences.flatMap(({ shots }) => shots)
    .find(({ id }) => id === shotId)?.picture;

test("a picture that lands is chosen, and a change from before it can still be undone", async () => {
  const { page } = desk;
  await page.getByRole("button", { name: /^Open Episode 3/ }).click();
  // This change comes before the picture on purpose. The ceiling goes from $9 to $12, and it is
  // the step that Undo has to find later.
  await page.getByRole("button", { name: /^Change this episode’s ceiling/ }).click();
  await page.keyboard.type("12");
  await page.keyboard.press("Enter");
  await page.getByText("ceiling $12").waitFor();

  const { image } = await desk.call("catalog");
  const model = image.find(({ provider }) => provider === "openrouter");
  if (!model) throw new Error("nobody draws");
  // The links name the shot that the picture is for, so that it can be chosen there when it lands.
  const links = { productionId: "prod_3", shotId: "shot_3x8", role: "picture" } as const;
  const request = { ...wanted(model, "The old ticket on black water", ""), links };
  const { slots } = await desk.call("generateMany", [request], [priceOf(model, request)]);
  expect(slots).toMatchObject([{ take: {} }]);
  // The choice is polled for on disk before Undo is pressed, so that the picture is certain to be
  // the later of the two changes.
  await expect.poll(() => pictureOf("shot_3x8")).toBeTruthy();

  // Though the picture landed last, Undo must take back the creator's own change: the ceiling
  // returns to $9 and the picture stays chosen.
  await page.keyboard.press("Control+z");
  await page.getByText("Undone.").waitFor();
  await page.getByText("ceiling $9").waitFor();
  expect(episode()?.brief.budgetUsd).toBe(9);
  expect(pictureOf("shot_3x8")).toBeTruthy();
});
