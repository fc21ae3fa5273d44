/*
 * Reads one line of the renderer's output as JSON and lets it through only if it fits the rule for
 * its type. Callers can then rely on the members and their ranges.
 */
import * as v from "valibot";
import type { CutEvent } from "../../shared/cut/events.ts";
import {
  amount,
  amountOf,
  fits,
  flag,
  ifGiven,
  open,
  orNull,
  type Rule,
} from "../../shared/rules.ts";
import { isRecord } from "../../shared/values.ts";

const words = v.pipe(v.string(), v.minLength(1));
const pixels = v.pipe(amount, v.gtValue(0));

/**
 * A Map finds only the names put into it, so a type such as "constructor" has no rule.
 */
const EVENTS = new Map<unknown, Rule>([
  ["progress", open({ done: amountOf(0, 1) })],
  ["done", open({ out: words, durationSec: amount })],
  ["error", open({ message: words, diskFull: ifGiven(flag) })],
  [
    "probe",
    open({
      durationSec: amount,
      hasAudio: flag,
      hasVideo: flag,
      width: orNull(pixels),
      height: orNull(pixels),
    }),
  ],
]);

function isCutEvent(value: unknown): value is CutEvent {
  const rule = isRecord(value) ? EVENTS.get(value.type) : undefined;
  return rule !== undefined && fits(rule, value);
}

/** Reads a line of what the cut renderer answers. */
export function parseCutLine(line: string): CutEvent {
  // Broken JSON throws its own error here, before the event is checked.
  const event: unknown = JSON.parse(line);
  if (isCutEvent(event)) return event;
  throw new Error("Invalid mivo-cut event");
}
