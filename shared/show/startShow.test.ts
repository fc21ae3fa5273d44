import { expect, test } from "vitest";
import { fits } from "../rules.ts";
import { restoredRecords } from "./schemas.ts";
import { type CreateShowInput, startShow } from "./startShow.ts";

const request: CreateShowInput = {
  format: "vertical",
  idea: "A door that opens twice",
  style: "noir",
  language: "en",
  targetSec: 75,
};
const start = (members: Partial<CreateShowInput>) => startShow({ ...request, ...members }, "New");

test("a new show takes what its format and its crew give", () => {
  const shows = [
    start({}),
    start({ crew: "express", seasonSize: 5 }),
    start({ format: "film", crew: "bedtime" }),
    start({ format: "series", crew: "festival" }),
  ];
  expect(shows.map((show) => [show.crew?.id, show.resolution, show.seasonSize])).toEqual([
    ["studio", "1080p", 30],
    ["express", "720p", 5],
    ["bedtime", "720p", undefined],
    ["prime-time", "1080p", 8],
  ]);
  expect(shows.every((show) => fits(restoredRecords, { show }))).toBe(true);
});

test("a pasted script is the show's idea, an empty one too", () => {
  expect(start({ script: "INT. HALL" })).toMatchObject({ idea: "INT. HALL", pasted: true });
  expect(start({ script: "" })).toMatchObject({ idea: "", pasted: true });
  expect(start({})).not.toHaveProperty("pasted");
});
