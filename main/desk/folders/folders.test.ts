/*
 * Runs desks on real folders in the temp directory and renames, breaks or swaps these behind their
 * backs. What counts is the bridge's answer, what the window was told on `onProject`, and what
 * lies on the disk afterwards. The shell's "resume" and the window's "focus" play the creator
 * coming back, which is when a desk looks at its folder again. `told` gathers everything since the
 * start, so an expected list also proves that nothing was told twice.
 */
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { drawPicture } from "../../../mock/media.ts";
import { EVENTS } from "../../../shared/bridge.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import { createRescue } from "../../agent/answersWaiting.ts";
import { series, take } from "../../store/commands/commands.fixture.ts";
import { draft, writeFolder } from "../../store/desk.fixture.ts";
import { LOCK_FILE } from "../../store/lockFile.ts";
import { generationFile } from "../../store/paths.ts";
import { ProjectStore } from "../../store/store.ts";
import { startDesk, tempFolder } from "../desk.fixture.ts";
import { openingOf } from "./opening.ts";

/** A folder with a show, whose project file has these members too. */
function showIn(home: string, name: string, members: object = {}): string {
  // The members are laid over the record that `writeFolder` left. One that is undefined is dropped
  // by `JSON.stringify`, which is how `{ show: undefined }` makes a folder without a show.
  const root = join(home, name);
  writeFolder(root, series());
  const file = join(root, "mivo.json");
  const record = JSON.parse(readFileSync(file, "utf8"));
  writeFileSync(file, JSON.stringify({ ...record, ...members }));
  return root;
}

/**
 * Tells only that there is a lock file, not whose it is.
 */
const isLocked = (root: string): boolean => existsSync(join(root, LOCK_FILE));

// The last column is whether a lock file is left in the folder. A sample is the odd case: it can
// be written, yet takes no lock.
test.each([
  ["a show", {}, { writer: true }, true],
  ["a folder without a show", { show: undefined }, { writer: false }, false],
  ["a newer desk's show", { requires: "9.0.0" }, { writer: false, newer: true }, false],
  ["a sample", { sample: true }, { writer: true }, false],
])("%s opens", async (_what, members, hold, locked) => {
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain", members);
  const opened = await desk.call("openProject", root);
  expect(opened).toMatchObject({ root, folder: hold });
  expect(isLocked(root)).toBe(locked);
  // The window hears of the opening once, with the same view that the caller gets.
  expect(desk.told(EVENTS.onProject)).toEqual([opened]);
});

test("a newer desk that writes the folder before the lock is taken keeps it", () => {
  const release = vi.fn();
  // The first look finds no newer desk and each later one does, as if the newer desk had written
  // the folder between the two. The lock that was just acquired must then be given back, and the
  // folder only read.
  const newer = vi.fn(() => true).mockReturnValueOnce(false);
  const acquire = () => ({ ok: true }) as const;
  const opening = openingOf({
    root: "/a",
    onlyToRead: false,
    sample: false,
    newer,
    acquire,
    release,
  });
  expect(opening).toEqual({ writes: false, readOnly: true, newer: true });
  expect(release).toHaveBeenCalledWith("/a");
});

test("another folder takes the place of the open one, and a folder that is held or can't be read does not", async () => {
  const home = tempFolder();
  const one = await startDesk();
  // Both desks run in this one test process. The other boot session makes the second count as a
  // different machine, so that its lock holds against the first.
  const other = await startDesk({ facts: { bootSession: "another machine" } });
  const [first, second, held, broken] = ["First", "Second", "Held", "Broken"].map((name) =>
    showIn(home, name),
  ) as [string, string, string, string];
  rmSync(join(broken, "journal.jsonl"), { force: true });
  // A directory where the journal belongs can't be read as a file, which is a failure other than a
  // missing journal.
  mkdirSync(join(broken, "journal.jsonl"));
  await other.call("openProject", held);

  await one.call("openProject", first);
  expect(await one.call("openProject", held)).toMatchObject({
    held: { root: held, name: "Harbour Lights", channel: true },
  });
  await expect(one.call("openProject", broken)).rejects.toThrow();
  expect(one.shell.read("pb:boot")).toMatchObject({ project: { root: first } });
  // Both failed openings leave the first folder open and locked, and the broken one must not keep
  // a lock that nobody would release.
  expect([first, broken].map(isLocked)).toEqual([true, false]);

  await one.call("openProject", second);
  // Only an opening that succeeds gives up the lock of the folder before it.
  expect([first, second].map(isLocked)).toEqual([false, true]);
});

test("settings that can't be written fail the opening of what is open all the same, and keep nobody in it", async () => {
  const profile = tempFolder();
  const desk = await startDesk({ profile });
  const root = showIn(tempFolder(), "Rain");
  // A directory with the settings' name can't be written as a file, so each save of the settings
  // fails from here on.
  mkdirSync(join(profile, "settings.json"));
  await expect(desk.call("openProject", root)).rejects.toThrow();
  // The call rejects, but the show is open and the window knows it. Without this message the page
  // would show no project while the desk holds one.
  expect(desk.told(EVENTS.onProject)).toMatchObject([{ root }]);

  // Closing has to work while the settings still can't be written, or the creator could not get
  // out of the show.
  await desk.call("closeProject");
  expect(desk.shell.read("pb:boot")).toMatchObject({ project: null });
});

test("a lost lock is told once", async () => {
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain");
  await desk.call("openProject", root);
  rmSync(join(root, LOCK_FILE));
  // The first return finds the lock gone and turns the show to reading. The second finds nothing
  // new, so the list below has two entries and not three.
  desk.shell.events.emit("resume");
  desk.shell.events.emit("resume");
  const holds = desk.told(EVENTS.onProject).map(({ folder }) => folder.writer);
  expect(holds).toEqual([true, false]);
});

test("a window opens although the open folder was renamed meanwhile", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain");
  await desk.call("openProject", root);
  renameSync(root, `${root} 2`);
  desk.shell.events.emit("resume");
  // The boot snapshot is read synchronously by the page. It has to come without a project here,
  // because an error would leave the window with nothing to start from.
  expect(desk.shell.read("pb:boot")).toMatchObject({ project: null });
  expect(await desk.call("openProject", `${root} 2`)).toMatchObject({ folder: { writer: true } });
});

test.each([
  ["a show", {}],
  ["a sample", { sample: true }],
])(
  "the window is told once that the folder of %s was renamed, as soon as the creator comes back, and that it is back",
  async (_, members) => {
    const desk = await startDesk();
    const root = showIn(tempFolder(), "Rain", members);
    await desk.call("openProject", root);
    const comeBack = () => desk.shell.windows()[0]?.events.emit("focus");
    const isAway = () => desk.told(EVENTS.onProject).map(({ away = false }) => away);
    // Nothing has changed yet, so this return adds no message.
    comeBack();
    renameSync(root, `${root} 2`);
    comeBack();
    comeBack();
    desk.shell.events.emit("resume");
    // The opening gave the first false. Three returns after the renaming, two by focus and one by
    // resume, add a single true.
    expect(isAway()).toEqual([false, true]);

    renameSync(`${root} 2`, root);
    comeBack();
    expect(isAway()).toEqual([false, true, false]);

    renameSync(root, `${root} 2`);
    comeBack();
    renameSync(`${root} 2`, root);
    // Opening the folder again tells that it is there without a return in between. It must also
    // reset what the window was last told, or the next renaming would go unmentioned.
    await desk.call("openProject", root);
    renameSync(root, `${root} 2`);
    comeBack();
    // The last three entries are the second renaming, the opening and the third renaming.
    expect(isAway()).toEqual([false, true, false, true, false, true]);
  },
);

test.each(["project", "thumb"])(
  "a picture at mivo://%s that is missing with its whole folder has the window told so at once",
  async (host) => {
    const desk = await startDesk();
    const root = showIn(tempFolder(), "Rain");
    await desk.call("openProject", root);
    // The second argument of the first `handleScheme` call is the desk's own handler, so the test
    // can ask for a picture without a real window.
    const [[, answer] = []] = vi.mocked(desk.shell.handleScheme).mock.calls;
    const load = async () =>
      (await answer?.(new Request(`mivo://${host}/media/lab/pier.png`)))?.status;
    const away = () => desk.told(EVENTS.onProject).at(-1)?.away ?? false;
    // A picture that is missing from a folder in its place is a plain 404 and says nothing about
    // the folder.
    expect([await load(), away()]).toEqual([404, false]);
    renameSync(root, `${root} 2`);
    // No focus or resume comes before this: the failed picture itself makes the desk look for the
    // folder.
    expect([await load(), away()]).toEqual([404, true]);
  },
);

test("a picture that landed where its show's folder was before is in the show after a crash", async () => {
  const profile = tempFolder();
  const root = showIn(tempFolder(), "Rain");
  const desk = await startDesk({ profile });
  await desk.call("openProject", root);
  desk.shell.events.emit("willQuit");
  // Without `output` and still "submitting", the record is that of a take whose result was never
  // noted down.
  const { output: _, ...late } = take("gen_late", { status: "submitting", phase: "sending" });
  writeFileSync(join(root, generationFile(late.id)), JSON.stringify(late));
  renameSync(root, `${root} 2`);
  // The old path is made anew with nothing but the picture in it. Its name up to the first dot,
  // "gen_late", is the take's id, and by that it is matched.
  mkdirSync(join(root, "media", "lab"), { recursive: true });
  const png = await drawPicture({ prompt: "", note: "", width: 64, height: 64 });
  writeFileSync(join(root, "media", "lab", "gen_late.png"), png);

  // The new desk shares the profile of the first, and opens the show by a name under which it was
  // never opened before.
  await (await startDesk({ profile })).call("openProject", `${root} 2`);
  const store = new ProjectStore(`${root} 2`);
  const path = "media/lab/gen_late.png";
  // The opening is answered before the take has landed, so the result is polled for.
  await expect
    .poll(() => store.generation(late.id))
    .toMatchObject({ status: "succeeded", output: { path } });
  expect(store.hasMedia(path)).toBe(true);
});

test("a change in a folder that was renamed meanwhile says so, and blames no other desk", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain");
  const { file, rev } = (await desk.call("openProject", root)) as ProjectView;
  const intent = { type: "editShow", patch: { title: "Fog" } } as const;
  const change = async () => desk.call("apply", { intent, rev, folder: file.id });
  renameSync(root, `${root} 2`);
  // The desk has not noticed the renaming here, and after the resume it has. Both ways the error
  // must name the missing folder, not another desk that took the lock.
  await expect(change()).rejects.toThrow("no longer in its place");
  desk.shell.events.emit("resume");
  await expect(change()).rejects.toThrow("no longer in its place");

  renameSync(`${root} 2`, root);
  // The failed changes used up nothing: the same `rev` is still good, and no return is needed
  // before the folder takes changes again.
  expect(await change()).toMatchObject({ ok: true });
});

test("a change goes on where somebody gave the open show another id, and not into another show", async () => {
  const desk = await startDesk();
  const home = tempFolder();
  const [root, other] = [showIn(home, "Rain"), showIn(home, "Fog", { id: "prj_fog" })];
  const { file, rev } = (await desk.call("openProject", root)) as ProjectView;
  const intent = { type: "editShow", patch: { title: "Fog" } } as const;
  const change = async () => desk.call("apply", { intent, rev, folder: file.id });
  // The id changes on the disk only, while `change` goes on sending the one from the opening.
  writeFileSync(join(root, "mivo.json"), JSON.stringify({ ...file, id: "prj_by_hand" }));
  expect(await change()).toMatchObject({ ok: true });

  renameSync(root, `${root} 2`);
  renameSync(other, root);
  // The path is the same, but another show lies there now. That is answered with a refusal and
  // does not throw, unlike a folder that is gone.
  expect(await change()).toMatchObject({ refusal: { code: "wrong_folder" } });
});

test("a show that was renamed while it was closed is listed where it is now, and once", async () => {
  const desk = await startDesk();
  const home = tempFolder();
  const [root, other] = [showIn(home, "Rain"), showIn(home, "Fog")];
  for (const folder of [root, other]) await desk.call("openProject", folder);
  const roots = async () => (await desk.call("recentProjects")).map((one) => one.root);
  renameSync(root, `${root} 2`);
  // The latest opened comes first. The renamed show keeps its rank and is found under a name by
  // which it was never opened.
  expect(await roots()).toEqual([other, `${root} 2`]);
  await desk.call("openProject", `${root} 2`);
  expect(await roots()).toEqual([`${root} 2`, other]);
  // The folder moves to another parent this time, not just to another name beside the old one, and
  // so drops off the list.
  renameSync(other, join(tempFolder(), "Fog"));
  expect(await roots()).toEqual([`${root} 2`]);
  // An earlier state of it that was put back beside it is what the creator wants there.
  renameSync(`${root} 2`, `${root} 2 (original)`);
  // The path that is listed holds a show again, so the list stays with it and doesn't follow the
  // renamed folder.
  showIn(home, "Rain 2");
  expect(await roots()).toEqual([`${root} 2`]);
});

test("a show that has another's name by now is listed in its own place", async () => {
  const desk = await startDesk();
  const home = tempFolder();
  const [rain, fog, snow] = [showIn(home, "Rain"), showIn(home, "Fog"), join(home, "Snow")];
  for (const folder of [rain, fog]) await desk.call("openProject", folder);
  // With no show open, the list has to find both folders by itself.
  await desk.call("closeProject");
  renameSync(rain, snow);
  renameSync(fog, rain);
  const roots = async () => (await desk.call("recentProjects")).map((one) => one.root);
  // Fog was opened last and stays first, now at Rain's old path, while Rain is found at "Snow".
  // The order goes with the shows, not with their paths.
  expect(await roots()).toEqual([rain, snow]);
  renameSync(snow, fog);
  expect(await roots()).toEqual([rain, fog]);
});

test("the takes of a folder whose disk was away are followed again once it is back", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain");
  await desk.call("openProject", root);
  // Written only after the opening, so the desk has not picked this take up yet.
  const record = join(root, generationFile("gen_waits"));
  writeFileSync(
    record,
    JSON.stringify(take("gen_waits", { status: "submitting", phase: "queued" })),
  );
  const status = () => JSON.parse(readFileSync(record, "utf8")).status;
  renameSync(root, `${root} away`);
  desk.shell.events.emit("resume");
  renameSync(`${root} away`, root);
  // The folder is back, but no return has come since, so the take still waits.
  expect(status()).toBe("submitting");
  desk.shell.events.emit("resume");
  await expect.poll(status).toBe("failed");
});

test("while a take has to wait, the window is told of its folder only once something has changed", async () => {
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain");
  const waits = take("gen_waits", { status: "submitting", phase: "queued" });
  writeFileSync(join(root, generationFile("gen_waits")), JSON.stringify(waits));
  // The desk's own, which was loaded with it.
  const { ProjectStore: Store } = await import("../../store/store.ts");
  // `startDesk` resets the modules, so the `ProjectStore` imported above is another class than the
  // desk's, and a spy on it would catch nothing.
  const full = vi.spyOn(Store.prototype, "saveGeneration").mockImplementation(() => {
    throw new Error("The disk is full.");
  });
  await desk.call("openProject", root);
  const statuses = () =>
    desk
      .told(EVENTS.onProject)
      .map(({ generations }) => generations.find(({ id }) => id === waits.id)?.status);
  for (const _ of [1, 2, 3]) desk.shell.events.emit("resume");
  // One try at the opening and one at each of the three returns.
  expect(full).toHaveBeenCalledTimes(4);
  // Failed tries are not worth a message: this one is from the opening.
  expect(statuses()).toEqual(["submitting"]);

  full.mockRestore();
  desk.shell.events.emit("resume");
  await expect.poll(statuses).toEqual(["submitting", "failed"]);
});

test("a record that was mended by hand is there soon after the creator comes back", async () => {
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain");
  const file = join(root, "characters", "char_mara.json");
  writeFileSync(file, "{");
  // The clock is faked before the opening, so that timers set by the opening or by the return obey
  // it.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  await desk.call("openProject", root);
  await vi.advanceTimersByTimeAsync(1000);
  writeFileSync(file, JSON.stringify({ id: "char_mara", images: [] }));
  desk.shell.windows()[0]?.events.emit("focus");
  await vi.advanceTimersByTimeAsync(1000);
  // One problem at the opening for the record that is no JSON, and none after it was mended.
  expect(desk.told(EVENTS.onProject).map(({ problems }) => problems.length)).toEqual([1, 0]);
});

test("takes that nobody follows any more are looked for when the creator comes back after a while", async () => {
  const desk = await startDesk();
  const root = showIn(tempFolder(), "Rain");
  await desk.call("openProject", root);
  const store = new ProjectStore(root);
  // This store belongs to the test, so the desk is not told of the take it writes.
  store.saveGeneration(take("gen_left", { status: "submitting", phase: "queued" }));
  const focus = () => desk.shell.windows()[0]?.events.emit("focus");
  focus();
  // A return this soon after the opening doesn't look for takes.
  expect(store.generation("gen_left")?.status).toBe("submitting");

  const now = performance.now();
  // Eleven minutes ahead, which is long enough for the next return to look. The clock is restored
  // afterwards, or it would stand still for later tests.
  vi.spyOn(performance, "now").mockReturnValue(now + 11 * 60_000);
  onTestFinished(() => void vi.restoreAllMocks());
  focus();
  // Each poll makes a new store, so the status can't be one that an earlier store remembered.
  await expect.poll(() => new ProjectStore(root).generation("gen_left")?.status).toBe("failed");
});

test("an answer that waits for its open folder is put back as soon as that takes it, and counts what it cost", async () => {
  const profile = tempFolder();
  const desk = await startDesk({ profile });
  const root = showIn(tempFolder(), "Rain");
  await desk.call("openProject", root);
  const { id: runId, provider, model, startedAt: at } = draft("run_1", "episode");
  const run = { runId, provider, model, at, task: "episode (running)" } as const;
  // The run has 0.40 reserved in the journal, written after the window's first view and so not
  // part of its total.
  new ProjectStore(root).appendJournal({ ...run, estimateUsd: 0.4, reservation: true });
  const answer = { ...draft("run_1", "episode"), startedAt: "2026-01-02", costUsd: 0.03 };
  createRescue(profile).save(root, answer);
  desk.shell.events.emit("resume");
  desk.shell.events.emit("resume");
  const views = desk.told(EVENTS.onProject);
  // The second return must not put the answer back again: two views, and one draft in the last.
  expect(views.map(({ drafts }) => drafts)).toEqual([[], [expect.objectContaining(answer)]]);
  const [first, last] = views.map(({ spend }) => spend.totalUsd);
  // Only the real 0.03 is added. Had the reservation still counted, the difference would be 0.40
  // or more.
  expect((last ?? 0) - (first ?? 0)).toBeCloseTo(0.03);
});

test("a desk on stand-in services leaves the creator's own shows alone", async () => {
  const profile = tempFolder();
  const temp = tempFolder();
  // `temp` is a folder of its own, so that `real`, which lies in the system's temp directory as
  // well, counts as outside it.
  const desk = await startDesk({ profile, paths: { temp } });
  const real = showIn(tempFolder(), "Rain");
  await expect(desk.call("openProject", real)).rejects.toThrow("stand-in services");
  // The refusal must leave no trace in the creator's folder.
  expect(isLocked(real)).toBe(false);
  for (const place of [profile, temp]) {
    expect(await desk.call("openProject", showIn(place, "Rain"))).toMatchObject({ folder: {} });
  }
});

test("a folder that is dropped or chosen need not hold a show, and one that is named must", async () => {
  const home = tempFolder();
  const desk = await startDesk({ paths: { home } });
  const empty = join(home, "Ideas: one");
  mkdirSync(empty);
  // The name loses its colon, while `shown` keeps the real one and puts "~" for the home folder.
  const notMivo = { notMivo: { root: empty, name: "Ideas one", shown: "~/Ideas: one" } };
  const dropped = { dropped: true };
  expect(await desk.call("openProject", empty, dropped)).toEqual(notMivo);
  const film = join(home, "Holiday.mov");
  writeFileSync(film, "");
  expect(await desk.call("openProject", film, dropped)).toMatchObject({
    notMivo: { name: "Holiday.mov" },
  });
  // Dropping excuses a missing show, but not a folder that could never become one.
  await expect(desk.call("openProject", home, dropped)).rejects.toThrow("whole home folder");
  await expect(desk.call("openProject", empty)).rejects.toThrow("not a Mivo folder");
  await expect(desk.call("openProject", "Ideas")).rejects.toThrow("not a Mivo folder");

  // The fake dialog chooses nothing unless told to, which counts as a cancelled one.
  expect(await desk.call("openProject")).toBeNull();
  desk.shell.openFiles.mockResolvedValueOnce([empty]);
  // A chosen folder gets the same answer as a dropped one, without the `dropped` wish.
  expect(await desk.call("openProject")).toEqual(notMivo);
});
