// The crew of a show, changed on its page by main's own rules.
import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { changed } from "../renderer/show/crewed.fixture.ts";
import { openGallery } from "../scripts/gallery.mjs";
import { changeForReal } from "./changes.ts";

/**
 * Presses through the crew part of a show's page as the gallery draws it, and reads the outcome
 * from the "Painted" line. One gallery serves all tests, while "offered" is drawn anew before each
 * of them and only then tied to `changeForReal`, so a test has to press its own way to the state
 * it needs.
 */
let gallery: Awaited<ReturnType<typeof openGallery>>;
let page: Page;

beforeAll(async () => {
  gallery = await openGallery("renderer/show/ShowCrew.gallery.tsx");
});
beforeEach(async () => {
  page = await gallery.draw("offered");
  await changeForReal(page, changed);
});
afterAll(() => gallery.close());

/**
 * Without `exact`, "Undo" would also match "Undo the update", since Playwright takes a name as a
 * part of the whole.
 */
const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
const choose = (name: string) => page.getByRole("radio", { name }).click();
/**
 * The `$` tells "Studio" from "Studio, adjusted". Waiting is the check here: it throws if the line
 * never appears.
 */
const crewIs = (name: string) => page.getByText(new RegExp(`Painted.·.${name}$`)).waitFor();

test("an update is taken with the creator's own value given up, and undone", async () => {
  await press("Review the update");
  await choose("Use Studio’s: Alibaba · Wan 3.0");
  // A title that was typed just before is saved first, and is no change of the crew.
  await page.getByRole("textbox", { name: "Title of the show" }).fill("Last Boat");
  await press("Update from the next episode");
  await page.getByText("Now made with Studio 2.").waitFor();
  await crewIs("Studio");
  await press("Undo the update");
  await crewIs("Studio, adjusted");
  // Undoing gives back the crew but must leave the title that was saved before the update.
  expect(await page.getByLabel("Title of the show").inputValue()).toBe("Last Boat");
});

test("an update is set aside, and offered again", async () => {
  await press("Review the update");
  await press("Not now");
  await page.getByText("Studio has an update").waitFor({ state: "detached" });
  await press("Undo “Not now”");
  await page.getByText("Studio has an update").waitFor();
});

test("a crew goes back to how Mivo made it, gives way to another, and each is undone", async () => {
  await press("Back to Mivo’s Studio");
  await crewIs("Studio");
  await press("Undo");
  await crewIs("Studio, adjusted");

  await press("Crew");
  await page.getByRole("menuitem", { name: "Change crew…" }).click();
  // The keyboard is where the choice is.
  await page.keyboard.press("ArrowRight");
  await press("Use Express");
  await crewIs("Express");
  await press("Undo");
  await crewIs("Studio, adjusted");
});
