import { expect, test } from "vitest";
import { letterboxBar, letterboxOf } from "./formats.ts";

test("only a film in scope has bars, and only where they leave picture to crop", () => {
  expect(letterboxOf({ format: "film" })).toBe(2.39);
  expect(letterboxOf({ format: "film", frame: "full" })).toBeUndefined();
  expect(letterboxOf({ format: "series" })).toBeUndefined();
  expect(letterboxBar(1920, 1080, 2.39)).toBe(138);
  expect(letterboxBar(2560, 1070, 2.39)).toBe(0);
});
