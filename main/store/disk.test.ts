import { type BigIntStats, readdirSync, readFileSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";
import { isDeepStrictEqual } from "node:util";
import { afterAll, describe, expect, test, vi } from "vitest";
import type { Take } from "../../shared/records.ts";
import { desk, type Picture, PNG, request } from "../runner/runner.fixture.ts";
import { series } from "./commands/commands.fixture.ts";
import { CHANGES, draft, openDesk } from "./desk.fixture.ts";
import { fileSystem, forgetfulFolder } from "./disk.fixture.ts";
import { LOCK_FILE, readLock } from "./lockFile.ts";
import { createFolderLocks } from "./locks.ts";
import { completePending } from "./manifests.ts";
import { PENDING_DIR } from "./paths.ts";
import { writeWhole } from "./recordFiles.ts";
import { ProjectStore } from "./store.ts";

/** What was told as kept is there, whole, whatever happens to the disk. */

const disk = vi.hoisted(() => ({ synced: new Set<string>(), full: false }));
const stateOf = ({ ino, mtimeNs, size }: BigIntStats): string => `${ino} ${mtimeNs} ${size}`;
vi.mock("node:fs", async (original) => {
  const fs = await original<typeof import("node:fs")>();
  return {
    ...fs,
    fsyncSync(handle: number) {
      fs.fsyncSync(handle);
      disk.synced.add(stateOf(fs.fstatSync(handle, { bigint: true })));
    },
    writeFileSync(...[file, data, options]: Parameters<typeof fs.writeFileSync>) {
      fs.writeFileSync(file, disk.full ? String(data).slice(0, 9) : data, options);
      if (disk.full) throw new Error("ENOSPC");
    },
  };
});
const isSynced = (file: string): boolean =>
  disk.synced.has(stateOf(statSync(file, { bigint: true })));

const forgetful = forgetfulFolder(isSynced);
const ownFileSystem = fileSystem();
const cuts = [
  { name: "a folder that forgets what was not synced", place: forgetful, when: "now" },
  ...(ownFileSystem
    ? (["now", "later"] as const).map((when) => ({
        name: "a file system",
        place: ownFileSystem,
        when,
      }))
    : []),
] as const;
afterAll(() => {
  forgetful.eject();
  ownFileSystem?.eject();
});

const texts = (root: string): Map<string, string> =>
  new Map(
    readdirSync(root, { recursive: true, encoding: "utf8" })
      .filter((file) => file.endsWith(".json") && !file.startsWith(PENDING_DIR))
      .sort()
      .map((file) => [file, readFileSync(join(root, file), "utf8")]),
  );

describe.each(cuts)("on $name that loses its power $when", ({ place, when }) => {
  function openFolder(name: string): { root: string; left(): string } {
    const folder = `${name}-${when}`;
    const root = join(place.root, folder);
    for (const [file, text] of series().files) writeWhole(join(root, file), text);
    return { root, left: () => join(place.cut(when), folder) };
  }

  test("a landing is there whole or not at all, and whole once it was told", () => {
    const { root, left } = openFolder("landing");
    const cuts: string[] = [];
    const { applier, store } = openDesk(root, { afterWrite: () => cuts.push(left()) });
    store.saveDraft(draft("run_1", "episode"));
    const before = texts(root);
    applier.applyMain(store, CHANGES.landEpisode);
    const after = texts(root);
    expect(texts(left())).toEqual(after);
    for (const cut of cuts) {
      expect(completePending(cut, { session: "next" }).problems).toEqual([]);
      expect([before, after]).toContainEqual(texts(cut));
    }
  });

  test("a lock reads, so that the next start knows its desk as dead", () => {
    const { root, left } = openFolder("lock");
    const locks = createFolderLocks({
      userData: join(root, "profile"),
      version: "1.0.0",
      pid: 1,
      now: Date.now,
      alive: () => true,
      boot: undefined,
    });
    locks.acquire(root);
    expect(readLock(readFileSync(join(left(), LOCK_FILE), "utf8"))).toMatchObject({ pid: 1 });
  });

  test("a take is there before it is sent, and with its picture in its shot once it has landed", async () => {
    const { root, left } = openFolder("take");
    const cuts: ProjectStore[] = [];
    const cut = (): void => void cuts.push(new ProjectStore(left()));
    const emit = ({ status }: Take): void => {
      if (status === "succeeded") cut();
    };
    const picture: Picture = async () => {
      cut();
      return { data: PNG, costUsd: 0.07 };
    };
    const { runner, end } = desk({ picture }, { emit }, new ProjectStore(root));
    const links = { productionId: "prod_one", shotId: "shot_b", role: "picture" } as const;
    const take = await end(runner.generate(request({ links })));
    const [sent, store] = cuts;
    if (!sent || !store) throw new Error("not sent, or not landed");
    expect(sent.generation(take?.id ?? "")).toMatchObject({ status: "submitting" });
    expect(store.generation(take?.id ?? "")).toEqual(take);
    expect(store.readMedia(take?.output?.path ?? "").data).toEqual(PNG);
    expect(JSON.stringify(store.production("prod_one"))).toContain(take?.id);
  });
});

test("a disk that fills up while an answer lands leaves no half of it", () => {
  const root = join(forgetful.root, "fills");
  const task = { landShow: "show", landEpisode: "episode", landRewrite: "rewrite" } as const;
  for (const type of ["landShow", "landEpisode", "landRewrite"] as const) {
    for (let left = 1; left <= 4; left++) {
      rmSync(root, { recursive: true, force: true });
      for (const [file, text] of series().files) writeWhole(join(root, file), text);
      let written = 0;
      const { applier, store } = openDesk(root, {
        afterWrite() {
          disk.full = ++written >= left;
        },
      });
      store.saveDraft(draft("run_1", task[type]));
      const before = texts(root);
      let landed = true;
      try {
        applier.applyMain(store, CHANGES[type]);
      } catch {
        landed = false;
      }
      disk.full = false;
      expect([type, left, isDeepStrictEqual(texts(root), before)]).toEqual([type, left, !landed]);
      expect(store.state().problems).toEqual([]);
    }
  }
});

test("a line that finds no room in the journal leaves the others readable", () => {
  writeWhole(join(forgetful.root, "mivo.json"), "{}");
  const store = new ProjectStore(forgetful.root);
  const line = { at: "2026-01-01", provider: "openrouter", model: "m", task: "episode" } as const;
  store.appendJournal({ ...line, runId: "run_1", estimateUsd: 1 });
  disk.full = true;
  expect(() => store.appendJournal({ ...line, runId: "run_2", estimateUsd: 1 })).toThrow("ENOSPC");
  disk.full = false;
  store.appendJournal({ ...line, runId: "run_3", estimateUsd: 1 });
  const { entries, reason } = store.readJournal();
  expect([entries.map(({ runId }) => runId), reason]).toEqual([["run_1", "run_3"], undefined]);
});

test("a desk that finds no room for its lock leaves the folder to the one that slept", () => {
  const root = join(forgetful.root, "slept");
  writeWhole(join(root, "mivo.json"), "{}");
  const lockAt = (pid: number, now: number) =>
    createFolderLocks({
      userData: join(forgetful.root, `profile ${pid}`),
      version: "1.0.0",
      pid,
      now: () => now,
      alive: () => true,
      boot: undefined,
    });
  const slept = lockAt(1, 0);
  slept.acquire(root);
  disk.full = true;
  expect(() => lockAt(2, 8 * 3_600_000).acquire(root)).toThrow("ENOSPC");
  disk.full = false;
  expect([slept.ours(root), slept.beat()]).toEqual([true, []]);
});
