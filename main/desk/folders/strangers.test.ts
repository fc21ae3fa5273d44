import { execFileSync } from "node:child_process";
import { linkSync, mkdirSync, rmSync, symlinkSync, truncateSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import type { BootSnapshot } from "../../../shared/bridge.ts";
import { encode } from "../../../shared/wire.ts";
import { series } from "../../store/commands/commands.fixture.ts";
import { writeFolder } from "../../store/desk.fixture.ts";
import { type DeskOptions, type StartedDesk, startDesk, tempFolder } from "../desk.fixture.ts";
import { createStartMark } from "./startMark.ts";

/** Shows that somebody sent, made to do harm. */

function showIn(home: string): string {
  const root = join(home, "Rain");
  writeFolder(root, series());
  return root;
}

type Harm = (file: string) => void;
const pipe: Harm = (file) => execFileSync("mkfifo", [file]);
const device: Harm = (file) => symlinkSync("/dev/zero", file);
const huge: Harm = (file) => {
  writeFileSync(file, "{");
  truncateSync(file, 65 * 1024 * 1024);
};
const nested: Harm = (file) => {
  const deep = `${'{"a":'.repeat(5000)}1${"}".repeat(5000)}`;
  writeFileSync(file, `{"id":"char_mara","images":[],"notes":${deep}}`);
};

/** Ten names of one record, as a small archive can hold them. Its lists take far more memory than their text. */
const crowd: Harm = (file) => {
  const lists = `[${"[],".repeat(240_000)}0]`;
  writeFileSync(file, `{"id":"char_x","images":${lists},"notes":"${"x".repeat(50e6)}"}`);
  for (let n = 1; n < 10; n++) linkSync(file, `${file}${n}.json`);
};
const values: Harm = (file) =>
  writeFileSync(file, `{"id":"char_mara","x":[${"[],".repeat(1e6)}0]}`);
const lines: Harm = (file) => writeFileSync(file, "x\n".repeat(1000));
const blank: Harm = (file) => writeFileSync(file, "\n".repeat(2e6));

const loop: Harm = (file) => symlinkSync(file, file);
const unknown: Harm = (file) => writeFileSync(file, '{"id":"prj_1","show":{"format":"opera"}}');

function openWith(harm: Harm, file: string) {
  return async (desk: StartedDesk) => {
    const root = showIn(tempFolder());
    mkdirSync(dirname(join(root, file)), { recursive: true });
    rmSync(join(root, file), { force: true });
    harm(join(root, file));
    return desk.call("openProject", root);
  };
}

const MARA = "characters/char_mara.json";

test.each<[string, Harm, string, string]>([
  ["a pipe", pipe, MARA, "it is not a plain file"],
  ["a device", device, "generations/gen_x.json", "it is not a plain file"],
  ["a record without an end", huge, "productions/prod_x.json", "it is larger than 64 MB"],
  ["a record nested without an end", nested, MARA, "it is nested too deeply"],
  ["a record of a million lists", values, MARA, "it holds too many values"],
  ["a pipe", pipe, "likeness.json", "it is not a plain file"],
  ["a pipe", pipe, ".mivo/pending/cmt_x.json", "it is not a change Mivo left"],
])("a show with %s in place of a record opens without it", async (_, harm, file, reason) => {
  const opened = await openWith(harm, file)(await startDesk());
  const told = { file, reason: expect.stringContaining(reason) };
  expect(opened).toMatchObject({ folder: { writer: true }, problems: [told] });
  expect(() => encode(opened)).not.toThrow();
});

test.each([
  [pipe, "mivo.json"],
  [nested, "mivo.json"],
  [device, "journal.jsonl"],
  [lines, "journal.jsonl"],
  [blank, "journal.jsonl"],
  [unknown, "mivo.json"],
  [loop, "drafts"],
])("a show that can't be told without a file is refused in words", async (harm, file) => {
  await expect(openWith(harm, file)(await startDesk())).rejects.toThrow(`${file} cannot be read`);
});

test("a show whose records would fill the memory is refused in words", async () => {
  const opened = openWith(crowd, "characters/char_x.json")(await startDesk());
  await expect(opened).rejects.toThrow(/characters\/char_x.* cannot be read/);
});

test.each<[string, Harm]>([
  ["a pipe", pipe],
  ["a folder", (file) => mkdirSync(join(file, "x"), { recursive: true })],
  ["a link to nowhere", (file) => symlinkSync(`${file} gone`, file)],
])("%s in place of the lock keeps nobody out of the show", async (_, harm) => {
  const opened = await openWith(harm, ".mivo/lock")(await startDesk());
  expect(opened).toMatchObject({ folder: { writer: true }, problems: [] });
});

test.each([".mivo", ".mivo/pending"])(
  "a show whose %s leads out of it is only read, and says why",
  async (link) => {
    const theirs = tempFolder();
    const opened = await openWith((file) => symlinkSync(theirs, file), link)(await startDesk());
    expect(opened).toMatchObject({ folder: { writer: false, linked: true } });
  },
);

test.each([
  ["keeps a start from its window", true],
  ["holds main up once the page is there", false],
])("a show that %s does so once", async (_, blank) => {
  const profile = tempFolder();
  const root = showIn(tempFolder());
  const shownAt = async (options: DeskOptions = {}) => {
    const { shell } = await startDesk({ profile, ...options });
    // A desk that shows nothing is quit in order, too; one that stands still is killed.
    const quit = () => shell.events.emit("willQuit");
    return { shown: (shell.read("pb:boot") as BootSnapshot).project?.root, quit };
  };
  await (await startDesk({ profile })).call("openProject", root);
  const good = await shownAt();
  good.quit();
  const bad = await shownAt({ blank });
  if (blank) bad.quit();
  expect([good.shown, bad.shown]).toEqual([root, root]);
  expect([(await shownAt()).shown, (await shownAt()).shown]).toEqual([undefined, undefined]);
});

test("a page that came is trusted once main has answered it for a while, however long that takes", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const mark = createStartMark(tempFolder());
  mark.leave();
  mark.pageCame();
  const standStill = vi.spyOn(performance, "now").mockReturnValue(performance.now() + 60_000);
  vi.advanceTimersByTime(5000);
  // Whoever closes a window that stands still ends the desk in order, once main goes on.
  mark.quit();
  expect(mark.isLeft()).toBe(true);
  standStill.mockRestore();
  vi.advanceTimersByTime(5000);
  expect(mark.isLeft()).toBe(false);
});
