import { expect, test } from "vitest";
import type { Take } from "../records.ts";
import { countedUsd, type MoneyCode, pastItsPrice, takeMoney } from "./money.ts";
import { take } from "./takes.fixture.ts";

const cases: [string, Partial<Take>, MoneyCode, number | null][] = [
  ["running", { status: "running", estimateUsd: 0.004 }, { code: "held", usd: 0.01 }, 0.004],
  ["estimated", { estimateUsd: 0.004 }, { code: "cost", usd: 0.004, estimated: true }, 0.004],
  ["reported", billed(0.0412), { code: "cost", usd: 0.05, estimated: false }, 0.0412],
  ["failed free", { status: "failed", ...billed(0) }, { code: "not_billed" }, null],
  ["failed, no report", { status: "failed", costUsd: 0.3 }, { code: "not_billed" }, null],
  [
    "failed but billed",
    { status: "failed", ...billed(0.02) },
    { code: "cost", usd: 0.02, estimated: false },
    0.02,
  ],
  ["uncertain", { status: "uncertain" }, { code: "may_be_billed", usd: 0.1 }, 0.1],
  [
    "settled as billed",
    { status: "uncertain", ...settled("billed") },
    { code: "billed", usd: 0.1, by: "you" },
    0.1,
  ],
  [
    "settled by nobody",
    { status: "uncertain", settled: "not-billed" },
    { code: "may_be_billed", usd: 0.1 },
    0.1,
  ],
  [
    "settled as not billed",
    { status: "uncertain", ...settled("not-billed") },
    { code: "not_billed", by: "you" },
    null,
  ],
  [
    "overtaken by the bill",
    { status: "uncertain", ...settled("not-billed"), ...billed(0.07) },
    { code: "cost", usd: 0.07, estimated: false, overtaken: true },
    0.07,
  ],
  [
    "overtaken by the take",
    settled("not-billed"),
    { code: "cost", usd: 0.1, estimated: true, overtaken: true },
    0.1,
  ],
];

function billed(costUsd: number): Partial<Take> {
  return { costUsd, costSource: "provider" };
}

function settled(as: "billed" | "not-billed"): Partial<Take> {
  return { settled: as, settledBy: "you" };
}

test.each(cases)("a take's card and its share of the spend: %s", (_, members, money, counted) => {
  expect(takeMoney(take(members))).toEqual(money);
  expect(countedUsd(take(members))).toBe(counted);
});

test("a take is past its price only above the cent that its button showed", () => {
  const quoted = { estimateUsd: 0.042 };
  expect(pastItsPrice(take({ ...quoted, ...billed(0.0501) }))).toEqual({
    billedUsd: 0.06,
    priceUsd: 0.05,
  });
  expect(pastItsPrice(take({ ...quoted, ...billed(0.05) }))).toBeNull();
  expect(pastItsPrice(take({ ...quoted, costUsd: 9, costSource: "estimate" }))).toBeNull();
});
