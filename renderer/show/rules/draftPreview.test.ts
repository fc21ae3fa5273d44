import { expect, test } from "vitest";
import { episodeDraftPreview, showDraftPreview } from "./draftPreview.ts";

const SHOW = JSON.stringify({
  title: 'The "last" boat',
  logline: "She counts.",
  cast: [{ name: "Ines", role: "clerk" }, { name: " " }],
  plan: [
    { n: 1, title: "Twelve on", place: { name: "The quay" } },
    { n: 2, title: "Warm" },
  ],
  places: [{ name: "The booth" }],
});

test.each([
  ["nothing yet", "", {}],
  ["within its title", '{"title": "The \\"la', {}],
  ["its plan begun", '{"title":"Boat","plan":[{"title":"Twe', { title: "Boat", at: "plan" }],
  [
    "whole, with the cast first",
    SHOW,
    {
      title: 'The "last" boat',
      logline: "She counts.",
      beats: ["Twelve on", "Warm"],
      cast: ["Ines"],
      places: ["The booth"],
      at: "places",
    },
  ],
  [
    "with an escape that JSON has not",
    String.raw`{"title" : "C:\new\xy"`,
    { title: String.raw`C:\new\xy` },
  ],
])("a show's answer, %s", (_, text, read) => {
  const nothing = {
    title: undefined,
    logline: undefined,
    beats: [],
    cast: [],
    places: [],
    at: undefined,
  };
  expect(showDraftPreview(text)).toEqual({ ...nothing, ...read });
});

test("an episode's answer counts the shots that are told", () => {
  const text =
    '{"title":"Warm","shots":[{"description":"A seat."},{"description":"A hand.","title":"no"},{"descr';
  expect(episodeDraftPreview(text)).toEqual({ title: "Warm", shots: 2, last: "A hand." });
  expect(episodeDraftPreview('{"description":"no shot"')).toMatchObject({ shots: 0 });
});
