// The application menu over the window: by keys, by its button, and by its shortcuts.
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { createMenu } from "../main/shell/chromium/menu.ts";
import { createPanels } from "../main/shell/chromium/panels/panels.ts";
import type { Menu } from "../main/shell/types.ts";
import { type Desk, openDesk, shows } from "./shell/desk.ts";
import { panelCloses, panelShows, press } from "./shell/panel.ts";

/**
 * One desk is opened for the whole run, and its menu is driven by keys and mouse events sent
 * through the page's session. What an item did is read from the labels in `done`, and what is on
 * screen from the window or the panel. The tests share the desk, so focus, zoom and page text
 * carry over from one to the next, and each part has to be ready before the input that needs it.
 */
let desk: Desk;
let menu: Menu;
const done: string[] = [];
const item = (label: string) => ({ label, click: () => void done.push(label) });

beforeAll(async () => {
  desk = await openDesk(({ windows }) => {
    // Menu and panels are built on the same pages as the window, so that a panel opens over this
    // desk.
    const panels = createPanels(windows.pages);
    menu = createMenu({
      pages: windows.pages,
      panels,
      facts: { platform: "linux", name: "Mivo", version: "1.2.3" },
      language: () => "en",
      quit: () => void done.push("quit"),
    });
  });
  menu.setMenu([
    {
      label: "File",
      submenu: [
        { ...item("Open"), accelerator: "CmdOrCtrl+O" },
        { label: "Recent", submenu: [item("Noir"), item("Été")] },
        { label: "Quit", role: "quit" },
      ],
    },
    {
      label: "Edit",
      submenu: [
        { label: "Cut", role: "cut" },
        { label: "Paste", role: "paste" },
        { label: "Undo", role: "undo" },
      ],
    },
    {
      label: "View",
      submenu: [
        { label: "Zoom In", role: "zoomIn" },
        { label: "Zoom Out", role: "zoomOut" },
      ],
    },
  ]);
});
afterAll(() => desk.end());
beforeEach(() => {
  // Emptied in place, because the click handlers hold on to this same array.
  done.length = 0;
});

/** The button has come, and the window has the focus, without which it hears no keys. */
async function stands(): Promise<void> {
  // The button is a div behind the body, as the last child of the document element. Replacing the
  // body's content, as the editing test does, therefore leaves it standing.
  const button = "document.documentElement.lastElementChild.localName === 'div'";
  await shows(desk.window, `${button} && document.hasFocus()`, true);
}

const open = async () => {
  await stands();
  await press(desk.page.session, "F10");
  await panelShows(desk.page.session, "File");
};

const mouse = (type: "mouseMoved" | "mousePressed" | "mouseReleased", x: number, y: number) =>
  desk.page.session.send("Input.dispatchMouseEvent", { type, x, y, button: "left", clickCount: 1 });

test("keys lead through the menu to an item", async () => {
  const { session } = desk.page;
  await open();
  // F10 marks no item yet: the first ArrowDown marks Open, the second Recent. ArrowRight enters
  // its submenu at Noir, and one more ArrowDown reaches Été.
  await press(session, "ArrowDown", "ArrowDown", "ArrowRight", "ArrowDown", "Enter");
  await expect.poll(() => done).toEqual(["Été"]);
  await open();
  await press(session, "Escape");
  await panelCloses(session);
  // With the panel closed, the keys go to the window. Control+q is written nowhere in the menu
  // above; it comes with the role "quit".
  await press(session, "Control+o", "Control+q");
  await expect.poll(() => done).toEqual(["Été", "Open", "quit"]);
});

test("editing acts on what the person was working in", async () => {
  const { window, page } = desk;
  await window.evaluate(`
    document.body.innerHTML = "<textarea>one two</textarea>";
    document.querySelector("textarea").select();
    0`);
  const text = "document.querySelector('textarea').value";
  await open();
  await press(page.session, "ArrowRight", "ArrowDown", "Enter");
  await shows(window, text, "");
  await open();
  // Paste can bring the words back only because the Cut before it put them on the clipboard.
  await press(page.session, "ArrowRight", "ArrowDown", "ArrowDown", "Enter");
  await shows(window, text, "one two");
});

test("the view grows and stays as wide as the window", async () => {
  const { window, page } = desk;
  const width = Number(await window.evaluate("innerWidth"));
  await stands();
  await press(page.session, "Control++");
  // Zooming in by 1.1 leaves fewer CSS pixels across the same window: 1100 would become 1000.
  await shows(window, "innerWidth", Math.round(width / 1.1));
  window.reload();
  await shows(window, "innerWidth", Math.round(width / 1.1));
  await stands();
  await press(page.session, "Control+-");
  // Zooming out restores the first width, which the fixed mouse positions of the later tests rely
  // on.
  await shows(window, "innerWidth", width);
});

test("the small button opens the menu, and a press beside it closes it", async () => {
  const { page } = desk;
  const click = async (x: number, y: number) => {
    for (const type of ["mousePressed", "mouseReleased"] as const) await mouse(type, x, y);
  };
  await stands();
  await click(26, 24);
  await panelShows(page.session, "File");
  await click(900, 500);
  await panelCloses(page.session);
  // The shortcut shows that the window hears keys again after the panel has gone.
  await press(page.session, "Control+o");
  await expect.poll(() => done).toEqual(["Open"]);
});

test("an item that is marked while the mouse is down on it is taken all the same", async () => {
  await open();
  // Sent together, so that the press doesn't wait for the move to be answered and can arrive
  // before the item is marked. The release comes after the mark is seen.
  await Promise.all([mouse("mouseMoved", 60, 70), mouse("mousePressed", 60, 70)]);
  await panelShows(desk.page.session, "Open", ".drop .on");
  await mouse("mouseReleased", 60, 70);
  await expect.poll(() => done).toEqual(["Open"]);
});
