import { expect, test } from "vitest";
import { keyOf } from "./keys.ts";

const free = { shiftKey: false, ctrlKey: false, metaKey: false };

test.each([
  ["Enter", { key: "Enter" }],
  ["Mod+Enter", { key: "Enter", metaKey: true }],
  ["Mod+Enter", { key: "Enter", ctrlKey: true }],
  ["Shift+Tab", { key: "Tab", shiftKey: true }],
  // With Command held, Caps Lock or Shift may change the letter.
  ["Mod+Z", { key: "z", metaKey: true }],
  ["Mod+Shift+Z", { key: "Z", metaKey: true, shiftKey: true }],
  ["?", { key: "?", shiftKey: true }],
  // The key that ends a composition, as the browser and as React tell it.
  ["", { key: "Enter", isComposing: true }],
  ["", { key: "Escape", nativeEvent: { isComposing: true } }],
])("%s", (name, event) => {
  expect(keyOf({ ...free, ...event })).toBe(name);
});
