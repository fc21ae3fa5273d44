/*
 * Runs roleModels against the fixture catalog and effectiveRoutes against plain strings, so
 * expected lists depend on the fixture's models and their order. Limits must match exactly, while
 * fields left out of an expected object, such as label, go unchecked.
 */
import { expect, test } from "vitest";
import { catalog, IMAGE, SILENT, SPOKEN, WRITER } from "./crews.fixture.ts";
import { effectiveRoutes, roleModels } from "./roles.ts";

const HD = { format: "film", resolution: "1080p" } as const;

test.each([
  ["text", [{ key: WRITER, limits: [] }]],
  [
    "references",
    [
      { key: IMAGE, unitUsd: 0.04, limits: [] },
      { key: "openrouter:maker/few", limits: ["references"] },
    ],
  ],
  [
    "wides",
    [
      { key: SPOKEN, unitUsd: 0.5, limits: ["scaled"], largest: "720p" },
      { key: SILENT, limits: ["silent", "scaled", "floor"], floorSec: 4 },
      { key: "openrouter:heygen/heygen-video-1", unitUsd: 1, limits: [] },
    ],
  ],
  ["lines", [{ key: SPOKEN }, { key: "openrouter:heygen/heygen-video-1" }]],
] as const)("the models that may take %s", (role, expected) => {
  const models = roleModels(catalog, role, HD, true);
  expect(models).toMatchObject(expected);
  expect(models).toHaveLength(expected.length);
});

test("a role without a model of its own takes the one it falls to, under the show's choices", () => {
  const models = { text: "t", image: "i", references: null, video: "v", lines: "l" };
  expect(effectiveRoutes(models)).toEqual({
    text: "t",
    image: "i",
    references: "i",
    video: "v",
    lines: "l",
    wides: "v",
  });
  // A show's choice beats even a role's own model: "r" and "l" give way to "I" and "V". Only text,
  // which has no override here, keeps the crew's "t".
  expect(effectiveRoutes({ ...models, references: "r" }, { image: "I", video: "V" })).toEqual({
    text: "t",
    image: "I",
    references: "I",
    video: "V",
    lines: "V",
    wides: "V",
  });
});
