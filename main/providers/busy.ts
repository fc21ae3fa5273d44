import { Refusal, type RefusalReason } from "./failures.ts";
import type { Fields } from "./fields.ts";
import { refusalReason } from "./refusalReasons.ts";

/** A service takes a request on only later. Nothing was done with it, so that it may go again. */
export class Busy extends Refusal {
  override readonly name = "Busy";
  /** How long the service is to be left alone. */
  readonly waitMs: number;

  constructor(message: string, status: number, waitMs: number, reason?: RefusalReason) {
    super(message, status, { reason });
    this.waitMs = waitMs;
  }
}

const USUAL_MS = 5_000;
const LEAST_MS = 1_000;

/** `told`: seconds, or a date. What does not read counts as the usual time. */
function waitIn(told: string): number {
  const seconds = told.trim() === "" ? Number.NaN : Number(told);
  const ms = Number.isNaN(seconds) ? Date.parse(told) - Date.now() : seconds * 1000;
  return Number.isNaN(ms) ? USUAL_MS : Math.max(ms, LEAST_MS);
}

interface Answered {
  status: number;
  headers: { get(name: string): string | null };
}

/** Of too many requests a service has to say until when: else waiting may not help. */
export function busyIn(
  { status, headers }: Answered,
  answer: Fields,
  message: string,
): Busy | undefined {
  const reason = refusalReason(answer);
  const told = headers.get("retry-after");
  const isTooMany = status === 429 && reason === undefined && told !== null;
  return isTooMany || reason === "creditHeld"
    ? new Busy(message, status, waitIn(told ?? ""), reason)
    : undefined;
}

const PATIENCE_MS = 5 * 60_000;

/**
 * Tells of each failure of a request how long to wait before it goes again, `turns` times as long as the service asks where
 * there is time. Undefined: it does not.
 */
export type Patience = (failure: unknown, turns?: number) => number | undefined;

export function createPatience(now: () => number): Patience {
  let end: number | undefined;
  return (failure, turns = 1) => {
    if (!(failure instanceof Busy)) return undefined;
    end ??= now() + PATIENCE_MS;
    const left = end - now();
    return failure.waitMs <= left ? Math.min(failure.waitMs * turns, left) : undefined;
  };
}
