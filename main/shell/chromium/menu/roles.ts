/** What the shell does by itself for the menu items that have a role. */
import type { MenuRole, ShellWindow } from "../../types.ts";
import { boundsOf, setBounds } from "../bounds.ts";
import type { Page } from "../page.ts";
import type { Session } from "../pipe.ts";

export interface RoleDeps {
  quit(): void;
  about(window: ShellWindow): void;
}

export interface Roles {
  perform(role: MenuRole, page: Page): Promise<void>;
}

const ZOOMS = [0.5, 0.67, 0.75, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2, 2.5, 3];
const ACTUAL_SIZE = ZOOMS.indexOf(1);

export function createRoles({ quit, about }: RoleDeps): Roles {
  /** The step that each window is at, for as long as it lives. */
  const zooms = new WeakMap<ShellWindow, number>();

  async function zoomTo({ window, session }: Page, step: number): Promise<void> {
    const next = Math.min(Math.max(step, 0), ZOOMS.length - 1);
    const scale = ZOOMS[next] ?? 1;
    zooms.set(window, next);
    if (scale === 1) {
      await session.send("Emulation.clearDeviceMetricsOverride");
      return;
    }
    // Without a size of its own the page keeps following the window's.
    const following = { width: 0, height: 0, deviceScaleFactor: 0, mobile: false };
    await session.send("Emulation.setDeviceMetricsOverride", { ...following, scale });
  }

  return {
    async perform(role, page) {
      const { window, session } = page;
      const zoom = zooms.get(window) ?? ACTUAL_SIZE;
      switch (role) {
        case "quit":
          return quit();
        case "about":
          return about(window);
        case "close":
          return window.close();
        case "hide":
          return window.hide();
        case "front":
          return window.focus();
        case "resetZoom":
          return zoomTo(page, ACTUAL_SIZE);
        case "zoomIn":
          return zoomTo(page, zoom + 1);
        case "zoomOut":
          return zoomTo(page, zoom - 1);
        case "minimize":
          return setBounds(session, { windowState: "minimized" });
        case "zoom":
          return toggleState(session, "maximized");
        case "toggleFullScreen":
          return toggleState(session, "fullscreen");
        case "undo":
          // As by its key, which the page may take for itself before the text has it.
          return press(session, { ...UNDO_KEY, commands: [role] });
        case "redo":
        case "cut":
        case "copy":
        case "paste":
        case "pasteAndMatchStyle":
        case "delete":
        case "selectAll":
          // The command does the work; a key that means nothing carries it to where the focus is.
          return press(session, { commands: [role] });
      }
    },
  };
}

const UNDO_KEY = { key: "z", code: "KeyZ", windowsVirtualKeyCode: 90, modifiers: 2 };

async function press(session: Session, key: object): Promise<void> {
  await session.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...key });
}

async function toggleState(session: Session, state: "maximized" | "fullscreen"): Promise<void> {
  const { windowState } = await boundsOf(session);
  await setBounds(session, { windowState: windowState === state ? "normal" : state });
}
