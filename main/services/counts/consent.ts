import { STATS_MODES, type StatsChoice, type StatsMode } from "../../../shared/counts.ts";
import { isRecord } from "../../../shared/values.ts";
import { isMonth } from "./months.ts";

/** The creator's word on the monthly usage counts, and the ids under which they are sent. */

export interface StatsConsent {
  /** The creator has said yes or no at least once. */
  answered: boolean;
  on: boolean;
  mode: StatsMode;
  /** Only while on. */
  installId: string | null;
  /** Shown in a preview before any yes. */
  offeredId: string | null;
  /** The oldest first. */
  retiredIds: string[];
  /** Numbers the times between two changes of mind: what was built in one never leaves in another. */
  generation: number;
  /** The month from which counts are kept; only while on. */
  since: string | null;
}

export const NO_CONSENT: StatsConsent = {
  answered: false,
  on: false,
  mode: "ask",
  installId: null,
  offeredId: null,
  retiredIds: [],
  generation: 1,
  since: null,
};

const RETIRED_MAX = 5;

type NewId = () => string;

const isId = (value: unknown): value is string =>
  typeof value === "string" && /^[0-9a-f-]{36}$/.test(value);

/** Nothing but a clear yes reads as one. */
export function readConsent(value: unknown): StatsConsent {
  if (!isRecord(value)) return NO_CONSENT;
  const { installId, offeredId, retiredIds, generation, since } = value;
  const on = value.on === true && isId(installId);
  return {
    answered: value.answered === true,
    on,
    mode: STATS_MODES.find((mode) => mode === value.mode) ?? "ask",
    installId: on ? installId : null,
    offeredId: !on && isId(offeredId) ? offeredId : null,
    retiredIds: Array.isArray(retiredIds) ? retiredIds.filter(isId).slice(-RETIRED_MAX) : [],
    generation:
      typeof generation === "number" && Number.isSafeInteger(generation) && generation >= 1
        ? generation
        : 1,
    since: on && isMonth(since) ? since : null,
  };
}

const retire = (ids: readonly string[], id: string | null): string[] =>
  id === null ? [...ids] : [...ids.filter((one) => one !== id), id].slice(-RETIRED_MAX);

/** The consent after a yes or a no. */
export function choose(
  consent: StatsConsent,
  choice: Pick<StatsChoice, "on" | "mode">,
  month: string,
  newId: NewId,
): StatsConsent {
  const { on, installId, offeredId, retiredIds, generation, since } = consent;
  const answered = { ...consent, answered: true, on: choice.on, offeredId: null };
  // A yes that is given again goes on with what it began.
  const changed = on === choice.on ? generation : generation + 1;
  return choice.on
    ? {
        ...answered,
        mode: choice.mode ?? consent.mode,
        installId: installId ?? offeredId ?? newId(),
        generation: changed,
        since: on ? since : month,
      }
    : {
        ...answered,
        installId: null,
        retiredIds: retire(retiredIds, installId),
        generation: changed,
        since: null,
      };
}

/** The consent with an id for a preview. */
export const offered = (consent: StatsConsent, newId: NewId): StatsConsent =>
  consent.installId === null && consent.offeredId === null
    ? { ...consent, offeredId: newId() }
    : consent;

/** The consent under a fresh id. */
export const rotate = (consent: StatsConsent, newId: NewId): StatsConsent => ({
  ...consent,
  installId: newId(),
  retiredIds: retire(consent.retiredIds, consent.installId),
  generation: consent.generation + 1,
});
