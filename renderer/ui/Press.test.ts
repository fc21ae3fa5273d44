/*
 * Drives gallery drawings in a browser page and checks what a press does with focus, keys, place
 * and colour. The drawings are the fixtures: counts are read from their output elements by the
 * role status, and the presses with a pending price come from the gallery of EditableText. Counts
 * and focus are polled, since the page may redraw a little after the key was sent.
 */
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import fields from "./EditableText.gallery.tsx";
import presses from "./Press.gallery.tsx";

test("a press at work keeps the focus and can't be pressed again", async () => {
  const page = await draw(presses, "sending");
  const press = page.getByRole("button", { name: "Send" });
  await press.focus();
  await page.keyboard.press("Enter");
  // The press is busy by now. It is marked with aria-disabled and not disabled, so it still
  // receives the key but must not count it.
  await page.keyboard.press("Enter");
  await expect.poll(() => page.getByRole("status").textContent()).toBe("1");
  await expect.poll(() => press.evaluate((button) => button === document.activeElement)).toBe(true);
});

test("a press in a sentence moves no words while it is at work", async () => {
  const page = await draw(presses, "sendingInSentence");
  const press = page.getByRole("button", { name: "Send" });
  // Measured while idle, to have something to hold the busy press against.
  const place = await press.boundingBox();
  await press.click();
  // The count and the busy state change in one render, so a 1 means that the busy press is drawn.
  await page.getByRole("status").getByText("1").waitFor();
  expect(await press.boundingBox()).toEqual(place);
});

test("a press that is off does not light up under the pointer", async () => {
  const page = await draw(presses, "states");
  const off = await page.locator("button:disabled").all();
  for (const press of off) {
    const look = () =>
      press.evaluate((button) => {
        // A colour in transition would be read halfway, so each change is brought to its end
        // first.
        for (const change of button.getAnimations({ subtree: true })) change.finish();
        const { backgroundColor, color } = getComputedStyle(button);
        // The words and the paper mark tell which press it was when the comparison fails.
        return `${button.closest(".paper") ? "paper " : ""}${button.textContent}: ${backgroundColor} ${color}`;
      });
    const before = await look();
    await press.hover({ force: true });
    expect(await look()).toBe(before);
  }
  // With no disabled press in the drawing, the loop would check nothing and still pass.
  expect(off.length).toBeGreaterThan(0);
});

test("a key that is held down pays once", async () => {
  const page = await draw(presses, "paying");
  await page.getByRole("button", { name: "Draw the next" }).focus();
  // The second and third are its repeats.
  for (let i = 0; i < 3; i++) await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  await expect.poll(() => page.getByRole("status").textContent()).toBe("1");
  // The key has been up, so this is a fresh press and pays again: repeats are stopped, not the
  // key.
  await page.keyboard.press("Enter");
  await expect.poll(() => page.getByRole("status").textContent()).toBe("2");
});

test("a press says that it has no price once that is long in being read", async () => {
  const page = await draw(fields, "states");
  const pending = page.locator('[data-quote="pending"] > .price').first();
  // Pausing the animation and setting its time reads the colour at 0 and at 1000 ms without
  // waiting: transparent first, then opaque. With no animation both reads would give one colour,
  // and the expectation would fail.
  const colours = await pending.evaluate((price) => {
    // It is drawn anew, for the wait may be over.
    price.parentElement?.append(price);
    const [wait] = price.getAnimations();
    wait?.pause();
    return [0, 1000].map((ms) => {
      if (wait) wait.currentTime = ms;
      return getComputedStyle(price).color;
    });
  });
  expect(colours).toEqual(["rgba(0, 0, 0, 0)", expect.stringMatching(/^rgb\(/)]);
});

test("a press whose price is being read anew keeps the focus", async () => {
  const page = await draw(fields, "states");
  const pending = page.locator('[data-quote="pending"]').first();
  // A disabled button can't take the focus. One whose price is being read is marked with
  // aria-disabled instead.
  await pending.focus();
  await expect
    .poll(() => pending.evaluate((button) => button === document.activeElement))
    .toBe(true);
});
