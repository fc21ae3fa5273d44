// Questions over the window: answered by keyboard, out of the page's reach, and never lost with it.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { createDialogs } from "../main/shell/chromium/dialogs.ts";
import type { Panel } from "../main/shell/chromium/page.ts";
import { createPanels } from "../main/shell/chromium/panels/panels.ts";
import { createPictures } from "../main/shell/pictures.ts";
import type { Dialogs, MessageBox } from "../main/shell/types.ts";
import { type Desk, next, openDesk } from "./shell/desk.ts";
import { panelShows, press } from "./shell/panel.ts";

let desk: Desk;
let dialogs: Dialogs;
let home: string;
/** The small windows that panels had to themselves. */
const alone: Panel[] = [];

const QUIT: MessageBox = {
  type: "warning",
  message: "Paid work is still running.",
  detail: "A secret take.",
  buttons: ["Keep working", "Quit anyway"],
  defaultId: 0,
  cancelId: -1,
};

beforeAll(async () => {
  desk = await openDesk();
  const { pages } = desk.core.windows;
  home = join(desk.folder, "home");
  for (const folder of ["Shows/Été", "Shows/Noir"]) {
    mkdirSync(join(home, folder), { recursive: true });
  }
  const panels = createPanels({
    ...pages,
    async openPanel(options) {
      const panel = await pages.openPanel(options);
      alone.push(panel);
      return panel;
    },
  });
  dialogs = createDialogs({
    panels,
    paths: { home, documents: home, downloads: home, videos: home },
    pictures: createPictures(pages.openWorkPage),
    language: () => "en",
  });
});
afterAll(() => desk.end());

test.each<[string[], number]>([
  [["Enter"], 0],
  [["Escape"], -1],
  [["ArrowLeft", "Enter"], 1],
  [["Tab", " "], 1],
  [["Tab", "Tab", "Enter"], 0],
])("%j answers a question with %i", async (keys, answer) => {
  const asked = dialogs.message(desk.window, QUIT);
  await panelShows(desk.page.session, QUIT.message);
  await press(desk.page.session, ...keys);
  expect(await asked).toBe(answer);
});

test("the page's scripts neither read a panel nor hear its keys nor press it", async () => {
  const { window, page } = desk;
  await window.evaluate(`
    globalThis.heard = [];
    for (const type of ["keydown", "keyup", "input", "message"])
      addEventListener(type, (event) => heard.push(type + event.key), true);
    0`);
  const asked = dialogs.message(window, QUIT);
  await panelShows(page.session, QUIT.message);
  await press(page.session, "x");
  const seen = await window.evaluate(`(() => {
    const added = [...document.documentElement.children].at(-1);
    added.click();
    for (const key of ["Enter", "Escape"])
      added.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true, composed: true }));
    return [added.shadowRoot, added.innerHTML, frames.length, find("secret"), String(getSelection()),
      heard.filter((event) => !/Enter|Escape/.test(event)).length];
  })()`);
  expect(seen).toEqual([null, "", 0, false, "", 0]);
  const stillAsked = Symbol();
  expect(await Promise.race([asked, Promise.resolve(stillAsked)])).toBe(stillAsked);
  await press(page.session, "Enter");
  expect(await asked).toBe(0);
});

test("a question comes back over a page that loads anew or takes it away", async () => {
  const { window, page } = desk;
  const asked = dialogs.message(window, QUIT);
  await panelShows(page.session, QUIT.message);
  window.reload();
  await next(window, "loaded");
  await panelShows(page.session, QUIT.message);
  await window.evaluate("[...document.documentElement.children].at(-1).remove()");
  await panelShows(page.session, QUIT.message);
  await press(page.session, "ArrowLeft", "Enter");
  expect(await asked).toBe(1);
});

test("a window that is left with a question over it knows so", async () => {
  const { window, page, core } = desk;
  const asked = dialogs.message(window, QUIT);
  await panelShows(page.session, QUIT.message);
  expect(window.isFocused()).toBe(true);
  const left = next(window, "blur");
  const ground = { title: "Elsewhere", width: 400, height: 300, background: "#ffffff" };
  const elsewhere = await core.windows.pages.openPanel(ground);
  await left;
  elsewhere.close();
  window.focus();
  await panelShows(page.session, QUIT.message);
  await press(page.session, "Enter");
  expect(await asked).toBe(0);
});

test("a folder is chosen by its name, and a new one is made", async () => {
  const { window, page } = desk;
  const options = {
    title: "Open a show",
    startIn: join(home, "Shows"),
    choose: "folders",
  } as const;
  const chosen = dialogs.openFiles(window, options);
  await panelShows(page.session, "Noir");
  await press(page.session, "e", "Enter");
  expect(await chosen).toEqual([join(home, "Shows", "Été")]);

  const made = dialogs.openFiles(window, { ...options, createFolder: true });
  await panelShows(page.session, "Noir");
  await press(page.session, "Shift+Tab", " ");
  await panelShows(page.session, "Create");
  await press(page.session, ..."New", "Enter");
  await panelShows(page.session, "There is no folder in here.");
  await press(page.session, "Enter");
  expect(await made).toEqual([join(home, "Shows", "New")]);
  expect(existsSync(join(home, "Shows", "New"))).toBe(true);
});

test("only files of the asked kind are offered", async () => {
  const { page, window } = desk;
  for (const name of ["a.txt", "b.PNG", "c.jpg"]) writeFileSync(join(home, name), "");
  const chosen = dialogs.openFiles(window, {
    title: "Pictures",
    choose: "files",
    several: true,
    filters: [{ name: "Pictures", extensions: ["png", "jpg"] }],
  });
  await panelShows(page.session, "b.PNG");
  await press(page.session, "End", "Shift+ArrowUp", "Enter");
  expect(await chosen).toEqual([join(home, "b.PNG"), join(home, "c.jpg")]);
});

test("saving asks before it replaces a file", async () => {
  const { page, window } = desk;
  const file = join(home, "Crew.mivocrew");
  writeFileSync(file, "kept");
  const filters = [{ name: "Crews", extensions: ["mivocrew"] }];
  const chosen = dialogs.saveFile(window, { title: "Save the crew", path: file, filters });
  await panelShows(page.session, "Save the crew");
  await press(page.session, "Enter");
  await panelShows(page.session, "Replace it?");
  await press(page.session, "Enter");
  await panelShows(page.session, "Save the crew");
  await press(page.session, "Control+a", ..."Mine", "Enter");
  expect(await chosen).toBe(join(home, "Mine.mivocrew"));
  expect(readFileSync(file, "utf8")).toBe("kept");
});

test("without a page to draw over, a question has a window of its own", async () => {
  const { page, window } = desk;
  const asked = dialogs.message(window, QUIT);
  await panelShows(page.session, QUIT.message);
  page.session.send("Page.crash").catch(() => {});
  await expect.poll(() => alone.length).toBe(1);
  const [panel] = alone;
  if (!panel) throw new Error("no window");
  await panelShows(panel.session, QUIT.message);
  await press(panel.session, "ArrowLeft", "Enter");
  expect(await asked).toBe(1);
  window.reload();
  await next(window, "loaded");
});

test("a question's words stay words in the title of its own window", async () => {
  const title = "</title><script>document.title = 'pressed'</script> & Été";
  const ground = { title, width: 400, height: 300, background: "#ffffff" };
  const { session, close } = await desk.core.windows.pages.openPanel(ground);
  const titleNow = () => session.send("Runtime.evaluate", { expression: "document.title" });
  await expect.poll(titleNow).toMatchObject({ result: { value: title } });
  close();
});

test("a question ends with its window, as when it is dismissed", async () => {
  const { page, window } = desk;
  window.focus();
  const asked = dialogs.message(window, QUIT);
  await panelShows(page.session, QUIT.message);
  const chosen = dialogs.openFiles(window, { title: "Files", choose: "files" });
  await panelShows(page.session, "Files");
  window.destroy();
  expect([await asked, await chosen]).toEqual([-1, null]);
});
