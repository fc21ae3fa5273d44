// Undo by its key and by the menu: of the episode's changes, and of the text that is being written.
import { beforeAll, expect, test } from "vitest";
import { ProjectStore } from "../main/store/store.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";
import { choose } from "./menu.ts";
import { writeLastBoatHome } from "./shows.ts";

/**
 * Changes a shot's description in an open episode and takes it back, once by the menu and once by
 * the key. Both runs share one desk and one show, so the second begins with what the first left,
 * and each writes its own two changes first.
 */
const home = makeHome();
const root = writeLastBoatHome(home.folder);
let desk: Desk;

beforeAll(async () => {
  desk = await home.openDesk();
  await desk.call("openProject", root);
  await desk.page.getByRole("button", { name: /^Open Episode 3/ }).click();
  await desk.page.getByRole("tab", { name: "Script" }).click();
});

const ways = {
  "the menu": () => choose(desk.page, "Edit", "Undo"),
  "its key": () => desk.page.keyboard.press("ControlOrMeta+Z"),
};

test.each(Object.entries(ways))(
  "%s undoes one change at a time, and in a text what was written there",
  async (_, undo) => {
    const { page } = desk;
    const field = page.getByRole("textbox", { name: "What we see in shot 4" });
    // Counts shots across all sequences, so index 3 is "Shot 4" of the page, read afresh from the
    // folder.
    const saved = () =>
      new ProjectStore(root).production("prod_3")?.sequences.flatMap(({ shots }) => shots)[3]
        ?.description;
    await page.getByRole("button", { name: "Shot 4", exact: true }).click();
    for (const words of ["Fog.", "Rain."]) {
      await field.fill(words);
      await field.press("Tab");
      // Waiting for each text on the disk keeps the two as separate changes, one undo apart.
      await expect.poll(saved).toBe(words);
    }
    // The focus leaves the text field, so that undo reaches the episode's changes.
    await page.getByRole("tab", { name: "Script" }).focus();
    await undo();
    await expect.poll(saved).toBe("Fog.");
    // The window hears of it a moment after the disk.
    await expect.poll(() => field.inputValue()).toBe("Fog.");

    // Now the focus is in the field: "Fog. Rain." is still being written, and undo takes back only
    // the typed " Rain."
    await field.focus();
    await page.keyboard.press("End");
    await page.keyboard.type(" Rain.");
    await undo();
    await expect.poll(() => field.inputValue()).toBe("Fog.");
  },
);
