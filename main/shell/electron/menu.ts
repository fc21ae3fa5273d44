/** The application menu, in the Mac's own menu bar. */
import { BrowserWindow, Menu as ElectronMenu, type MenuItemConstructorOptions } from "electron";
import type { Menu, MenuItem } from "../types.ts";

export function createMenu(): Menu {
  let items: readonly MenuItem[] = [];
  return {
    setMenu(next) {
      items = next;
      ElectronMenu.setApplicationMenu(ElectronMenu.buildFromTemplate(next.map(nativeItem)));
    },
    menuItems: () => items,
  };
}

function nativeItem(item: MenuItem): MenuItemConstructorOptions {
  if (item.type === "separator") return { type: "separator" };
  const { type: _type, role, submenu, ...rest } = item;
  if (role === "undo") return { ...rest, accelerator: "CmdOrCtrl+Z", click: undo };
  return {
    ...rest,
    ...(role && { role: role === "toggleFullScreen" ? "togglefullscreen" : role }),
    ...(submenu && { submenu: submenu.map(nativeItem) }),
  };
}

/** Answers whether the page leaves the key to its text. */
const PRESS_UNDO = `(document.activeElement ?? document).dispatchEvent(
  new KeyboardEvent("keydown", { key: "z", code: "KeyZ", metaKey: true, bubbles: true, cancelable: true }))`;

/**
 * The Mac's own role knows the texts alone. The key comes here too, once the page has left it: pressed there again, it
 * is left again.
 */
async function undo(_item: unknown, window: unknown): Promise<void> {
  // The name of a file in one of the system's panels.
  if (!(window instanceof BrowserWindow)) return ElectronMenu.sendActionToFirstResponder("undo:");
  const { webContents } = window;
  const isLeft = await webContents.executeJavaScript(PRESS_UNDO, true).catch(() => false);
  if (isLeft) webContents.undo();
}
