/** The application menu, in the Mac's own menu bar. */
import { Menu as ElectronMenu, type MenuItemConstructorOptions } from "electron";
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
  return {
    ...rest,
    ...(role && { role: role === "toggleFullScreen" ? "togglefullscreen" : role }),
    ...(submenu && { submenu: submenu.map(nativeItem) }),
  };
}
