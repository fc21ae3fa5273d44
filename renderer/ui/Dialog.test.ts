/*
 * Drives the drawn `offer` in a browser page with keys and the mouse, and checks where the focus
 * is and how many dialogs are open after each step. Every test begins with the dialog already
 * open, its opening button having had the focus before. Where the focus may move a moment later,
 * the tests poll for it instead of reading it once.
 */
import { beforeEach, expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import dialogs from "./Dialog.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

let page: Page;
beforeEach(async () => {
  page = await draw(dialogs, "offer");
  await press("What is new");
});

/**
 * The name matches in part, so "Update from" finds "Update from the next episode".
 */
const press = (name: string) => page.getByRole("button", { name }).click();
const keys = async (...names: string[]) => {
  for (const name of names) await page.keyboard.press(name);
};
const focused = () => page.evaluate(() => document.activeElement?.textContent);
/**
 * Hidden ones count too, since a dialog under another is inert and would otherwise be missed.
 */
const open = () => page.getByRole("dialog", { includeHidden: true }).count();

test("Escape closes the top dialog alone, and the focus goes back step by step", async () => {
  await press("Update from");
  expect([await focused(), await open()]).toEqual(["Yes", 2]);
  const reachable = page
    .locator("button")
    .evaluateAll((all) => all.filter((one) => !one.closest("[inert]")).length);
  // Only "Yes" is left: the page and the lower dialog are both inert.
  expect(await reachable).toBe(1);

  await keys("Escape");
  expect([await focused(), await open()]).toEqual(["Update from the next episode", 1]);
  await keys("Escape");
  expect([await focused(), await open()]).toEqual(["What is new", 0]);
  // Tab goes on from the button that has the focus again, not from the top of the page.
  await keys("Tab");
  await expect.poll(focused).toBe("Write episode 3");
});

test("a menu in a dialog has the keys first", async () => {
  await press("From…");
  await expect.poll(focused).toBe("Episode 4");
  // The arrow goes from the checked "Episode 4" to "Season 2"; the letter then looks for a name
  // with "e" and comes round to "Episode 3".
  await keys("ArrowDown", "e");
  await expect.poll(focused).toBe("Episode 3");
  for (const way of ["Escape", "Tab"]) {
    await keys(way);
    await expect.poll(focused).toBe("From…");
    expect([await page.getByRole("menu").count(), await open()]).toEqual([0, 1]);
    // Opens the menu again from the button, for the next way of closing it.
    await keys("Enter");
  }
});

test("Tab goes round in a dialog", async () => {
  // The focus starts on "Close", the first button, so a step back comes round to the last. Two
  // steps on pass "Close" and reach "Never".
  await keys("Shift+Tab");
  await expect.poll(focused).toBe("Update from the next episode");
  await keys("Tab", "Tab");
  await expect.poll(focused).toBe("Never");
});

test("the focus has a place to go when the press that opened a dialog is gone", async () => {
  await press("Never");
  await expect.poll(focused).toBe("Last Boat Home");
});

test("a press in a dialog is none on the page, and one beside it cancels", async () => {
  // Read beforehand because the press that opened the dialog may have counted already.
  const presses = await page.locator("output").textContent();
  await page.getByRole("heading", { name: "Studio" }).click();
  expect(await open()).toBe(1);
  await page.mouse.click(20, 20);
  expect(await open()).toBe(0);
  await expect.poll(() => page.locator("output").textContent()).toBe(presses);
});

test("a double press opens a dialog and leaves it open", async () => {
  await keys("Escape");
  // The second press comes when the dialog already lies over the button, and must not be taken for
  // one beside it.
  await page.getByRole("button", { name: "What is new" }).dblclick();
  expect(await open()).toBe(1);
});
