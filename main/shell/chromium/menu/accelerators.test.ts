/*
 * Presses keys on a small menu and checks which item answers, then how shortcuts are written for
 * each platform.
 */
import { expect, test } from "vitest";
import type { MenuItem } from "../../types.ts";
import { itemPressed, type KeyPress, shownAccelerator } from "./accelerators.ts";

/**
 * `mods` holds one letter for each modifier held: c for Ctrl, m for Meta, a for Alt, s for Shift.
 */
const press = (key: string, mods = "", code = ""): KeyPress => ({
  key,
  code,
  ctrlKey: mods.includes("c"),
  metaKey: mods.includes("m"),
  altKey: mods.includes("a"),
  shiftKey: mods.includes("s"),
});

const MENU: readonly MenuItem[] = [
  {
    label: "File",
    submenu: [
      { label: "open", accelerator: "CmdOrCtrl+O" },
      { label: "settings", accelerator: "CmdOrCtrl+," },
      { label: "off", accelerator: "CmdOrCtrl+K", enabled: false },
      { label: "quit", role: "quit" },
    ],
  },
  { label: "Edit", submenu: [{ label: "copy", role: "copy" }] },
  {
    label: "View",
    submenu: [
      { label: "in", role: "zoomIn" },
      { label: "actual", role: "resetZoom" },
      { label: "full", role: "toggleFullScreen" },
    ],
  },
];

// The key's place counts only when the key itself is no Latin letter or digit: "щ" on KeyO also
// answers to "O", while "q" on KeyA stays "Q" and quits. Plus matches with or without Shift; for
// other keys the modifiers have to match exactly, so Ctrl+Shift+O finds nothing.
test.each([
  ["a letter", press("o", "c"), "open"],
  ["the letter's place on a Cyrillic keyboard", press("щ", "c", "KeyO"), "open"],
  ["a letter where another layout has it", press("q", "c", "KeyA"), "quit"],
  ["a digit that needs Shift on a French keyboard", press("à", "c", "Digit0"), "actual"],
  ["plus with Shift", press("+", "cs", "Equal"), "in"],
  ["plus on the number pad", press("+", "c", "NumpadAdd"), "in"],
  ["a key alone", press("F11"), "full"],
  ["a sign", press(",", "c"), "settings"],
  ["one modifier too many", press("o", "cs"), undefined],
  ["a disabled item", press("k", "c"), undefined],
  ["editing, which the page does by itself", press("c", "c"), undefined],
  ["the other platform's key", press("o", "m"), undefined],
])("%s", (_, pressed, label) => {
  expect(itemPressed(MENU, pressed, "linux")?.label).toBe(label);
});

test("shortcuts read as the platform writes them", () => {
  expect(shownAccelerator("CmdOrCtrl+Shift+V", "linux")).toBe("Ctrl+Shift+V");
  // Signs follow the order Ctrl, Alt, Shift, Cmd, not the order in which the shortcut was written.
  expect(shownAccelerator("CmdOrCtrl+Shift+V", "darwin")).toBe("⇧⌘V");
  // The key is spelled "Plus" because "+" parts the words; it turns into the sign only when shown.
  expect(shownAccelerator("CmdOrCtrl+Plus", "linux")).toBe("Ctrl++");
});
