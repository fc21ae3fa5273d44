/*
 * Starts a Chromium with one window on an empty page and gives its work pages to the code that
 * makes pictures, so that a measurement can decode them without the whole desk. The caller has to
 * call end() once it is done.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { createCore } from "../main/shell/chromium/core.ts";
import { createPictures } from "../main/shell/pictures.ts";
import type { Pictures } from "../main/shell/types.ts";
import { openDisplay } from "../scripts/display.mjs";

/** The desk's own way with pictures: the browser that draws its window decodes them. */
export async function openPictures(folder: string): Promise<Pictures & { end(): Promise<void> }> {
  // The display comes first, as the browser opens its window on it.
  const closeDisplay = await openDisplay();
  const { life, windows, bridge, browser } = createCore({
    browser: process.env.MIVO_CHROMIUM ?? "chromium",
    bridgeScript: join("dist", "bridge.js"),
    browserProfile: () => join(folder, "chromium"),
    browserSwitches: () => [],
    prepare: async () => {},
  });
  bridge.answerSync("pb:boot", () => ({}));
  // Nothing is awaited between createCore and this listener, so the event can't pass unheard.
  await new Promise<void>((ready) => life.on("ready", ready));
  writeFileSync(join(folder, "index.html"), "<!doctype html>");
  const window = windows.open({
    width: 800,
    height: 600,
    minWidth: 800,
    minHeight: 600,
    title: "Mivo",
    titleBar: "system",
    buttons: { x: 0, y: 0 },
    background: "#000000",
    show: true,
    page: join(folder, "index.html"),
  });
  await new Promise<void>((loaded) => window.on("loaded", loaded));
  return {
    ...createPictures(windows.pages.openWorkPage),
    async end() {
      // The browser ends before the display that it draws on is closed.
      await browser.end();
      closeDisplay();
    },
  };
}
