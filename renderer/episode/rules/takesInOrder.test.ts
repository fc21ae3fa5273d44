/*
 * Checks how a slot's takes are ordered, numbered and left out. Each list is built oldest first,
 * handed over reversed, and flattened to strings such as "landed 1: 2", meaning number 1 in the
 * list for the take with id 2.
 */
import { expect, test } from "vitest";
import type { Take } from "../../../shared/records.ts";
import { landed } from "../../takes/takes.fixture.ts";
import { takesInOrder } from "./takesInOrder.ts";

/** One a day, the oldest first. */
const takes = (...statuses: Take["status"][]): Take[] =>
  statuses.map((status, day) => {
    // The fixture's output is taken off here and put back for a succeeded take alone, so a failed
    // or running take has none.
    const { output, ...take } = landed(`${day + 1}`, {
      status,
      createdAt: `2026-01-0${day + 1}T00:00:00.000Z`,
    });
    return status === "succeeded" && output ? { ...take, output } : take;
  });

/**
 * Reversing in place is fine because each test builds its array anew.
 */
const listed = (all: Take[]): string[] =>
  takesInOrder(all.reverse()).map(
    (one) => `${one.is}${"n" in one ? ` ${one.n}` : ""}: ${one.take.id}`,
  );

test("the takes that landed, then those on their way, then a last one that did not come", () => {
  expect(listed(takes("succeeded", "failed", "running", "failed"))).toEqual([
    "landed 1: 1",
    "running 2: 3",
    "failed: 4",
  ]);
  expect(listed(takes("running", "succeeded", "succeeded", "uncertain"))).toEqual([
    "landed 1: 2",
    "landed 2: 3",
    "running 3: 1",
    "uncertain: 4",
  ]);
  expect(listed(takes("uncertain", "succeeded"))).toEqual(["landed 1: 2"]);
  expect(listed([])).toEqual([]);
});
