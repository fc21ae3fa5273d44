/** Menu shortcuts: how they are written, shown, and recognised in what the keyboard tells. */
import type { Facts, MenuCommand, MenuItem, MenuRole } from "../../types.ts";
import { isEnabled } from "./items.ts";

type Platform = Facts["platform"];

/** A pressed key with all that tells which one it is, whatever the keyboard's layout. */
export interface KeyPress {
  readonly key: string;
  readonly code: string;
  readonly ctrlKey: boolean;
  readonly metaKey: boolean;
  readonly altKey: boolean;
  readonly shiftKey: boolean;
}

const STANDARD: { readonly [R in MenuRole]?: string } = {
  quit: "CmdOrCtrl+Q",
  close: "CmdOrCtrl+W",
  undo: "CmdOrCtrl+Z",
  redo: "CmdOrCtrl+Shift+Z",
  cut: "CmdOrCtrl+X",
  copy: "CmdOrCtrl+C",
  paste: "CmdOrCtrl+V",
  pasteAndMatchStyle: "CmdOrCtrl+Shift+V",
  selectAll: "CmdOrCtrl+A",
  resetZoom: "CmdOrCtrl+0",
  zoomIn: "CmdOrCtrl+Plus",
  zoomOut: "CmdOrCtrl+-",
  minimize: "CmdOrCtrl+M",
  hide: "CmdOrCtrl+H",
};

/** An item's shortcut, or null. */
export function acceleratorOf(item: MenuCommand, platform: Platform): string | null {
  if (item.accelerator) return item.accelerator;
  if (item.role === "toggleFullScreen") return platform === "darwin" ? "Ctrl+Cmd+F" : "F11";
  return (item.role && STANDARD[item.role]) ?? null;
}

const MAC_SIGNS: Readonly<Record<string, string>> = { Ctrl: "⌃", Alt: "⌥", Shift: "⇧", Cmd: "⌘" };

/** As the platform writes it: "Ctrl+Shift+O", or "⇧⌘O". */
export function shownAccelerator(accelerator: string, platform: Platform): string {
  const parts = partsOf(accelerator, platform).map((part) => (part === "Plus" ? "+" : part));
  if (platform !== "darwin") return parts.join("+");
  const order = Object.keys(MAC_SIGNS);
  const [key = "", ...modifiers] = parts.toReversed();
  const signs = modifiers.sort((a, b) => order.indexOf(a) - order.indexOf(b));
  return signs.map((name) => MAC_SIGNS[name]).join("") + key;
}

const partsOf = (accelerator: string, platform: Platform): string[] =>
  accelerator.replace("CmdOrCtrl", platform === "darwin" ? "Cmd" : "Ctrl").split("+");

function isPressed(accelerator: string, press: KeyPress, platform: Platform): boolean {
  const parts = partsOf(accelerator, platform);
  const key = parts.pop() ?? "";
  return (
    parts.includes("Ctrl") === press.ctrlKey &&
    parts.includes("Cmd") === press.metaKey &&
    parts.includes("Alt") === press.altKey &&
    // "+" stands beside Shift on some keyboards and not on others.
    (key === "Plus" || parts.includes("Shift") === press.shiftKey) &&
    keysOf(press).includes(key.toUpperCase())
  );
}

/** The names a pressed key answers to. */
function keysOf({ key, code }: KeyPress): string[] {
  if (key === "+" || key === "=") return ["PLUS"];
  // Under a layout of other letters or of signs on the digits, the key's place counts.
  const place = /^(?:Key|Digit|Numpad)([A-Z0-9])$/.exec(code)?.[1];
  return place && !/^[a-z0-9]$/i.test(key) ? [key.toUpperCase(), place] : [key.toUpperCase()];
}

/** The editing that the page's own keys already do. */
const EDITING: ReadonlySet<MenuRole> = new Set([
  "undo",
  "redo",
  "cut",
  "copy",
  "paste",
  "pasteAndMatchStyle",
  "delete",
  "selectAll",
]);

const isEditing = (role: MenuRole | undefined): boolean => role !== undefined && EDITING.has(role);

/** The enabled item whose shortcut was pressed, at any depth. */
export function itemPressed(
  items: readonly MenuItem[],
  press: KeyPress,
  platform: Platform,
): MenuCommand | null {
  for (const item of items) {
    if (!isEnabled(item)) continue;
    const inside = item.submenu && itemPressed(item.submenu, press, platform);
    if (inside) return inside;
    const accelerator = isEditing(item.role) ? null : acceleratorOf(item, platform);
    if (accelerator && isPressed(accelerator, press, platform)) return item;
  }
  return null;
}
