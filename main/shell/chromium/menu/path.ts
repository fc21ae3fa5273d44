/**
 * Where a person is in an open menu: the index of the item at each depth, from the bar down. Every
 * item on the way is open; the last is the one the keys act on, or -1 in a list just opened.
 */
import type { MenuCommand, MenuItem } from "../../types.ts";
import { isEnabled } from "./items.ts";

export type MenuPath = readonly number[];

/** What a key or a press leads to: somewhere in the menu, the item to perform, or its end. */
export type MenuStep = { readonly path: MenuPath } | { readonly perform: MenuCommand } | "close";

export function itemAt(items: readonly MenuItem[], path: MenuPath): MenuCommand | null {
  const [index = -1, ...rest] = path;
  const item = items[index];
  if (!item || item.type === "separator") return null;
  return rest.length ? itemAt(item.submenu ?? [], rest) : item;
}

/** The path with its last index at the next item that can be taken, round the end of the list. */
function along(items: readonly MenuItem[], path: MenuPath, step: 1 | -1): MenuPath {
  const before = path.slice(0, -1);
  const list = before.length ? (itemAt(items, before)?.submenu ?? []) : items;
  const at = path.at(-1) ?? -1;
  const from = at < 0 && step < 0 ? list.length : at;
  for (let i = 1; i <= list.length; i++) {
    const next = (from + step * i + list.length * 2) % list.length;
    if (isEnabled(list[next])) return [...before, next];
  }
  return path;
}

export function stepBy(items: readonly MenuItem[], path: MenuPath, key: string): MenuStep {
  const inBar = path.length <= 2;
  const acrossBar = (step: 1 | -1) => ({ path: [...along(items, path.slice(0, 1), step), -1] });
  switch (key) {
    case "ArrowDown":
      return { path: along(items, path, 1) };
    case "ArrowUp":
      return { path: along(items, path, -1) };
    case "ArrowRight":
      if (!itemAt(items, path)?.submenu) return acrossBar(1);
      return { path: along(items, [...path, -1], 1) };
    case "ArrowLeft":
      return inBar ? acrossBar(-1) : { path: path.slice(0, -1) };
    case "Escape":
      return inBar ? "close" : { path: path.slice(0, -1) };
    case "Enter":
    case " ":
      return take(items, path);
  }
  return { path };
}

/** What pressing an item does. */
export function take(items: readonly MenuItem[], path: MenuPath): MenuStep {
  const item = itemAt(items, path);
  if (!isEnabled(item)) return { path };
  return item.submenu ? { path: [...path, -1] } : { perform: item };
}
