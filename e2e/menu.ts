/** Presses what lies over the page of the built desk: the items of its menu, and the buttons of its dialogs. */
import type { Frame, Page } from "playwright-core";
import { expect } from "vitest";

/** The menu or a dialog, once it is there. */
export async function panelOver(page: Page): Promise<Frame> {
  const panel = () => page.frames()[1];
  await expect.poll(panel).toBeDefined();
  return panel() ?? panelOver(page);
}

export async function press(panel: Frame, label: string): Promise<void> {
  const words = panel.getByText(label, { exact: true });
  await words.waitFor();
  // The window may close before it answers.
  await words.click().catch(() => {});
}

/** Presses the last of these items, on the way through those above it. */
export async function choose(page: Page, ...labels: string[]): Promise<void> {
  // The menu's button has come, and the window hears the keys: Chromium drops those before its first frame.
  const ready = `document.documentElement.lastElementChild.localName === "div" && document.hasFocus() &&
    performance.getEntriesByName("first-paint").length === 1`;
  await expect.poll(() => page.evaluate(ready)).toBe(true);
  await page.keyboard.press("F10");
  const menu = await panelOver(page);
  for (const label of labels) await press(menu, label);
  // A dialog that the item leads to may come a moment later.
  await expect.poll(() => menu.isDetached() || page.isClosed()).toBe(true);
}
