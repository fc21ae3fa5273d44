import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import controls from "./controls.gallery.tsx";

test("values are set by keyboard alone, and the focus stays where it sets them", async () => {
  const page = await draw(controls, "values");
  const focused = () =>
    page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };

  // One more episode is the most there are: the press rests, and is not lost.
  await press("Tab", "Tab", "Enter", "Enter");
  await expect.poll(() => page.getByRole("group").textContent()).toBe("30");
  await expect.poll(focused).toBe("More episodes");

  // Tab reaches the chosen look alone; after the last comes the first.
  await press("Tab", "ArrowRight");
  await expect.poll(focused).toBe("Painted");
  await press("ArrowDown");
  await expect.poll(focused).toBe("Photoreal");
  await expect
    .poll(() => page.getByRole("radio", { checked: true }).textContent())
    .toBe("Photoreal");
  await press("ArrowLeft");
  await expect.poll(focused).toBe("Painted");
});
