import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import presses from "./Press.gallery.tsx";

test("a press at work keeps the focus and can't be pressed again", async () => {
  const page = await draw(presses, "sending");
  const press = page.getByRole("button", { name: "Send" });
  await press.focus();
  await page.keyboard.press("Enter");
  await page.keyboard.press("Enter");
  expect(await page.getByRole("status").textContent()).toBe("1");
  expect(await press.evaluate((button) => button === document.activeElement)).toBe(true);
});
