/*
 * Checks who may write a folder, against real files in a temporary directory but with a made-up
 * clock and made-up process ids. A table feeds single locks straight to the verdict; the other
 * tests run desks inside one process and compare what they believe with what lies on disk. The
 * desks share one clock and one set of living processes, which a test changes to let time pass or
 * a desk die.
 */
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { type FolderLock, LOCK_FILE, type LockFacts, lockVerdict, readLock } from "./lockFile.ts";
import { createFolderLocks, type FolderLocks } from "./locks.ts";

const START = Date.parse("2026-12-31T08:00:00.000Z");

let root: string;
let time: number;
let living: Set<number>;
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), "mivo-locks-"));
  mkdirSync(join(root, "show"));
  time = START;
  living = new Set([1, 2]);
});
afterEach(() => rmSync(root, { recursive: true, force: true }));

const show = (): string => join(root, "show");
/**
 * By default each pid gets a profile of its own, so a desk does not find another's session in its
 * book and judges that lock by its age. Desks given the same profile name share the book.
 */
const desk = (pid: number, profile = `profile${pid}`, boot?: string): FolderLocks =>
  createFolderLocks({
    userData: join(root, profile),
    version: "1.0.0",
    pid,
    now: () => time,
    alive: (id) => living.has(id),
    boot,
  });
const onDisk = (): FolderLock | "unreadable" =>
  readLock(readFileSync(join(show(), LOCK_FILE), "utf8"));

const lock: FolderLock = {
  app: "Mivo",
  version: "1",
  pid: 9,
  session: "theirs",
  boot: "boot",
  since: new Date(START).toISOString(),
  beat: new Date(START).toISOString(),
};
const facts: LockFacts = {
  now: START + 1000,
  session: "mine",
  booked: [],
  boot: undefined,
  pid: 1,
  alive: () => false,
};

// A beat goes stale when it is more than 120 000 ms old: 119 000 is held, 121 000 is stale. A beat
// that does not parse counts as stale too.
test.each<[string, Partial<FolderLock>, Partial<LockFacts>, string]>([
  ["this desk's own", { session: "mine" }, {}, "ours"],
  ["a dead process of another machine", {}, {}, "held"],
  ["a dead process of this profile", {}, { booked: ["theirs"] }, "stale"],
  ["a dead process of this boot", {}, { boot: "boot" }, "stale"],
  ["a living process of this boot", {}, { boot: "boot", alive: () => true }, "held"],
  ["a beat 119 s old", {}, { now: START + 119_000 }, "held"],
  ["a beat 121 s old", {}, { now: START + 121_000 }, "stale"],
  ["a beat that is no time", { beat: "soon" }, {}, "stale"],
])("the lock of %s", (_, written, known, verdict) => {
  expect(lockVerdict({ lock: { ...lock, ...written }, text: "" }, { ...facts, ...known })).toBe(
    verdict,
  );
});

test("one desk writes a folder, the other learns who does", () => {
  const [first, second] = [desk(1), desk(2)];
  expect(first.acquire(show())).toEqual({ ok: true });
  const holder = { app: "Mivo", version: "1.0.0", since: "2026-12-31T08:00:00.000Z" };
  expect(second.acquire(show())).toEqual({ ok: false, holder });
  expect([first.ours(show()), second.ours(show())]).toEqual([true, false]);
  first.release(show());
  expect(second.acquire(show())).toEqual({ ok: true });
});

test("a desk that slept too long finds its folder lost, and stays out of it", () => {
  const [sleeper, other] = [desk(1), desk(2)];
  sleeper.acquire(show());
  // Pid 1 is still living, but the second desk does not know its session or boot, so the 121 s old
  // beat alone decides.
  time += 121_000;
  expect(other.acquire(show())).toEqual({ ok: true });
  expect(sleeper.ours(show())).toBe(false);
  expect([sleeper.beat(), sleeper.beat()]).toEqual([[show()], [show()]]);
  // Must leave the other desk's lock on disk: release removes a lock only when it carries this
  // desk's session.
  sleeper.release(show());
  expect(other.ours(show())).toBe(true);
});

test("a heartbeat keeps the lock fresh and tells since when it is held", () => {
  const keeper = desk(1);
  keeper.acquire(show());
  time += 100_000;
  expect(keeper.beat()).toEqual([]);
  keeper.acquire(show());
  // It is now 200 s after the start but 100 s after the last beat, so the lock is still held.
  time += 100_000;
  expect(onDisk()).toMatchObject({
    since: "2026-12-31T08:00:00.000Z",
    beat: "2026-12-31T08:01:40.000Z",
  });
  expect(desk(2).acquire(show()).ok).toBe(false);
});

test("a folder is left when its last job ends, unless it was taken again meanwhile", () => {
  const locks = desk(1);
  locks.acquire(show());
  locks.hold(show(), "a");
  locks.hold(show(), "b");
  locks.release(show());
  locks.unhold(show(), "a");
  expect(locks.ours(show())).toBe(true);
  // The release above only marked the folder, as two jobs were running. Taking it again cancels
  // that mark; otherwise the end of job b would remove the lock.
  locks.acquire(show());
  locks.unhold(show(), "b");
  expect(locks.ours(show())).toBe(true);
  locks.hold(show(), "c");
  locks.releaseAll();
  expect(existsSync(join(show(), LOCK_FILE))).toBe(false);
});

test("the lock of a dead desk of the same profile is taken over at once, wherever its folder went", () => {
  desk(1, "profile").acquire(show());
  // The beat is 0 s old, so the take-over rests on the session in the shared book, which is
  // matched by its value and not by the folder's path.
  living.delete(1);
  renameSync(show(), join(root, "renamed"));
  expect(desk(2, "profile").acquire(join(root, "renamed"))).toEqual({ ok: true });
});

test("a desk takes at once the folder that it holds already, renamed or as a copy", () => {
  const locks = desk(1);
  locks.acquire(show());
  const [copy, renamed] = [join(root, "copy"), join(root, "renamed")];
  // The copy carries a lock with this desk's session and pid. Acquiring it judges that lock stale
  // and replaces it under a new session, while the original stays held.
  cpSync(show(), copy, { recursive: true });
  expect([locks.acquire(copy), locks.ours(show()), locks.ours(copy)]).toEqual([
    { ok: true },
    true,
    true,
  ]);
  renameSync(show(), renamed);
  expect([locks.acquire(renamed), locks.ours(show()), locks.ours(renamed)]).toEqual([
    { ok: true },
    false,
    true,
  ]);
});

test("a folder whose lock cannot be kept fresh stays this desk's", () => {
  const locks = desk(1);
  locks.acquire(show());
  // A directory in this place makes the rewrite throw. The session is kept through that error, so
  // the lock is still recognised afterwards.
  const inTheWay = join(show(), `${LOCK_FILE}.${process.pid}.tmp`);
  mkdirSync(inTheWay);
  expect(() => locks.acquire(show())).toThrow();
  expect([locks.ours(show()), locks.acquire(show())]).toEqual([true, { ok: true }]);
});

test("a lock that does not read holds the folder until it is old", () => {
  const locks = desk(1);
  const file = join(show(), LOCK_FILE);
  mkdirSync(join(show(), ".mivo"));
  writeFileSync(file, "{");
  // utimesSync takes seconds. An unreadable lock is aged by its file's time, so it is held at 60 s
  // and stale at 121 s.
  utimesSync(file, START / 1000, START / 1000);
  time += 60_000;
  expect(locks.acquire(show())).toMatchObject({ ok: false, holder: { version: "" } });
  time += 61_000;
  expect(locks.acquire(show())).toEqual({ ok: true });
});

test("no lock is kept where a link in a show leads", () => {
  const theirs = join(root, "theirs");
  mkdirSync(theirs);
  writeFileSync(join(theirs, "lock"), "theirs");
  // Old enough to count as stale, so the refusal below comes from the link and not from a fresh
  // lock.
  utimesSync(join(theirs, "lock"), 0, 0);
  symlinkSync(theirs, join(show(), ".mivo"));
  const locks = desk(1);
  expect(locks.acquire(show())).toEqual({ ok: false, linked: true });
  locks.releaseAll();
  expect(readdirSync(theirs)).toEqual(["lock"]);
  expect(readFileSync(join(theirs, "lock"), "utf8")).toBe("theirs");
});

test("a folder that can hold no lock is written without one, until another desk locks it", () => {
  writeFileSync(join(show(), ".mivo"), "a file in the way");
  const locks = desk(1);
  expect(locks.acquire(show())).toEqual({ ok: true });
  expect([locks.ours(show()), locks.session(show())]).toEqual([true, "none"]);

  rmSync(join(show(), ".mivo"));
  // No lock lay there when the folder was taken and none does now, so it still counts as ours. The
  // lock that the second desk writes differs from that, and the folder is lost.
  expect([locks.ours(show()), locks.beat()]).toEqual([true, []]);
  expect(desk(2).acquire(show())).toEqual({ ok: true });
  expect([locks.ours(show()), locks.beat()]).toEqual([false, [show()]]);
});
