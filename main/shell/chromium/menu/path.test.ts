/*
 * Walks a small menu by keys and checks where each one leads: to another path, to an item to
 * perform, or to the menu's end.
 */
import { expect, test } from "vitest";
import type { MenuItem } from "../../types.ts";
import { type MenuPath, stepBy, take } from "./path.ts";

const ITEMS: readonly MenuItem[] = [
  {
    label: "File",
    submenu: [
      { label: "Open" },
      { label: "Recent", submenu: [{ label: "No show", enabled: false }, { label: "Noir" }] },
      { type: "separator" },
      { label: "Off", enabled: false },
      { label: "Quit" },
    ],
  },
  { label: "Help", submenu: [{ label: "Feedback" }] },
];

// Down from [0, 1] passes the separator and the disabled item to reach 4, and from there goes
// round to 0. Up in a list just opened starts behind its end. Left from a first-level list goes
// round the bar, from 0 to 1.
test.each<[string, MenuPath, MenuPath]>([
  ["ArrowDown", [0, -1], [0, 0]],
  ["ArrowDown", [0, 1], [0, 4]],
  ["ArrowDown", [0, 4], [0, 0]],
  ["ArrowUp", [0, -1], [0, 4]],
  ["ArrowRight", [0, 1], [0, 1, 1]],
  ["ArrowRight", [0, 0], [1, -1]],
  ["ArrowRight", [0, 1, 1], [1, -1]],
  ["ArrowLeft", [0, 1, 1], [0, 1]],
  ["ArrowLeft", [0, 0], [1, -1]],
  ["Escape", [0, 1, 1], [0, 1]],
  ["x", [0, 1], [0, 1]],
])("%s at %j leads to %j", (key, path, next) => {
  expect(stepBy(ITEMS, path, key)).toEqual({ path: next });
});

test("Return performs an item, opens a submenu and leaves a disabled item alone", () => {
  expect(stepBy(ITEMS, [0, 1, 1], "Enter")).toEqual({ perform: { label: "Noir" } });
  expect(stepBy(ITEMS, [0, 1], "Enter")).toEqual({ path: [0, 1, -1] });
  // The path comes back unchanged, so the menu stays open.
  expect(take(ITEMS, [0, 3])).toEqual({ path: [0, 3] });
  expect(stepBy(ITEMS, [0, 2], "Escape")).toBe("close");
});
