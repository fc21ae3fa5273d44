/*
 * Tests keys, focus, layout and names of the pieces in a real browser. Each test has `draw` put
 * one scene of the gallery on a page, then acts on it and reads the page back. What React changes
 * after a key press is polled for, since it need not be there at once. After each test, hooks in
 * `draw.ts` also fail it if the page complained or a control has no name, so a short test checks
 * more than it says.
 */
import { expect, test } from "vitest";
import { draw } from "../../gallery/draw.ts";
import pieces from "./pieces.gallery.tsx";

// Escape has two steps here, so that one press too many does not cost the creator a note: the
// first only takes the focus out of the field, the second closes the dialog.
test("Escape leaves a note that has words, and then closes the sheet", async () => {
  const page = await draw(pieces, "sheet");
  const box = page.getByRole("textbox");
  await box.fill("One moon");
  await page.keyboard.press("Escape");
  // The words are read before the focus, and the dialog has to be there still for the field to be
  // found at all.
  await expect.poll(() => box.inputValue()).toBe("One moon");
  expect(await box.evaluate((field) => field === document.activeElement)).toBe(false);
  await page.keyboard.press("Escape");
  await expect.poll(() => page.getByRole("dialog").count()).toBe(0);
});

// Follows a note from an empty field, where the press is off, through sending by keys to the
// running take. The field may be emptied only once it has been sent.
test("a note stays until its take is on its way", async () => {
  const page = await draw(pieces, "sheet");
  const press = page.getByRole("button", { name: /Redraw this shot/ });
  expect(await press.isDisabled()).toBe(true);
  await page.getByRole("textbox").fill("One moon");
  await page.keyboard.press("Control+Enter");
  // The global that the gallery's `onSend` sets. If nothing was sent there is no such name in the
  // page, and the evaluation itself throws.
  expect(await page.evaluate("sent")).toBe("One moon");
  await expect.poll(() => page.getByRole("textbox").inputValue()).toBe("");
  // `count` does not wait, so this relies on the poll above having seen the field emptied. The
  // locator searches again by name, and a press that no longer reads "Redraw this shot" is not
  // found.
  expect(await press.count()).toBe(0);
  await page
    .getByRole("dialog")
    .getByText(/^Developing/)
    .waitFor();
});

// Sending changes what the press says. If it were replaced by another element at that moment, a
// keyboard user would lose their place, so the focus has to be on it still afterwards.
test("who sends a note by its press stays where they are", async () => {
  const page = await draw(pieces, "sheet");
  await page.getByRole("textbox").fill("One moon");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await page.getByText(/^Developing/).waitFor();
  // Found by class, because after sending it no longer goes by the name "Redraw this shot".
  const press = page.locator(".changeNoteBox-press");
  await expect.poll(() => press.evaluate((one) => one === document.activeElement)).toBe(true);
});

// `as const` keeps the two names as literals, which `draw` needs to accept them as drawings of
// this gallery.
test.each(["sheet", "wideSheet"] as const)(
  "of a %s the press is in sight, also in the lowest window",
  async (sheet) => {
    // The name of the press stays English in the French window: it is written out in the gallery
    // and does not come from the translations.
    const page = await draw(pieces, sheet, { size: "narrow", language: "fr" });
    const press = page.getByRole("button", { name: /Redraw this shot/ });
    // Both edges are measured in one call inside the page, so they belong to the same layout.
    const { bottom, end } = await press.evaluate((button) => ({
      bottom: button.getBoundingClientRect().bottom,
      end: button.closest("[role=dialog]")?.getBoundingClientRect().bottom,
    }));
    // Without a dialog around the press the limit is 0, and a press that lies within the window
    // fails against it.
    expect(bottom).toBeLessThan(end ?? 0);
  },
);

// The order on the page is newest first while the numbers run from the oldest: of two takes, the
// first button is Take 2.
test("takes are counted from the oldest, and the one that is held is told", async () => {
  const page = await draw(pieces, "step");
  const takes = page.getByRole("group", { name: "Takes · Shot 2" }).getByRole("button");
  const names = await takes.evaluateAll((all) => all.map((one) => one.getAttribute("aria-label")));
  expect(names).toEqual(["Take 2 · chosen", "Choose Take 1"]);
});

// The last pair of the timecode counts frames, so the text depends on the 25 a second that the
// gallery's fake answers. It is polled because that answer has to arrive first.
test("a player stands where it is told, in the frames of its film", async () => {
  const page = await draw(pieces, "player");
  const bar = page.getByRole("slider", { name: "Playhead" });
  await expect.poll(() => bar.getAttribute("aria-valuetext")).toBe("00:00:01:00");
});

test("a job whose end is known says how far it is", async () => {
  const page = await draw(pieces, "step");
  const bar = page.getByRole("progressbar", { name: "Putting the board together on this Mac…" });
  // `position` is the value divided by the maximum, and -1 for a bar without a value. So 0.42 also
  // shows that the bar is not an indefinite one.
  expect(await bar.evaluate((track: HTMLProgressElement) => track.position)).toBe(0.42);
});
