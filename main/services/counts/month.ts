/*
 * Condenses one calendar month of takes, productions and journal entries into a flat record of
 * counts and coarse steps, tests such a record against a closed list of rules, and writes it as
 * the JSON text of one message. The condensing reads neither a file nor the clock: what it knows
 * comes in through its input, though times become days by the machine's own time zone. Building,
 * testing and writing do not call each other, so the caller has to run them in that order. The
 * step lists feed both the types and the rules.
 */
import * as v from "valibot";
import type { Language } from "../../../shared/bridge.ts";
import { shownUsd } from "../../../shared/money.ts";
import type { JournalEntry, Production, Take } from "../../../shared/records.ts";
import {
  fits,
  flag,
  listOf,
  matching,
  orNull,
  pick,
  type RulesOf,
  wholeOf,
} from "../../../shared/rules.ts";
import { madeAt } from "../../../shared/takes/dates.ts";
import { shownTakeUsd } from "../../../shared/takes/money.ts";
import { isOwnPicture } from "../../../shared/takes/ownPictures.ts";
import { spendingEntries } from "../spending.ts";
import { isMonth, localDay, monthOf } from "./months.ts";

/** What a month's message says: how the desk was used, in coarse steps and without a word of the creator's. */

export interface MonthProperties {
  schema: 1;
  month: string;
  app_version: string;
  macos_version: string;
  chip: string;
  memory_gb: (typeof MEMORY)[number];
  language: Language;
  takes_image: number;
  takes_video: number;
  takes_voice: number;
  kept: number;
  set_aside: number;
  uncertain: number;
  /** The most used first. */
  models: string[];
  channels: number;
  productions: number;
  /**
   * Two or more in one and the same folder: two folders with one production each leave this false.
   */
  second_production: boolean;
  second_episode: boolean;
  spend_usd: (typeof SPEND)[number];
  weeks_with_kept: number;
  active_days: (typeof ACTIVE_DAYS)[number];
  first_kept_month: string | null;
  /* The service looks up neither the sender's address nor a person. */
  $ip: null;
  $geoip_disable: true;
  $process_person_profile: false;
}

/** A folder as the counts see it. */
export interface CountedFolder {
  /** Its show has a channel. */
  channel: boolean;
  productions: readonly Production[];
  generations: readonly Take[];
  journal: readonly JournalEntry[];
}

export interface AppFacts {
  version: string;
  /** The system's version. */
  macos: string;
  /** The first processor's model. */
  cpu: string;
  memoryBytes: number;
}

export interface MonthInput {
  month: string;
  folders: readonly CountedFolder[];
  /** The days of use. */
  days: readonly string[];
  /** The earliest month in which a take was kept, if any was. */
  firstKept: string | undefined;
  /** The keys of the catalog's models. */
  models: ReadonlySet<string>;
  app: AppFacts & { language: Language };
}

/* Steps */

const MEMORY = ["8", "16", "24", "36", "64", "more"] as const;
const SPEND = ["0", "under_1", "1_to_10", "10_to_50", "50_to_200", "200_or_more"] as const;
const ACTIVE_DAYS = ["0", "1", "2_to_3", "4_to_7", "8_to_14", "15_or_more"] as const;

export function memoryOf(bytes: number): MonthProperties["memory_gb"] {
  // Rounded to whole gigabytes, then raised to the next step: 2 ** 34 bytes give "16", and 18
  // gigabytes give "24".
  const gb = Math.round(bytes / 2 ** 30);
  // Number("more") is NaN, which no comparison meets, so the last step is reached through the
  // fallback: 96 finds nothing and becomes "more".
  return MEMORY.find((most) => gb <= Number(most)) ?? "more";
}

export function spendBucket(usd: number): MonthProperties["spend_usd"] {
  // Written as a negation so that NaN ends here too, along with zero and negative sums.
  if (!(usd > 0)) return "0";
  if (usd < 1) return "under_1";
  if (usd < 10) return "1_to_10";
  if (usd < 50) return "10_to_50";
  return usd < 200 ? "50_to_200" : "200_or_more";
}

function daysBucket(days: number): MonthProperties["active_days"] {
  if (days <= 0) return "0";
  if (days === 1) return "1";
  if (days <= 3) return "2_to_3";
  if (days <= 7) return "4_to_7";
  return days <= 14 ? "8_to_14" : "15_or_more";
}

/** "Apple M2 Max" as "m2_max". */
export function chipOf(processor: string): string {
  // The pattern covers the whole name, so another processor, or an unfamiliar word after the
  // number, leaves model undefined and becomes "other"; none of its text gets through.
  const [, model, size] = /^Apple M(\d{1,2})(?: (Pro|Max|Ultra))?$/.exec(processor.trim()) ?? [];
  if (model === undefined) return "other";
  return size === undefined ? `m${model}` : `m${model}_${size.toLowerCase()}`;
}

export function macosOf(version: string): string {
  // The lookahead refuses to cut a longer number short: "15.1.2" gives "15.1", but "15.123" does
  // not match and ends as "0.0", which the rule for macos_version still accepts.
  const [, major, minor] = /^(\d{1,2})\.(\d{1,2})(?!\d)/.exec(version) ?? [];
  return `${Number(major ?? 0)}.${Number(minor ?? 0)}`;
}

/* A month */

const OTHER_MODEL = "other";
const TOP_MODELS = 10;
const modelKey = matching(/^(?!.*\.\.)[a-z][a-z0-9-]{1,23}:[a-z0-9][a-z0-9_.:/-]{0,119}$/);

const isOwn = (take: Take): boolean => !take.importedFrom && !isOwnPicture(take);
const isKept = ({ verdict }: Take): boolean => verdict === "kept";

/** The earliest month in which a take of the creator's own was kept: the one remembered, or an earlier one. */
export function firstKeptMonth(
  remembered: string | undefined,
  folders: readonly CountedFolder[],
): string | undefined {
  const months = folders
    .flatMap(({ generations }) => generations.filter((take) => isOwn(take) && isKept(take)))
    .map(({ verdictAt = "" }) => monthOf(localDay(verdictAt)));
  // A kept take without a time of verdict comes out of localDay as "0NaN-NaN-NaN", which isMonth
  // drops, as it does an undefined memory. Months of fixed width sort as text in the order of
  // time, and an empty list gives undefined.
  return [remembered, ...months].filter(isMonth).sort()[0];
}

/** The most used first. A model that the catalog does not know may be named by somebody's own words. */
function topModels(takes: readonly Take[], known: ReadonlySet<string>): string[] {
  const uses = new Map<string, number>();
  for (const { provider, model } of takes) {
    const key = `${provider}:${model}`;
    // Both must hold: listed in the catalog and of the expected form. The others share one entry,
    // so "other" can add up to the first place.
    const named = known.has(key) && fits(modelKey, key) ? key : OTHER_MODEL;
    uses.set(named, (uses.get(named) ?? 0) + 1);
  }
  // Equal counts are ordered by name, so the order of the takes does not show. The cut comes after
  // the sorting and counts "other" among the ten, as the rule for models expects.
  return [...uses]
    .sort(([a, ofA], [b, ofB]) => ofB - ofA || a.localeCompare(b, "en"))
    .slice(0, TOP_MODELS)
    .map(([key]) => key);
}

const sum = (amounts: readonly number[]): number => amounts.reduce((all, one) => all + one, 0);

/** What the writer's runs cost that began in the month. */
const runsUsd = (journal: readonly JournalEntry[], isInMonth: (time: string) => boolean): number =>
  sum(
    spendingEntries({ generations: [], journal })
      .filter(({ at }) => isInMonth(at))
      .map(({ countedUsd }) => countedUsd),
  );

/**
 * Making and judging are dated apart: a take made in March and kept in April counts among March's
 * takes and among April's kept ones.
 */
export function monthProps(input: MonthInput): MonthProperties {
  const { month, folders, app } = input;
  const isInMonth = (time: string | undefined): boolean =>
    time !== undefined && monthOf(localDay(time)) === month;

  const takes = folders.flatMap(({ generations }) => generations.filter(isOwn));
  const made = takes.filter((take) => isInMonth(madeAt(take)));
  // Failed takes leave the counts and the models but stay in made, from which the spending is
  // added up.
  const lasting = made.filter(({ status }) => status !== "failed");
  const judged = takes.filter(({ verdict, verdictAt }) => verdict && isInMonth(verdictAt));
  const kept = judged.filter(isKept);
  const keptWeeks = kept.map(({ verdictAt = "" }) => weekOf(localDay(verdictAt)));
  const productions = folders.flatMap((folder) => folder.productions);
  const ofKind = (kind: Take["kind"]): number => lasting.filter((one) => one.kind === kind).length;
  // The runs of all folders are added up first and pass through shownUsd once, whereas each take
  // passes through shownTakeUsd by itself.
  const runs = sum(folders.map(({ journal }) => runsUsd(journal, isInMonth)));

  return {
    schema: 1,
    month,
    app_version: app.version,
    macos_version: macosOf(app.macos),
    chip: chipOf(app.cpu),
    memory_gb: memoryOf(app.memoryBytes),
    language: app.language,
    takes_image: ofKind("image"),
    takes_video: ofKind("video"),
    takes_voice: ofKind("voice"),
    kept: kept.length,
    set_aside: judged.length - kept.length,
    uncertain: lasting.filter(({ status }) => status === "uncertain").length,
    models: topModels(lasting, input.models),
    channels: folders.filter(({ channel }) => channel).length,
    productions: productions.length,
    second_production: folders.some((folder) => folder.productions.length >= 2),
    second_episode: productions.some(
      ({ episode = 1, follows }) => episode >= 2 || Boolean(follows),
    ),
    spend_usd: spendBucket(sum(made.map(shownTakeUsd)) + shownUsd(runs)),
    weeks_with_kept: new Set(keptWeeks).size,
    active_days: daysBucket(new Set(input.days.filter((day) => monthOf(day) === month)).size),
    first_kept_month: input.firstKept ?? null,
    $ip: null,
    $geoip_disable: true,
    $process_person_profile: false,
  };
}

/**
 * Weeks run from the first of the month, not from a weekday: the 1st to the 7th give 0, the 9th
 * gives 1, the 31st gives 4. A month thus has five at most, the upper end of the rule for
 * weeks_with_kept.
 */
const weekOf = (day: string): number => Math.floor((Number(day.slice(-2)) - 1) / 7);

/* What may leave */

const month = matching(/^20\d\d-(0[1-9]|1[0-2])$/);
const count = wholeOf(0, 100_000);

/**
 * The names here are the complete list: validate refuses a property that is not among them and a
 * record that lacks one, so a new field needs its rule at the same time.
 */
const PROPS: RulesOf<MonthProperties> = {
  schema: v.literal(1),
  month,
  app_version: matching(/^\d{1,3}(\.\d{1,3}){2}(-[0-9A-Za-z.]{1,24})?$/),
  macos_version: matching(/^\d{1,2}\.\d{1,2}$/),
  chip: matching(/^(m\d{1,2}(_(pro|max|ultra))?|other)$/),
  memory_gb: pick(MEMORY),
  language: pick(["en", "fr"]),
  takes_image: count,
  takes_video: count,
  takes_voice: count,
  kept: count,
  set_aside: count,
  uncertain: count,
  models: v.pipe(
    listOf(v.union([v.literal(OTHER_MODEL), modelKey]), TOP_MODELS),
    v.check((models) => new Set(models).size === models.length),
  ),
  channels: wholeOf(0, 10_000),
  productions: count,
  second_production: flag,
  second_episode: flag,
  spend_usd: pick(SPEND),
  weeks_with_kept: wholeOf(0, 5),
  active_days: pick(ACTIVE_DAYS),
  first_kept_month: orNull(month),
  $ip: v.null(),
  $geoip_disable: v.literal(true),
  $process_person_profile: v.literal(false),
};

export type Verdict = { ok: true } | { ok: false; reason: string };

/** Whether the properties are those that the counts may hold, and nothing else. */
export function validate(props: object): Verdict {
  // A Map finds no inherited names: a property called "constructor" is unknown here, while a
  // lookup on the plain object would find something.
  const rules = new Map<string, v.GenericSchema>(Object.entries(PROPS));
  for (const [name, value] of Object.entries(props)) {
    const rule = rules.get(name);
    if (!rule) return { ok: false, reason: `unknown_property:${name}` };
    if (!fits(rule, value)) return { ok: false, reason: `invalid_property:${name}` };
  }
  // Comes last, so an unknown or invalid property is reported before a missing one.
  const missing = [...rules.keys()].find((name) => !Object.hasOwn(props, name));
  return missing === undefined
    ? { ok: true }
    : { ok: false, reason: `missing_property:${missing}` };
}

/* The message */

export interface MonthEvent {
  /** The service's project key. */
  key: string;
  uuid: string;
  installId: string;
  props: MonthProperties;
}

/** The exact bytes of the month's message, as a batch of the service's capture interface. */
export const messageOf = ({ key, uuid, installId, props }: MonthEvent): string =>
  JSON.stringify(
    {
      api_key: key,
      historical_migration: false,
      batch: [
        {
          event: "mivo_month",
          uuid,
          // The time of the sending is nobody's business.
          timestamp: `${props.month}-15T12:00:00.000Z`,
          distinct_id: installId,
          properties: props,
        },
      ],
    },
    null,
    2,
  );
