/*
 * Types into the fields of the gallery and checks what they send to the desk. `desk` lives in the
 * page, so it is reached through `evaluate`: `desk.asked` lists the calls made, and `desk.answers`
 * sets what they get back. The first test is about when a text is saved, the second about a save
 * that is refused because the text changed meanwhile.
 */
import { expect, test } from "vitest";
import type { IntentEnvelope } from "../../shared/intents.ts";
import { draw } from "../gallery/draw.ts";
import texts from "./EditableText.gallery.tsx";

test("the keys of a text: what leaves it saves it, and Escape gives up what was written", async () => {
  const page = await draw(texts, "fields");
  const title = page.getByRole("textbox", { name: "Title" });
  const logline = page.getByRole("textbox", { name: "Logline" });
  // Gives the patch of each change sent, in order. An intent of another type shows up as false, so
  // a stray one fails the comparison.
  const saved = async () => {
    const sent = await page.evaluate(() => desk.asked("apply"));
    return sent.map(([envelope]) => {
      const { intent } = envelope as IntentEnvelope;
      return intent.type === "editShow" && intent.patch;
    });
  };
  // A part that begins with "<" is a key to press; any other is typed as text.
  const write = async (...written: string[]) => {
    for (const part of written) {
      if (part.startsWith("<")) await page.keyboard.press(part.slice(1));
      else await page.keyboard.type(part);
    }
  };

  await title.focus();
  await write("<ControlOrMeta+A", "Last Boat", "<Escape");
  await expect.poll(() => title.inputValue()).toBe("Last Boat Home");
  await title.focus();
  // The title is required, so a blank one is not saved and the old text comes back.
  await write("<ControlOrMeta+A", " ", "<Tab");
  await expect.poll(() => title.inputValue()).toBe("Last Boat Home");
  expect(await saved()).toEqual([]);

  // Nobody tells the page of the change here, so the field keeps what was written.
  await logline.focus();
  // In a field of several lines Enter only breaks the line, and it takes the modifier to save. The
  // space typed last is gone from what is sent.
  await write("<ControlOrMeta+A", "One line,", "<Enter", "and another. ", "<ControlOrMeta+Enter");
  await expect.poll(saved).toEqual([{ logline: "One line,\nand another." }]);
  await expect.poll(() => page.evaluate(() => document.activeElement?.tagName)).toBe("BODY");
});

test("a notice is answered by keyboard too", async () => {
  const page = await draw(texts, "fields");
  await page.evaluate(() => {
    // Every save from here on is refused as stale, until the page is gone.
    desk.answers.apply = ({ rev }) => ({
      ok: false,
      rev,
      message: "This changed meanwhile.",
      refusal: { code: "stale" },
    });
  });
  const title = page.getByRole("textbox", { name: "Title" });
  await title.fill("Mine");
  await title.press("Enter");
  await page.getByText("This changed meanwhile.").waitFor();
  // Goes from the field to the first button of its notice, which takes the text that stands now.
  await title.press("Tab");
  await page.keyboard.press("Enter");
  await page.getByText("This changed meanwhile.").waitFor({ state: "detached" });
  await expect.poll(() => title.inputValue()).toBe("Last Boat Home");
  await expect.poll(() => title.evaluate((field) => field === document.activeElement)).toBe(true);
  // Still the one refused save: taking the other text sends nothing.
  expect(await page.evaluate(() => desk.asked("apply").length)).toBe(1);

  await title.fill("Mine again");
  await title.press("Enter");
  await page.getByText("This changed meanwhile.").waitFor();
  await title.press("Tab");
  // Two saves, one for each Enter. Moving into the notice does not count as leaving the field, or
  // there would be a third.
  expect(await page.evaluate(() => desk.asked("apply").length)).toBe(2);
  // Past the notice the field is left: what stands there is kept.
  await page.keyboard.press("Tab");
  await expect.poll(() => page.evaluate(() => desk.asked("apply").length)).toBe(3);
});
