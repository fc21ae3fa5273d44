/*
 * Drives the whole service of the counts against a local mock server, with real files in a
 * temporary folder and a clock that the tests set. Several desks may be started on the same folder
 * within one test: each later one stands for a new start and knows what the earlier ones saved.
 * Nothing moves on by itself, since setting the clock fires no timer; a test calls tick to have
 * months built and flush to wait for the sending. The mock's list of requests is the evidence of
 * what left.
 */
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setImmediate as nextTurn } from "node:timers/promises";
import {
  afterAll,
  afterEach,
  beforeAll,
  beforeEach,
  expect,
  onTestFinished,
  test,
  vi,
} from "vitest";
import { type Mock, startMock } from "../../../mock/server.ts";
import type { StatsChoice } from "../../../shared/counts.ts";
import type { CountedFacts } from "./folders.ts";
import { createStats, type Stats, type StatsDeps } from "./service.ts";

let mock: Mock;
let dir: string;

beforeAll(async () => {
  mock = await startMock();
});
afterAll(() => mock.close());
// The time has no zone and is therefore local: it is the 10th of March wherever the tests run.
// setImmediate is not among the faked functions, so nextTurn still lets real network work go on.
beforeEach(() => {
  // The desk looks by itself after seconds, which a slow machine takes for a test.
  vi.useFakeTimers({
    toFake: ["Date", "setTimeout", "clearTimeout", "setInterval", "clearInterval"],
    now: Date.parse("2026-03-10T12:00:00"),
  });
  dir = mkdtempSync(join(tmpdir(), "mivo-counts-"));
});
afterEach(() => {
  vi.useRealTimers();
  rmSync(dir, { recursive: true, force: true });
  // The one server serves all tests, so its requests are emptied here, or the next test would
  // count them as its own.
  mock.requests.length = 0;
});

const NOTHING: CountedFacts = { folders: [], known: { paths: [], secrets: [] }, missing: [] };
const publish = vi.fn<StatsDeps["publish"]>();

/** The desk of this profile, as after a start. */
function start(deps: Partial<StatsDeps> = {}): Stats {
  const stats = createStats({
    dir,
    clock: Date.now,
    clockFixed: false,
    destination: { url: `${mock.origin}/counts/batch/`, key: "phc_1", to: "local" },
    app: { version: "1.4.0", macos: "15.1", cpu: "Apple M2", memoryBytes: 2 ** 34 },
    language: () => "en",
    models: () => new Set(),
    facts: () => NOTHING,
    publish,
    ...deps,
  });
  stats.start();
  onTestFinished(stats.stop);
  return stats;
}

const YES: StatsChoice = { on: true, source: "card" };
const NO: StatsChoice = { on: false, source: "connections" };
const AUTO: StatsChoice = { ...YES, mode: "auto" };

const on = (day: string) => void vi.setSystemTime(Date.parse(`${day}T12:00:00`));

/** A desk whose March waits for the creator's look. */
function withMarch(choice = YES, deps: Partial<StatsDeps> = {}): Stats {
  // The first desk says yes on the 10th of March, which becomes that month's single active day.
  // The second opens in April, when March is over and its tick can build it.
  start(deps).choose(choice);
  on("2026-04-05");
  const stats = start(deps);
  stats.tick();
  return stats;
}

/**
 * messageOf indents by two spaces; written the same way, the parsed body can be compared with the
 * shown text, character by character.
 */
const sent = () => mock.requests.map(({ body }) => JSON.stringify(body, null, 2));
const outcomes = (stats: Stats) => stats.view().receipts.map(({ outcome }) => outcome);

/** The next saving finds no room. */
const fillDisk = () => mkdirSync(join(dir, `state.json.${process.pid}.tmp`));

test("a month leaves once the creator has looked at it: exactly the bytes that were shown, once", async () => {
  const stats = withMarch();
  const { waiting, installId } = stats.view();
  expect(waiting?.month).toBe("2026-03");
  const id = waiting?.id ?? "";
  const shown = stats.bytes(id);
  expect(JSON.parse(shown?.body ?? "")).toMatchObject({
    api_key: "phc_1",
    batch: [
      { uuid: id, distinct_id: installId, properties: { month: "2026-03", active_days: "1" } },
    ],
  });
  expect(await stats.flush()).toEqual({ sent: 0 });
  expect(sent()).toEqual([]);

  stats.review(id, true);
  stats.review(id, true);
  expect(stats.view().waiting).toBeNull();
  await stats.flush();
  expect(sent()).toEqual([shown?.body]);
  // A string's length equals its bytes only while the message is plain ASCII, as this one is.
  expect(mock.requests[0]?.headers["content-length"]).toBe(String(shown?.body.length));
  expect(publish.mock.lastCall?.[0]).toEqual(stats.view());
  expect(outcomes(stats)).toEqual(["accepted"]);

  // The receipt on disk keeps the body, so a new start can still show the month, and its tick does
  // not build it again.
  const again = start();
  again.tick();
  expect([again.bytes(id), again.queued()]).toEqual([shown, 0]);
});

test("a month that the creator holds back is never built again", async () => {
  const stats = withMarch();
  stats.review(stats.view().waiting?.id ?? "", false);
  stats.tick();
  await stats.flush();
  expect([stats.view().waiting, stats.queued(), sent()]).toEqual([null, 0, []]);
});

test("a month that nobody confirmed is sent again, as the same one, after a while", async () => {
  mock.script("counts", "month", { ends: "reset-after" }, 2);
  const stats = withMarch(AUTO);
  await stats.flush();
  expect(outcomes(stats)).toEqual(["unanswered"]);
  // A minute, then two, each by a quarter more or less.
  for (const [seconds, tries] of [
    [44, 1],
    [32, 2],
    [89, 2],
    [62, 3],
  ] as const) {
    // The first wait is 45 to 75 seconds, the second 90 to 150. So 44 is too early and 44 + 32 =
    // 76 is late enough; then 89 is too early and 89 + 62 = 151 is late enough, whatever the
    // random part.
    vi.setSystemTime(Date.now() + seconds * 1000);
    await stats.flush();
    expect(sent()).toHaveLength(tries);
  }
  expect(outcomes(stats)).toEqual(["accepted"]);
  expect(new Set(sent()).size).toBe(1);
});

test("a month that the service refuses is not sent again", async () => {
  mock.script("counts", "month", { status: 400 });
  const stats = withMarch(AUTO);
  await stats.flush();
  expect([outcomes(stats), stats.queued()]).toEqual([["refused"], 0]);
});

test("a no withdraws also the month that is on its way", async () => {
  mock.script("counts", "month", { ends: "silent" });
  const stats = withMarch(AUTO);
  // A poll would have the clock go on.
  while (mock.requests.length === 0) await nextTurn();
  // The sending is already under way, so this joins it instead of starting another, and its
  // promise tells when the first one ends.
  const ended = stats.flush();
  const { installId } = stats.view();
  expect(stats.choose(NO)).toMatchObject({ on: false, installId: null, retiredIds: [installId] });
  expect(await ended).toEqual({ sent: 0 });
  // The no takes the month out of the queue and aborts the request. When send then gets its
  // answer, the row is gone, so it neither overwrites "dropped" nor plans another try.
  expect([outcomes(stats), stats.queued()]).toEqual([["dropped"], 0]);
  expect(await start().flush()).toEqual({ sent: 0, why: "off" });
});

test("a no that can't be saved changes nothing, and holds every month back until one can", async () => {
  const stats = withMarch();
  const before = stats.view();
  // Spoils one saving only: the choose(NO) further down goes through without any clearing up.
  fillDisk();
  expect(() => stats.choose(NO)).toThrow("stats_not_saved");
  expect(stats.view()).toEqual(before);
  stats.review(before.waiting?.id ?? "", true);
  expect(await stats.flush()).toEqual({ sent: 0, why: "unsaved" });
  on("2026-04-06");
  // Another day is counted, but the no is still not saved, so the hold has to outlast this.
  stats.used();
  expect(stats.view().days).toBe(before.days + 1);
  expect(await stats.flush()).toEqual({ sent: 0, why: "unsaved" });
  stats.choose(NO);
  expect([stats.queued(), sent()]).toEqual([0, []]);
});

test("a month whose building can't be saved is built the next time", () => {
  start().choose(YES);
  on("2026-04-05");
  const stats = start();
  fillDisk();
  stats.tick();
  expect(stats.queued()).toBe(0);
  // The failed attempt must not have marked March as built, or this tick would pass it over.
  stats.tick();
  expect(stats.view().waiting?.month).toBe("2026-03");
});

test("months that wait leave when none is to be shown any more, and not before", async () => {
  const stats = withMarch();
  stats.setMode("auto");
  await stats.flush();
  expect(sent()).toHaveLength(1);
  on("2026-05-02");
  // Back to asking before April is built: April has to wait, and the number sent stays at one.
  stats.setMode("ask");
  stats.tick();
  await stats.flush();
  expect([stats.view().waiting?.month, sent().length]).toEqual(["2026-04", 1]);
});

test.each<[string, (stats: Stats) => void]>([
  ["the mode", (stats) => stats.setMode("ask")],
  ["another yes", (stats) => stats.choose({ ...YES, mode: "ask" })],
])("a month that %s has wait again never leaves unseen, also after a start", async (_, ask) => {
  mock.script("counts", "month", { status: 503 });
  const stats = withMarch(AUTO);
  await stats.flush();
  // This time the way is blocked for the queue's file, not the state's: it is the withdrawn
  // approval that can't be saved.
  const beside = join(dir, `queue.json.${process.pid}.tmp`);
  mkdirSync(beside);
  expect(() => ask(stats)).toThrow("stats_not_saved");
  expect(await stats.flush()).toEqual({ sent: 0, why: "unsaved" });
  ask(stats);
  // An hour is longer than any wait after a first failure, so from here only the missing approval
  // holds the month back.
  vi.setSystemTime(Date.now() + 3_600_000);
  for (const desk of [stats, start()]) {
    await desk.flush();
    expect([desk.view().mode, desk.view().waiting?.month]).toEqual(["ask", "2026-03"]);
  }
  expect(sent()).toHaveLength(1);
});

test("under a new id only months leave that were never tried under the old one", async () => {
  mock.script("counts", "month", { status: 503 });
  const stats = withMarch(AUTO);
  await stats.flush();
  stats.setMode("ask");
  on("2026-05-02");
  stats.tick();
  const { installId, waiting } = stats.view();
  expect([waiting?.month, stats.queued()]).toEqual(["2026-03", 2]);

  // March was tried and has a receipt with the old id, so it is dropped. April was never tried: it
  // stays, and its message now carries the new id.
  const view = stats.newId();
  expect(view.retiredIds).toEqual([installId]);
  expect([view.waiting?.month, stats.queued()]).toEqual(["2026-04", 1]);
  expect(stats.bytes(view.waiting?.id ?? "")?.body).toContain(view.installId);
  expect(outcomes(stats)).toEqual(["dropped"]);
});

test("after a long absence the last three months of use are built, and no others later", () => {
  start().choose(YES);
  // With March from the first start, five months have a day of use; June and September have none.
  // No tick runs in between, so all are still unbuilt in October, and the last three are May, July
  // and August.
  for (const day of ["2026-04-02", "2026-05-02", "2026-07-02", "2026-08-02"]) {
    on(day);
    start().used();
  }
  on("2026-10-01");
  const stats = start();
  // The second tick must not reach back for March and April.
  for (const _ of [1, 2]) stats.tick();
  const months: (string | undefined)[] = [];
  for (let view = stats.view(); view.waiting; view = stats.review(view.waiting.id, false)) {
    months.push(view.waiting.month);
  }
  expect(months).toEqual(["2026-05", "2026-07", "2026-08"]);
});

test("a folder that is missing is waited for until the fourth", () => {
  const facts = () => ({ ...NOTHING, missing: ["/Volumes/Films/Rain"] });
  start().choose(YES);
  on("2026-04-03");
  const stats = start({ facts });
  stats.tick();
  expect(stats.queued()).toBe(0);
  // From this day on the month is built without the missing folder.
  on("2026-04-04");
  stats.tick();
  expect(stats.queued()).toBe(1);
});

test("a message that holds what is nobody's business is never built", () => {
  // The name of the event stands in every message, so taking it for a secret makes each one fail
  // the test for known words.
  const known = { paths: [], secrets: ["mivo_month"] };
  const stats = withMarch(YES, { facts: () => ({ ...NOTHING, known }) });
  expect([stats.queued(), stats.preview()]).toEqual([0, null]);
});

test("the preview shows the id that a yes then takes", () => {
  const stats = start();
  const preview = stats.preview();
  expect(preview).toMatchObject({ id: null, month: "2026-03" });
  // Another desk says yes, so the id has to reach it through the folder, not through the first
  // desk's memory.
  const { installId } = start().choose(YES);
  expect(preview?.body).toContain(installId);
});

test("with nowhere to send them there are no counts", async () => {
  const stats = start({ destination: null });
  // Nine more days of use, and still the creator is not asked.
  for (let day = 11; day < 20; day++) {
    on(`2026-03-${day}`);
    start({ destination: null });
  }
  expect(stats.view()).toMatchObject({ ready: false, ask: false, on: false });
  expect(() => stats.choose(YES)).toThrow("stats_not_ready");
  expect(stats.preview()).toBeNull();
  expect(await stats.flush()).toEqual({ sent: 0, why: "no_destination" });
});

test("a clock that is turned back adds neither a day nor a month", () => {
  start().choose(YES);
  on("2026-04-05");
  expect(start().view().days).toBe(2);
  // Earlier than any day counted so far: February adds no day and no month of its own, while March
  // still comes up.
  on("2026-02-01");
  const stats = start();
  stats.tick();
  expect([stats.view().days, stats.view().waiting?.month]).toEqual([2, "2026-03"]);
});
