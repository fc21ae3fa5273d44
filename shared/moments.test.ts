import { expect, test } from "vitest";
import { sinceWords } from "./moments.ts";

// Local times: which day it was is the creator's to say.
const now = new Date(2026, 2, 14, 9, 30);
const at = (...[day, hour, minute]: [number, number, number]) =>
  new Date(2026, 2, day, hour, minute).toISOString();

// Which blank stands before "AM" depends on the release of the language data.
const words = (...told: Parameters<typeof sinceWords>) => sinceWords(...told).replace(/\s/g, " ");

test.each([
  [at(14, 0, 5), "12:05 AM", "00:05"],
  [at(13, 23, 59), "Fri, Mar 13, 11:59 PM", "le ven. 13 mars, 23:59"],
  [at(1, 10, 0), "Sun, Mar 1, 10:00 AM", "le dim. 1er mars, 10:00"],
  ["some time ago", "some time ago", "some time ago"],
])("%s", (iso, english, french) => {
  expect([words(iso, now, "en"), words(iso, now, "fr")]).toEqual([english, french]);
});
