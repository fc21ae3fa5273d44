/*
 * Checks which landed takes awaitedPicks offers for choosing, and when the mark of an asked
 * replacement is kept or dropped. Takes carry a minute on a faked clock, so before and after an
 * asking can be read off the numbers. A test hands in the held take itself, since awaitedPicks
 * returns intents and leaves the choosing to its caller. It does settle marks on the way, so the
 * order of calls inside a test counts. clearReplacement serves as the probe: its answer tells
 * whether a mark still stood, and removes it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { Take } from "../../shared/records.ts";
import { landed, production, shot, show } from "./takes.fixture.ts";

const KEY = "prj_1/prod_1";
/**
 * Has to equal what slotKeyOf gives for this slot, because awaitedPicks looks marks up by that
 * key.
 */
const PICTURE = "picture:shot_1";
/**
 * Date.UTC carries minutes over: -5 is 11:55, and 30 days' worth of them lands on 31 January.
 */
const at = (minute: number): string => new Date(Date.UTC(2026, 0, 1, 12, minute)).toISOString();

/** Each test opens a window of its own on the same page storage. */
const openWindow = async () => {
  // Empties the module's map of loaded marks, so the next import knows only what was saved to
  // storage.
  vi.resetModules();
  return import("./replacements.ts");
};
let storage: Map<string, string>;
const clockAt = (minute: number) => vi.setSystemTime(at(minute));

beforeEach(() => {
  storage = new Map();
  vi.useFakeTimers({ toFake: ["Date"] });
  // isKept measures a mark's age by Date.now, so by the real clock these fixed dates would count
  // as expired after 30 days.
  clockAt(0);
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, text: string) => storage.set(key, text),
  });
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/**
 * The members come last, so a test can replace the origin or even the links, as the look below
 * does.
 */
const picture = (id: string, minute: number, members: Partial<Take> = {}): Take =>
  landed(id, {
    createdAt: at(minute),
    links: { role: "picture", productionId: "prod_1", shotId: "shot_1" },
    ...members,
  });

/** A folder whose only open question is the picture of its one shot. */
const folder = (held: string | undefined, ...generations: Take[]) => ({
  file: { id: "prj_1", show: show() },
  characters: [],
  productions: [production([shot("shot_1", held === undefined ? {} : { picture: held })])],
  generations,
});

type Window = Awaited<ReturnType<typeof openWindow>>;
/**
 * Reduces each intent to the take it picks for a shot, or to its type where it is another kind of
 * pick.
 */
const picked = ({ awaitedPicks }: Window, held: string | undefined, ...takes: Take[]): unknown[] =>
  awaitedPicks(folder(held, ...takes), "prod_1").map(({ intent }) =>
    intent.type === "pickForShot" ? intent.takeId : intent.type,
  );

test("an empty slot takes its newest take, never a picture of the creator's own", async () => {
  const window = await openWindow();
  const own = picture("gen_own", 3, { origin: "own" });
  expect(picked(window, undefined, picture("gen_1", 1), picture("gen_2", 2), own)).toEqual([
    "gen_2",
  ]);
  expect(picked(window, undefined, own)).toEqual([]);
  // A filled slot without a mark keeps its take, though gen_2 is newer.
  expect(picked(window, "gen_1", picture("gen_1", 1), picture("gen_2", 2))).toEqual([]);
});

test.each([
  ["Who rang?", []],
  ["Who rang? Nobody did.", ["gen_read"]],
  ["Who rang? Nobody did", ["gen_read"]],
  ["Who called? Nobody did.", ["gen_read"]],
])("a read of a longer line doesn't come back to a shot that says “%s”", async (text, awaited) => {
  const { awaitedPicks } = await openWindow();
  const line = { characterId: "char_ines", text };
  const links = { role: "read", productionId: "prod_1", shotId: "shot_1" } as const;
  // Shorter than the line, yet not offered in the first row: a newest read that says too much ends
  // the search for its slot.
  const earlier = landed("gen_earlier", { prompt: "Who?", links, createdAt: at(1) });
  const prompt = "[low] Who rang? Nobody did.";
  const read = landed("gen_read", { prompt, links, createdAt: at(2) });
  const records = {
    ...folder(undefined, earlier, read),
    productions: [production([shot("shot_1", { line })])],
  };
  const picks = awaitedPicks(records, "prod_1").map(({ intent }) => intent);
  expect(picks).toMatchObject(awaited.map((takeId) => ({ slot: "read", takeId })));
});

test("a slot's take gives way to the one that was asked for, not to an earlier one", async () => {
  const window = await openWindow();
  const [old, late, asked] = [picture("gen_old", 1), picture("gen_late", 4), picture("gen_new", 6)];
  window.markReplacements(KEY, [PICTURE], at(5));
  // gen_late is newer than the held take, but minute 4 lies before the asking at minute 5.
  expect(picked(window, "gen_old", old, late)).toEqual([]);
  expect(picked(window, "gen_old", old, late, asked)).toEqual(["gen_new"]);
  expect(picked(window, "gen_new", old, late, asked)).toEqual([]);
  // Holding gen_new didn't settle the mark, since one made in this window is not among the earlier
  // ones.
  expect(window.clearReplacement(KEY, PICTURE)).toBe(true);
  expect(window.clearReplacement(KEY, PICTURE)).toBe(false);
});

test("a picture that the creator brought meanwhile stays", async () => {
  const window = await openWindow();
  window.markReplacements(KEY, [PICTURE], at(5));
  const own = picture("gen_own", 6, { origin: "own" });
  // The own picture is held and dates from minute 6, after the asking, so the mark is dropped and
  // gen_new at minute 7 isn't offered.
  expect(picked(window, "gen_own", own, picture("gen_new", 7))).toEqual([]);
  expect(window.clearReplacement(KEY, PICTURE)).toBe(false);
});

test("a redrawn design is chosen in whichever episode is open, and once", async () => {
  const window = await openWindow();
  const OTHER = "prj_1/prod_2";
  window.markReplacements(OTHER, ["look", PICTURE], at(0));
  const look = picture("gen_look", 1, { links: { role: "look" } });
  const takes = [picture("gen_old", -1), picture("gen_new", 1), look];
  // The look's mark is stored under "prj_1/", which both episodes share. The picture's mark stays
  // with prod_2, so gen_new isn't offered in prod_1.
  expect(picked(window, "gen_old", ...takes)).toEqual(["pickLook"]);
  expect(window.clearReplacement(KEY, "look")).toBe(true);
  expect(window.clearReplacement(OTHER, "look")).toBe(false);
  expect(window.clearReplacement(OTHER, PICTURE)).toBe(true);
});

test("what was asked for before the window closed is still chosen, but no older choice is undone", async () => {
  const before = await openWindow();
  before.markReplacements(KEY, [PICTURE], at(0));
  const [old, asked, better] = [picture("gen_old", -5), picture("gen_new", 1), picture("gen_x", 2)];
  expect(picked(await openWindow(), "gen_old", old, asked)).toEqual(["gen_new"]);

  const settled = await openWindow();
  // This call has to come first: it finds the asked take held and drops the leftover mark. With
  // the mark still standing, gen_x would be offered in place of gen_new.
  expect(picked(settled, "gen_new", old, asked)).toEqual([]);
  expect(picked(settled, "gen_new", old, asked, better)).toEqual([]);
  expect(storage.get("mivo.replacements")).toBe("{}");
});

test("the mark of a pick under way waits for its answer, so that the pick can be undone", async () => {
  (await openWindow()).markReplacements(KEY, [PICTURE], at(0));
  const window = await openWindow();
  const takes = [picture("gen_old", -5), picture("gen_new", 1)];
  expect(picked(window, "gen_old", ...takes)).toEqual(["gen_new"]);
  // Without this call the next look would settle the mark, as in the test before, and
  // clearReplacement would answer false.
  window.pickUnderWay(KEY, PICTURE);
  expect(picked(window, "gen_new", ...takes)).toEqual([]);
  expect(window.clearReplacement(KEY, PICTURE)).toBe(true);
});

test("marks are kept for 30 days, beside those of other episodes and whatever else is stored", async () => {
  const text = { "prj_1/prod_2": { music: at(0) }, [KEY]: { [PICTURE]: at(0), music: 7 } };
  storage.set("mivo.replacements", JSON.stringify(text));
  const DAY = 24 * 60;
  // One minute past the limit, so the picture's mark is dropped on loading, as is the 7, which is
  // no date text.
  clockAt(30 * DAY + 1);
  const window = await openWindow();
  expect(window.clearReplacement(KEY, PICTURE)).toBe(false);
  window.markReplacements(KEY, ["music"], at(30 * DAY + 1));
  // The other episode's mark is just as old but stays, because save copies other keys over without
  // checking them.
  expect(JSON.parse(storage.get("mivo.replacements") ?? "")).toEqual({
    "prj_1/prod_2": { music: at(0) },
    [KEY]: { music: at(30 * DAY + 1) },
  });
});

test("without storage the marks last as long as the window", async () => {
  // Reading and writing now both throw, and both are caught; the mark lives on in the module's
  // map.
  vi.stubGlobal("localStorage", undefined);
  const window = await openWindow();
  window.markReplacements(KEY, [PICTURE], at(0));
  expect(picked(window, "gen_old", picture("gen_old", -1), picture("gen_new", 1))).toEqual([
    "gen_new",
  ]);
});
