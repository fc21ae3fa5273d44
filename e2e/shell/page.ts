/** The window and the page of these runs. */
import { CANVAS } from "../../shared/canvas.ts";

/**
 * Holds the options of a window and a three-file page to load in it, both painted in the same
 * CANVAS colour. The page's script leaves what it observes on globalThis: the `mivo.boot` found at
 * its start, the menu commands heard once its listener is added 50 ms after load, and a promise of
 * the dropped files' paths, which settles with the first drop.
 */
export const WINDOW = {
  width: 1280,
  height: 800,
  minWidth: 1180,
  minHeight: 720,
  title: "Mivo",
  titleBar: "hidden",
  buttons: { x: 18, y: 17 },
  background: CANVAS,
} as const;

/** As text, since it is written for the window and not for Node.js. */
export const PAGE_FILES = {
  "index.html": `<!doctype html>
    <title>Mivo</title>
    <link rel="stylesheet" href="./page.css">
    <a id="away" href="https://example.com/away">away</a>
    <a id="aside" href="https://example.com/aside" target="_blank">aside</a>
    <script src="./page.js"></script>`,
  "page.css": `html { height: 100% } body { background: ${CANVAS}; color: #f3efe6 }`,
  "page.js": `
    // The first of the window's own scripts: what it finds was there before it.
    globalThis.bootAtFirstScript = globalThis.mivo?.boot;
    globalThis.menuCommands = [];
    // As a component does that is drawn after the page has loaded.
    addEventListener("load", () =>
      setTimeout(() => mivo.onMenu((command) => menuCommands.push(command)), 50));
    globalThis.dropped = new Promise((resolve) => {
      addEventListener("drop", (event) =>
        resolve(Promise.all([...event.dataTransfer.files].map(mivo.pathForFile))));
    });`,
};
