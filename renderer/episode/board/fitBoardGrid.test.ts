import { describe, expect, test } from "vitest";
import { BOARD_GAP, boardCardRules, CAPTION_HEIGHT, fitBoardGrid } from "./fitBoardGrid.ts";

const [vertical, series] = [boardCardRules("vertical"), boardCardRules("series")];

test.each([
  {
    what: "fourteen vertical shots at the window's first size",
    stage: [1124, 770],
    count: 14,
    rules: vertical,
    fit: { columns: 7, width: 150, whole: true, compact: false },
  },
  {
    what: "the same at its smallest: narrow cards with short captions",
    stage: [784, 570],
    count: 14,
    rules: vertical,
    fit: { columns: 7, width: 101, whole: true, compact: true },
  },
  {
    what: "a single shot, no larger than it may be",
    stage: [1000, 900],
    count: 1,
    rules: vertical,
    fit: { columns: 1, width: 280, whole: true, compact: false },
  },
  {
    what: "sixty shots, which scroll",
    stage: [1124, 770],
    count: 60,
    rules: vertical,
    fit: { columns: 7, width: 150, whole: false, compact: false },
  },
  {
    what: "a stage too low for any, and too narrow for full captions",
    stage: [130, 100],
    count: 3,
    rules: vertical,
    fit: { columns: 1, width: 130, whole: false, compact: true },
  },
  {
    what: "wide pictures",
    stage: [1124, 770],
    count: 9,
    rules: series,
    fit: { columns: 3, width: 347, whole: true, compact: false },
  },
  {
    what: "wide pictures in a narrow stage",
    stage: [250, 600],
    count: 4,
    rules: series,
    fit: { columns: 1, width: 250, whole: false, compact: false },
  },
  {
    what: "no shots yet",
    stage: [1124, 770],
    count: 0,
    rules: series,
    fit: { columns: 1, width: 480, whole: true, compact: false },
  },
])("$what", ({ stage: [width = 0, height = 0], count, rules, fit }) => {
  expect(fitBoardGrid(width, height, count, rules)).toEqual(fit);
});

describe("whatever the stage and the board", () => {
  const boards = [vertical, series].flatMap((rules) =>
    [300, 784, 1124, 1600].flatMap((width) =>
      [200, 570, 770, 1200].flatMap((height) =>
        [1, 2, 5, 12, 33].map((count) => ({ width, height, count, rules })),
      ),
    ),
  );

  test("the cards of a row are never wider than the stage", () => {
    for (const { width, height, count, rules } of boards) {
      const fit = fitBoardGrid(width, height, count, rules);
      expect(fit.columns * fit.width + (fit.columns - 1) * BOARD_GAP.across).toBeLessThanOrEqual(
        width,
      );
    }
  });

  test("a board that is called whole needs no scrolling", () => {
    const whole = boards.flatMap(({ width, height, count, rules }) => {
      const fit = fitBoardGrid(width, height, count, rules);
      return fit.whole && !fit.compact ? [{ ...fit, height, count, rules }] : [];
    });
    expect(whole.length).toBeGreaterThan(20);
    for (const { columns, width, height, count, rules } of whole) {
      const rows = Math.ceil(count / columns);
      const card = width * rules.ratio + CAPTION_HEIGHT;
      expect(rows * card + (rows - 1) * BOARD_GAP.down).toBeLessThanOrEqual(height);
    }
  });
});
