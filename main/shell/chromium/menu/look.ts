/*
 * Draws the menu's items as HTML, with the lists along the current path open. Each item's id
 * carries its own path, so an event that names an id can be turned back into a place in the menu.
 */
import { type Html, html } from "../../html.ts";
import type { Facts, MenuCommand, MenuItem } from "../../types.ts";
import type { Look } from "../panels/panels.ts";
import { sign } from "../panels/signs.ts";
import { acceleratorOf, shownAccelerator } from "./accelerators.ts";
import { isEnabled } from "./items.ts";
import type { MenuPath } from "./path.ts";

export const MENU = "menu";
const PREFIX = "item-";

/**
 * The path [0, 2] gives "item-0-2", which `pathOf` reads back as [0, 2]; an id without the prefix,
 * such as "outside", gives null.
 */
const idOf = (path: MenuPath): string => PREFIX + path.join("-");
export const pathOf = (id: string): MenuPath | null =>
  id.startsWith(PREFIX) ? id.slice(PREFIX.length).split("-").map(Number) : null;

export function menuLook(
  items: readonly MenuItem[],
  path: MenuPath,
  label: string,
  platform: Facts["platform"],
): Look {
  // In a list just opened, as at [0, 1, -1], no item is chosen yet, so `at` names the one that
  // opened it: "item-0-1".
  return {
    parts: {
      panel: html`
        <div id="outside" class="outside" data-press></div>
        <div id="${MENU}" class="menubar" role="menubar" tabindex="0" aria-label="${label}"></div>`,
      [MENU]: entries(items, [], path, platform),
    },
    at: idOf(path.at(-1) === -1 ? path.slice(0, -1) : path),
  };
}

function entries(
  items: readonly MenuItem[],
  above: MenuPath,
  path: MenuPath,
  platform: Facts["platform"],
): Html {
  // A separator still takes up an index, so the ids agree with the indexes that `itemAt` looks up.
  return html`${items.map((item, index) =>
    item.type === "separator" ? html`<hr>` : entry(item, [...above, index], path, platform),
  )}`;
}

function entry(
  item: MenuCommand,
  own: MenuPath,
  path: MenuPath,
  platform: Facts["platform"],
): Html {
  // At the path [0, 1] both item [0] and item [0, 1] are lit, but only [0] is open: a list shows
  // once the path goes on below its item, as in [0, 1, -1].
  const onTheWay = own.every((index, depth) => index === path[depth]);
  const open = item.submenu && onTheWay && path.length > own.length;
  const accelerator = acceleratorOf(item, platform);
  // An item in the bar itself gets no arrow for its submenu.
  const aside =
    item.submenu && own.length > 1
      ? sign("next")
      : accelerator && html`<kbd>${shownAccelerator(accelerator, platform)}</kbd>`;
  return html`
    <div class="entry">
      <div id="${idOf(own)}" class="${onTheWay ? "label on" : "label"}" role="menuitem" data-press
        data-over aria-disabled="${String(!isEnabled(item))}"
        ${item.submenu ? html`aria-haspopup="true" aria-expanded="${String(open)}"` : null}
        ><span class="line">${item.label}</span>${aside}</div>
      ${
        open && item.submenu
          ? html`<div class="drop" role="menu">${entries(item.submenu, own, path, platform)}</div>`
          : null
      }
    </div>`;
}
