/*
 * Pins how bytes are counted, where a text is cut, how many of each a show is expected to hold,
 * and what an answer keeps under those limits. The last group puts one oversized answer through a
 * season's and a film's measures, because the two cut it differently.
 */
import { describe, expect, test } from "vitest";
import type { ShowAnswer } from "../answers.ts";
import { clipTo, heldToMeasures, planMeasures, promptBytes } from "./measures.ts";

test("bytes are counted as a prompt writes them", () => {
  // In order: é takes 2 bytes, the quote, backslash and line break 2 each with their escapes, the
  // control character 6, the ellipsis 3, the emoji 4, and the lone surrogate 6 as an escape.
  expect(promptBytes('é"\\\n\u0001…😀\ud800')).toBe(2 + 2 + 2 + 2 + 6 + 3 + 4 + 6);
});

test.each([
  ["within its budget", "seven words", 11, "seven words"],
  ["at a word's end", "seven words", 8, "seven…"],
  ["without its partial last word", "seven words", 10, "seven…"],
  ["inside its only word", "unbreakable", 8, "unbre…"],
  ["between two-byte letters", "ééééé", 8, "éé…"],
  [
    "between kanji, whatever blank came long before",
    "身長 180センチの男。黒髪。",
    28,
    "身長 180センチの男…",
  ],
  ["at a Korean word's end", "키가 큰 남자", 14, "키가 큰…"],
])("a text is cut %s", (_, text, bytes, cut) => {
  // The ellipsis takes 3 of the bytes. With 10, 7 are left for "seven w", whose broken last word
  // goes; with 8, "seven" fits exactly and a blank follows, so it stays.
  expect(clipTo(text, bytes)).toBe(cut);
});

const season = { format: "vertical", targetSec: 75 } as const;
const film = { format: "film", targetSec: 120 } as const;

test.each([
  [season, { beats: 30, plants: 0, cast: 10, places: 8 }],
  [{ ...season, seasonSize: 12 }, { beats: 12 }],
  [film, { beats: 2, plants: 8, cast: 6, places: 5 }],
  [
    { ...film, targetSec: 900 },
    { beats: 18, cast: 8, places: 6 },
  ],
  [
    { ...film, pasted: true },
    { beats: 6, cast: 12, places: 12 },
  ],
  [{ ...film, targetSec: 900, pasted: true }, { beats: 44 }],
])("a show %o is expected to hold at most %o", (show, counts) => {
  // The 44 comes from the story's length: twice the 18 scenes would be only 36.
  expect(planMeasures(show)).toMatchObject(counts);
});

describe("an answer held to its show's measures", () => {
  const long = "word ".repeat(100);
  const answer: ShowAnswer = {
    title: "Title",
    logline: "Logline",
    plan: Array.from({ length: 40 }, (_, i) => ({
      n: i + 7,
      title: "Beat",
      summary: "What happens",
      hook: "A hook",
      seconds: [0.04, 12.36, 20000][i] ?? 1,
      place: "The Quay",
      light: "dusk",
    })),
    film: { pitch: long.repeat(2), plants: [{ plant: long, payoff: "paid" }] },
    cast: [{ name: "Mara", role: "", look: "", personality: "", voiceHint: long }],
    places: [],
  };

  test("a season keeps its number of episodes, without a film's members", () => {
    const held = heldToMeasures(answer, planMeasures(season), false);
    expect(held.plan).toHaveLength(30);
    // The beat came in as number 36 and is numbered anew by its place.
    expect(held.plan[29]).toEqual({
      n: 30,
      title: "Beat",
      summary: "What happens",
      hook: "A hook",
    });
    expect(held).not.toHaveProperty("film");
    expect(promptBytes(held.cast[0]?.voiceHint ?? "")).toBeLessThanOrEqual(300);
  });

  test("a film keeps every scene, its seconds within bounds, and its design", () => {
    // All 40 scenes stay though this film is expected to hold 2; only a season's plan is sliced.
    const held = heldToMeasures(answer, planMeasures(film), true);
    // 0.04 is raised to the least, 0.1, and 20000 lowered to `SECONDS_MAX`.
    expect(held.plan.map(({ seconds }) => seconds).slice(0, 4)).toEqual([0.1, 12.4, 9999.9, 1]);
    expect(held.plan[39]).toEqual({
      n: 40,
      title: "Beat",
      summary: "What happens",
      seconds: 1,
      place: "The Quay",
      light: "dusk",
    });
    expect(promptBytes(held.film?.pitch ?? "")).toBeLessThanOrEqual(600);
    expect(promptBytes(held.film?.plants?.[0]?.plant ?? "")).toBeLessThanOrEqual(400);
  });
});
