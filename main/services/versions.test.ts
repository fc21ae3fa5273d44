/*
 * Checks the order of versions pair by pair, and which spellings count as equal.
 */
import { expect, test } from "vitest";
import { compareVersions } from "./versions.ts";

test("versions follow each other, the ones before a release first", () => {
  const ordered = [
    "1.2.0-1",
    "1.2.0-alpha",
    "1.2.0-alpha.1",
    "1.2.0-beta.2",
    "1.2.0-beta.11",
    "1.2.0",
    "1.10.0",
    "2.0.0-rc-1",
  ];
  // Each version meets every one in the list, itself included, so both directions are tested:
  // beta.2 against beta.11 gives -1, and the reverse 1.
  for (const [place, version] of ordered.entries()) {
    const signs = ordered.map((other) => Math.sign(compareVersions(version, other)));
    expect(signs).toEqual(ordered.map((_, other) => Math.sign(place - other)));
  }
});

// A missing third number counts as 0, a fourth is dropped, and a part that is no number becomes 0.
test.each([
  ["1.2", "1.2.0"],
  ["1.2.0", "1.2.0.7"],
  ["x", "0.0.0"],
])("%s equals %s", (a, b) => {
  expect(compareVersions(a, b)).toBe(0);
});
