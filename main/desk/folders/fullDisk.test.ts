import { renameSync } from "node:fs";
import { constants } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { type BootSnapshot, EVENTS } from "../../../shared/bridge.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { CreateShowInput } from "../../../shared/show/startShow.ts";
import { createRescue } from "../../agent/answersWaiting.ts";
import { series, take } from "../../store/commands/commands.fixture.ts";
import { draft, writeFolder } from "../../store/desk.fixture.ts";
import { ProjectStore } from "../../store/store.ts";
import { tm } from "../../strings/lookup.ts";
import { type StartedDesk, startDesk, tempFolder } from "../desk.fixture.ts";
import { SETTINGS_FILE } from "../settings.ts";

/** The folder whose disk has no room for another file. */
const disk = vi.hoisted(() => ({ full: "" }));
vi.mock("node:fs", async (original) => {
  const fs = await original<typeof import("node:fs")>();
  const { O_RDWR, O_WRONLY } = fs.constants;
  function needRoom(path: unknown): void {
    if (!disk.full || !String(path).startsWith(disk.full)) return;
    const code = { code: "ENOSPC", errno: -constants.errno.ENOSPC };
    throw Object.assign(new Error("ENOSPC: no space left on device"), code);
  }
  return {
    ...fs,
    openSync(...[path, flags, mode]: Parameters<typeof fs.openSync>) {
      const reads = typeof flags === "number" ? !(flags & (O_WRONLY | O_RDWR)) : flags === "r";
      if (!reads) needRoom(path);
      return fs.openSync(path, flags, mode);
    },
    mkdirSync(...[path, options]: Parameters<typeof fs.mkdirSync>) {
      if (!fs.existsSync(path)) needRoom(path);
      return fs.mkdirSync(path, options);
    },
  };
});

let root: string;
beforeEach(() => {
  disk.full = "";
  root = join(tempFolder(), "Rain");
  writeFolder(root, series());
});

const holds = (desk: StartedDesk) => desk.told(EVENTS.onProject).map(({ folder }) => folder);
const READ = { writer: false, since: expect.any(String) };

/** The show was open when its disk filled up and Mivo quit. */
async function startOnFullDisk(): Promise<StartedDesk> {
  const profile = tempFolder();
  const before = await startDesk({ profile });
  await before.call("openProject", root);
  before.shell.events.emit("willQuit");
  disk.full = root;
  return startDesk({ profile });
}

test("a show whose disk is full is read, and written again as soon as there is room", async () => {
  const desk = await startOnFullDisk();
  const project = () => (desk.shell.read("pb:boot") as { project: ProjectView }).project;
  const change = async () => {
    const { file, rev } = project();
    const intent = { type: "editShow", patch: { title: "Fog" } } as const;
    return desk.call("apply", { intent, rev, folder: file.id });
  };
  expect(project().folder).toEqual({ ...READ, full: true });
  await expect(change()).rejects.toThrow("disk_full");
  desk.shell.events.emit("resume");
  expect(holds(desk)).toEqual([]);

  disk.full = "";
  desk.shell.windows()[0]?.events.emit("focus");
  expect(holds(desk)).toEqual([{ writer: true }]);
  expect(await change()).toMatchObject({ ok: true });
});

test("a show whose disk is full is told as renamed, and as full again once it is back", async () => {
  const desk = await startOnFullDisk();
  const comeBack = () => desk.shell.windows()[0]?.events.emit("focus");
  renameSync(root, `${root} 2`);
  comeBack();
  comeBack();
  desk.shell.events.emit("resume");
  renameSync(`${root} 2`, root);
  comeBack();
  comeBack();
  expect(desk.told(EVENTS.onProject).map(({ away }) => away)).toEqual([true, undefined]);
  expect(holds(desk).at(-1)).toEqual({ ...READ, full: true });
});

test("a desk that finds room first keeps the show", async () => {
  const desk = await startOnFullDisk();
  disk.full = "";
  const other = await startDesk({ facts: { bootSession: "another machine" } });
  expect(await other.call("openProject", root)).toMatchObject({ folder: { writer: true } });
  desk.shell.events.emit("resume");
  desk.shell.events.emit("resume");
  expect(holds(desk)).toEqual([READ]);
});

test("two desks never both write a show that no desk had opened before its disk was full", async () => {
  disk.full = root;
  const elsewhere = { facts: { bootSession: "another machine" } };
  const desks = [await startDesk(), await startDesk(elsewhere)];
  for (const desk of desks) {
    expect(await desk.call("openProject", root)).toMatchObject({ folder: { full: true } });
  }
  disk.full = "";
  for (const desk of desks) desk.shell.events.emit("resume");
  expect(desks.map((desk) => holds(desk).at(-1))).toEqual([{ writer: true }, READ]);
});

test("where only the desk's own disk is full, a show is open to be written, and the list of shows is told as old", async () => {
  const profile = tempFolder();
  const desk = await startDesk({ profile });
  disk.full = profile;
  await expect(desk.call("openProject", root)).rejects.toThrow(tm("errors.openedUnlisted"));
  expect(holds(desk)).toEqual([{ writer: true }]);
});

test.each<[string, (desk: StartedDesk) => unknown]>([
  ["once there is room", ({ shell }) => shell.events.emit("resume")],
  ["where the creator goes back to the list", (desk) => desk.call("closeProject")],
  [
    "where the creator went back to the list before",
    async (desk) => {
      disk.full = desk.shell.paths.userData;
      await desk.call("closeProject");
      disk.full = "";
      desk.shell.events.emit("resume");
    },
  ],
])(
  "a show that is made while only the desk's own disk is full is there, and listed %s",
  async (_, goOn) => {
    const profile = tempFolder();
    const desk = await startDesk({ profile });
    // The stand-in's shows lie in the profile, too.
    disk.full = join(profile, SETTINGS_FILE);
    const form = { format: "series", idea: "Rain", style: "noir", language: "en", targetSec: 60 };
    const made = await desk.call("createShow", form as CreateShowInput);
    expect(made.folder).toEqual({ writer: true });
    expect(await desk.call("recentProjects")).toEqual([]);

    disk.full = "";
    await goOn(desk);
    expect(await desk.call("recentProjects")).toMatchObject([{ root: made.root }]);
  },
);

test("a show is left although the desk's own disk is full, and stays closed at the next start once there is room", async () => {
  const profile = tempFolder();
  const desk = await startDesk({ profile });
  await desk.call("openProject", root);
  disk.full = profile;
  await desk.call("closeProject");
  const open = ({ shell }: StartedDesk) => (shell.read("pb:boot") as BootSnapshot).project?.root;
  expect(open(desk)).toBeUndefined();
  disk.full = "";
  desk.shell.events.emit("resume");
  desk.shell.events.emit("willQuit");
  expect(open(await startDesk({ profile }))).toBeUndefined();
});

test("the open show is still written when it is opened again on a disk that is full by now", async () => {
  const desk = await startDesk();
  await desk.call("openProject", root);
  disk.full = root;
  expect(await desk.call("openProject", root)).toMatchObject({ folder: { writer: true } });
});

test("the window is told which takes and answers find no room, until they have some", async () => {
  const profile = tempFolder();
  const desk = await startDesk({ profile });
  await desk.call("openProject", root);
  const waiting = take("gen_waiting", { status: "submitting", phase: "queued" });
  new ProjectStore(root).saveGeneration(waiting);
  const answer = draft("run_waiting", "rewrite");
  const told = () => desk.told(EVENTS.onProject).at(-1)?.withoutRoom;
  disk.full = root;
  createRescue(profile).save(root, answer);
  // Takes are picked up again with a new key.
  await desk.call("setKey", "runware", "key");
  await expect.poll(told).toEqual([waiting.id, answer.id]);
  disk.full = "";
  desk.shell.events.emit("resume");
  await expect.poll(told).toBeUndefined();
});
