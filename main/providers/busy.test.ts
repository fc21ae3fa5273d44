/*
 * Checks which answers mean that a request may go again and after what wait, then how long the
 * repeats may go on. The table feeds statuses, headers and error bodies to busyIn, while the last
 * test drives createPatience with a clock held in a variable, so that no real time passes.
 */
import { expect, test } from "vitest";
import { Busy, busyIn, createPatience } from "./busy.ts";
import { Refusal } from "./failures.ts";
import type { Fields } from "./fields.ts";

const held = { error: { metadata: { limit_source: "openrouter_in_flight_budget" } } };
const spent = { error: { metadata: { limit_source: "openrouter_credits" } } };

test.each<[status: number, retryAfter: string | null, answer: Fields, waitMs: number | undefined]>([
  [429, "7", {}, 7000],
  [429, "0", {}, 1000],
  [429, "-30", {}, 1000],
  [429, "soon", {}, 5000],
  [429, "", {}, 5000],
  [429, "1e99", {}, 1e102],
  [429, "Thu, 01 Jan 1970 00:00:00 GMT", {}, 1000],
  [429, null, {}, undefined],
  [429, "7", { error: { code: "SetLimitExceeded" } }, undefined],
  [429, "7", { error: { code: "insufficient_quota" } }, undefined],
  [402, "5", held, 5000],
  [402, null, held, 5000],
  [402, "5", spent, undefined],
  [402, "5", {}, undefined],
  [403, "5", {}, undefined],
])("after %i with Retry-After %j and %j", (status, retryAfter, answer, waitMs) => {
  // Null leaves the header out, which differs from an empty one: with status 429 the first gives
  // no wait, the second the usual 5000 ms.
  const headers = new Headers(retryAfter === null ? {} : { "Retry-After": retryAfter });
  expect(busyIn({ status, headers }, answer, "")?.waitMs).toBe(waitMs);
});

test("a date is waited for", () => {
  const headers = new Headers({ "Retry-After": new Date(Date.now() + 60_500).toUTCString() });
  // The header holds whole seconds, so the wait lies somewhat around 60,000 ms; rounding to tens
  // of seconds makes it 6 either way.
  const { waitMs = 0 } = busyIn({ status: 429, headers }, {}, "") ?? {};
  expect(Math.round(waitMs / 10_000)).toBe(6);
});

test("a request goes again for five minutes at most", () => {
  let time = 0;
  const waitAfter = createPatience(() => time);
  const busy = new Busy("", 429, 60_000);
  expect(waitAfter(new Refusal("no", 402))).toBeUndefined();
  expect([1, 3, 9].map((turns) => waitAfter(busy, turns))).toEqual([60_000, 180_000, 300_000]);
  // The five minutes began with the first Busy, at 0. At 240,000 exactly the 60,000 asked for are
  // left, so three turns are cut to one; a millisecond later not even one fits.
  time = 240_000;
  expect(waitAfter(busy, 3)).toBe(60_000);
  time = 240_001;
  expect(waitAfter(busy)).toBeUndefined();
});
