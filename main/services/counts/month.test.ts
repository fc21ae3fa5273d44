import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RUNWARE_MODELS } from "../../../shared/catalog/entries.ts";
import type { JournalEntry, Production, Take } from "../../../shared/records.ts";
import { take } from "../../../shared/takes/takes.fixture.ts";
import { leaks } from "./leaks.ts";
import {
  type CountedFolder,
  chipOf,
  firstKeptMonth,
  macosOf,
  memoryOf,
  messageOf,
  monthProps,
  spendBucket,
  validate,
} from "./month.ts";
import { monthsBetween, nextMonth } from "./months.ts";

/** The last evening of March west of Greenwich. */
const LATE_MARCH = "2026-04-01T02:00:00.000Z";
const APRIL = "2026-04-01T12:00:00.000Z";

beforeEach(() => void vi.stubEnv("TZ", "America/New_York"));
afterEach(() => void vi.unstubAllEnvs());

const folder = (generations: Take[], more: Partial<CountedFolder> = {}): CountedFolder => ({
  channel: true,
  productions: [],
  generations,
  journal: [],
  ...more,
});

const march = (folders: CountedFolder[], models = ["openrouter:maker/model"]) =>
  monthProps({
    month: "2026-03",
    folders,
    days: ["2026-02-28", "2026-03-01", "2026-03-02"],
    firstKept: undefined,
    models: new Set(models),
    app: {
      version: "1.4.0",
      macos: "15.1.1",
      cpu: "Apple M2 Max",
      memoryBytes: 17.2 * 2 ** 30,
      language: "fr",
    },
  });

const made = (members: Partial<Take> = {}): Take => take({ createdAt: LATE_MARCH, ...members });
const judged = (verdict: string, verdictAt: string, more: Partial<Take> = {}): Take =>
  take({ verdict, verdictAt, ...more });

test("the creator's own takes count in the month of their own calendar", () => {
  const importedFrom = { folderId: "prj_1", at: LATE_MARCH };
  const folders = [
    folder([
      // Its folder has takes of a Mac whose clock is ahead.
      made({ createdAt: "2031-01-01T12:00:00.000Z", finishedAt: LATE_MARCH }),
      made({ kind: "video", status: "uncertain" }),
      made({ kind: "music" }),
      made({ kind: "voice", status: "failed", costUsd: 0.5, costSource: "provider" }),
      take({ createdAt: APRIL }),
      made({ importedFrom }),
      made({ origin: "own" }),
    ]),
    folder(
      [
        judged("kept", "2026-03-07T12:00:00.000Z"),
        judged("kept", "2026-03-08T12:00:00.000Z"),
        judged("aside", LATE_MARCH),
        judged("kept", APRIL),
        judged("kept", LATE_MARCH, { importedFrom }),
      ],
      { channel: false, productions: [{ follows: "prod_1" }, {}] as Production[] },
    ),
  ];
  const props = march(folders);
  expect(props).toEqual({
    schema: 1,
    month: "2026-03",
    app_version: "1.4.0",
    macos_version: "15.1",
    chip: "m2_max",
    memory_gb: "24",
    language: "fr",
    takes_image: 1,
    takes_video: 1,
    takes_voice: 0,
    kept: 2,
    set_aside: 1,
    uncertain: 1,
    models: ["openrouter:maker/model"],
    channels: 1,
    productions: 2,
    second_production: true,
    second_episode: true,
    spend_usd: "under_1",
    weeks_with_kept: 2,
    active_days: "2_to_3",
    first_kept_month: null,
    $ip: null,
    $geoip_disable: true,
    $process_person_profile: false,
  });
  expect(validate(props)).toEqual({ ok: true });
  expect(firstKeptMonth(undefined, folders)).toBe("2026-03");
  expect(firstKeptMonth("2025-12", folders)).toBe("2025-12");
  expect(firstKeptMonth(undefined, folders.slice(0, 1))).toBeUndefined();
});

test("the ten most used models are named, and none that the catalog or the counts can't name", () => {
  const using = (model: string, times = 1, provider: Take["provider"] = "openrouter") =>
    Array.from({ length: times }, () => made({ model, provider }));
  const letters = [..."kjihgfedcba"];
  const known = letters.map((id) => `openrouter:${id}`);
  const tied = march([folder(letters.flatMap((id) => using(id)))], known);
  expect(tied.models).toEqual([..."abcdefghij"].map((id) => `openrouter:${id}`));

  // Their keys have an "@", as addresses do.
  const listed = RUNWARE_MODELS.flatMap(({ id }) => using(id, 1, "runware"));
  const takes = [...using("b", 2), ...using("my/own-model"), ...listed];
  const props = march([folder(takes)], [...known, ...RUNWARE_MODELS.map(({ key }) => key)]);
  expect(props.models).toEqual(["other", "openrouter:b"]);
  expect(validate(props)).toEqual({ ok: true });
});

test("a run counts what its last line says, in the month in which it began", () => {
  const line = (runId: string, at: string, usd: Partial<JournalEntry>): JournalEntry => ({
    runId,
    at,
    provider: "openrouter",
    model: "m",
    task: "episode",
    estimateUsd: 60,
    ...usd,
  });
  const journal = [
    line("run_1", LATE_MARCH, { reservation: true }),
    line("run_1", APRIL, { costUsd: 2 }),
    line("run_2", APRIL, {}),
  ];
  expect(march([folder([], { journal })]).spend_usd).toBe("1_to_10");
});

test.each([
  [0, "0"],
  [Number.NaN, "0"],
  [0.004, "under_1"],
  [1, "1_to_10"],
  [10, "10_to_50"],
  [199.99, "50_to_200"],
  [200, "200_or_more"],
])("%f dollars", (usd, bucket) => {
  expect(spendBucket(usd)).toBe(bucket);
});

test("machines are told by their kind", () => {
  expect(["Apple M3", "Apple M12 Ultra", "Intel(R) Core(TM) i7"].map(chipOf)).toEqual([
    "m3",
    "m12_ultra",
    "other",
  ]);
  expect(["15.1", "26.04.1", "", "12"].map(macosOf)).toEqual(["15.1", "26.4", "0.0", "0.0"]);
  expect([8.4, 64, 65].map((gb) => memoryOf(gb * 2 ** 30))).toEqual(["8", "64", "more"]);
});

test("nothing but the known properties passes", () => {
  const props = march([]);
  const { chip, ...without } = props;
  expect(chip).toBe("m2_max");
  expect(validate(without)).toEqual({ ok: false, reason: "missing_property:chip" });
  expect(validate({ ...without, title: "Rain" })).toEqual({
    ok: false,
    reason: "unknown_property:title",
  });
  for (const wrong of [{ models: ["other", "other"] }, { models: ["a:b/../c"] }, { kept: 0.5 }]) {
    const [name] = Object.keys(wrong);
    const reason = `invalid_property:${name}`;
    expect(validate({ ...props, ...wrong })).toEqual({ ok: false, reason });
  }
});

test("the message is one event without a time of its own", () => {
  const props = march([]);
  const body = messageOf({ key: "phc_1", uuid: "u", installId: "i", props });
  const event = { event: "mivo_month", uuid: "u", timestamp: "2026-03-15T12:00:00.000Z" };
  const batch = [{ ...event, distinct_id: "i", properties: props }];
  const message = { api_key: "phc_1", historical_migration: false, batch };
  expect(body).toBe(JSON.stringify(message, null, 2));
  expect(leaks(body, { paths: [], secrets: [] })).toEqual([]);
});

test("months follow each other across the years", () => {
  expect(monthsBetween("2025-11", "2026-02")).toEqual(["2025-11", "2025-12", "2026-01"]);
  expect(monthsBetween("2026-02", "2026-02")).toEqual([]);
  expect(monthsBetween("0000-01", "2026-02")).toHaveLength(240);
  expect(nextMonth("2025-12")).toBe("2026-01");
});
