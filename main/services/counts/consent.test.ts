/*
 * Walks a consent through yes, no, preview and fresh ids, and reads back stored values that were
 * tampered with. Each step feeds its result into the next, so ids, generation and starting month
 * are checked as a chain.
 */
import { expect, test } from "vitest";
import { choose, NO_CONSENT, offered, readConsent, rotate, type StatsConsent } from "./consent.ts";

/**
 * Only a single digit gives the 36 characters that readConsent accepts as an id.
 */
const id = (n: number) => `${n}0000000-0000-4000-8000-000000000000`;
const newId = () => id(9);
const yes = (consent: StatsConsent) => choose(consent, { on: true }, "2026-03", newId);
const no = (consent: StatsConsent) => choose(consent, { on: false }, "2026-03", newId);

test("a yes takes the id that was shown, and a later one begins anew", () => {
  const first = yes(offered(NO_CONSENT, () => id(1)));
  expect(first).toEqual({
    ...NO_CONSENT,
    answered: true,
    on: true,
    installId: id(1),
    generation: 2,
    since: "2026-03",
  });
  expect(offered(first, newId)).toBe(first);
  // A repeated yes changes the mode alone: the month passed is July, yet since stays in March and
  // the generation stays 2.
  const auto = choose(first, { on: true, mode: "auto" }, "2026-07", newId);
  expect(auto).toEqual({ ...first, mode: "auto" });
  const off = no(auto);
  expect(off).toMatchObject({ on: false, installId: null, since: null, generation: 3 });
  expect([off.retiredIds, off.mode]).toEqual([[id(1)], "auto"]);
  expect(yes(off)).toMatchObject({ installId: id(9), generation: 4, since: "2026-03" });
  expect(no(NO_CONSENT)).toEqual({ ...NO_CONSENT, answered: true });
});

test("the last five ids are remembered, each once", () => {
  let next = 1;
  let consent: StatsConsent = { ...yes(NO_CONSENT), installId: id(0) };
  // Six turns retire the ids 0 to 5 and leave 6 in use; the limit of five then drops 0, the
  // oldest.
  for (let turns = 0; turns < 6; turns++) consent = rotate(consent, () => id(next++));
  expect(consent.retiredIds).toEqual([1, 2, 3, 4, 5].map(id));
  // Retiring an id that is already listed moves it to the end instead of doubling it.
  expect(no({ ...consent, installId: id(2) }).retiredIds).toEqual([1, 3, 4, 5, 2].map(id));
});

test("what was edited by hand reads as a yes only when it is one", () => {
  const on = yes(NO_CONSENT);
  expect(readConsent(JSON.parse(JSON.stringify(on)))).toEqual(on);
  const off = { ...on, on: false, installId: null, since: null };
  expect(readConsent({ ...on, installId: "Ada's Mac" })).toEqual(off);
  expect(readConsent({ ...on, on: 1 })).toEqual(off);
  expect(readConsent({ generation: 0, mode: "always", retiredIds: [7, id(1)] })).toEqual({
    ...NO_CONSENT,
    retiredIds: [id(1)],
  });
  expect(readConsent("yes")).toEqual(NO_CONSENT);
});
