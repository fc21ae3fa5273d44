/*
 * Kills real desk processes in the middle of a landing and lets several contend for one folder,
 * then checks what the next desk finds there. The desk program is bundled once from the crash
 * fixture, because a child process has to run it as a plain script; each test starts with a fresh
 * series in `root`. The landing test waits for its child to die and then finishes the change in
 * this process, while the lock tests keep their children alive and question them by message.
 */
import { type ChildProcess, fork, spawnSync } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest";
import { buildProgram } from "../../scripts/build.mjs";
import type { IntentType } from "../../shared/intents.ts";
import type { TaskName } from "../../shared/records.ts";
import { series } from "./commands/commands.fixture.ts";
import { draft, writeFolder } from "./desk.fixture.ts";
import { completePending, pendingOf } from "./manifests.ts";
import { PENDING_DIR } from "./paths.ts";
import { ProjectStore } from "./store.ts";

let programs: string;
let desk: string;
let root: string;
beforeAll(async () => {
  programs = mkdtempSync(join(tmpdir(), "mivo-program-"));
  const source = fileURLToPath(new URL("crash.fixture.ts", import.meta.url));
  desk = await buildProgram(source, programs, "desk.mjs");
});
afterAll(() => rmSync(programs, { recursive: true, force: true }));
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), "mivo-crash-"));
  writeFolder(root, series());
});
afterEach(() => rmSync(root, { recursive: true, force: true }));

/** The records with their texts, the finished change's manifest aside. */
function texts(): Map<string, string> {
  const files = readdirSync(root, { recursive: true, encoding: "utf8" });
  // Keys are paths relative to the root, the form in which a manifest names its files, so its
  // writes can be laid over this map.
  return new Map(
    files
      .filter((file) => file.endsWith(".json") && !file.startsWith(PENDING_DIR))
      .map((file) => [file, readFileSync(join(root, file), "utf8")]),
  );
}

test.each<[IntentType, TaskName, writes: number]>([
  ["landShow", "show", 4],
  ["landEpisode", "episode", 4],
  ["landRewrite", "rewrite", 3],
  ["landWatch", "watch", 3],
  ["landOriginality", "originality", 3],
  ["landRecap", "recap", 3],
  ["landOwnPicture", "show", 3],
])("%s is there whole or not at all, wherever its desk dies", (type, task, writes) => {
  // The manifest's own write counts as the first: at 1 no record has changed yet, and with 4
  // writes the rounds 2 to 4 die after the first, second and third record.
  for (let last = 1; last <= writes; last++) {
    rmSync(root, { recursive: true });
    writeFolder(root, series());
    // The landings of a run name `run_1`, so the draft has to carry that id.
    new ProjectStore(root).saveDraft(draft("run_1", task));
    const before = texts();
    const died = spawnSync(process.execPath, [desk, "land", root, `${type}:${last}`]);
    expect(died.signal).toBe("SIGKILL");

    // Even after the last record the manifest is still here, since `commitPatch` removes it only
    // once `carryOut` has returned.
    const [left] = pendingOf(root);
    const whole = new Map(before);
    for (const { file, after } of left?.manifest?.writes ?? []) whole.set(file, after ?? "");
    // Without a manifest `whole` would equal `before`, and the comparison below would prove
    // nothing.
    expect(whole).not.toEqual(before);
    expect(completePending(root, { session: "next" }).problems).toEqual([]);
    expect(texts()).toEqual(whole);
    const { problems, drafts } = new ProjectStore(root).state();
    // An own picture comes from no run, so the draft stays; the other landings use theirs up.
    expect([problems, drafts.length]).toEqual([[], type === "landOwnPicture" ? 1 : 0]);
  }
  const done = spawnSync(process.execPath, [desk, "land", root, `${type}:${writes + 1}`]);
  expect([done.signal, existsSync(join(root, "mivo.json"))]).toEqual([null, true]);
});

/**
 * `fork` opens the message channel that `process.send` in the child needs.
 */
const start = (...args: string[]): ChildProcess => fork(desk, args);

/**
 * Answers carry no mark of their question, so a child may be asked only one thing at a time.
 */
async function ask(child: ChildProcess, question: string | number): Promise<unknown> {
  child.send(question);
  const [answer] = await once(child, "message");
  return answer;
}

test("two desks that contend for a folder never write it at the same time", async () => {
  const desks = ["a", "b", "c"].map((profile) => start("race", root, join(programs, profile)));
  const outcomes = await Promise.all(desks.map((child) => once(child, "message")));
  for (const [outcome] of outcomes) expect(outcome).toMatchObject({ together: 0 });
  expect(outcomes.some(([{ won }]) => won > 0)).toBe(true);
});

test("a folder passes on from a desk that was killed, and from one that slept too long", async () => {
  const shared = join(programs, "shared");
  const [killed, sleeper, last] = [shared, shared, join(programs, "other")].map((profile) =>
    start("answer", root, profile),
  );
  if (!killed || !sleeper || !last) throw new Error("no desks");
  try {
    expect(await ask(killed, "acquire")).toBe(true);
    expect(await ask(sleeper, "acquire")).toBe(false);
    killed.kill("SIGKILL");
    // `kill` only sends the signal; the process may still count as alive until its exit is seen.
    await once(killed, "exit");
    expect(await ask(sleeper, "acquire")).toBe(true);
    sleeper.kill("SIGSTOP");
    expect(await ask(last, "acquire")).toBe(false);
    // Sets the child's clock 121 seconds ahead, so nobody has to wait; the answer itself doesn't
    // matter.
    await ask(last, 121_000);
    expect(await ask(last, "acquire")).toBe(true);
    sleeper.kill("SIGCONT");
    expect([await ask(sleeper, "ours"), await ask(last, "ours")]).toEqual([false, true]);
  } finally {
    // SIGKILL also ends a stopped process, so a failure before SIGCONT leaves no sleeper behind.
    for (const child of [sleeper, last]) child.kill("SIGKILL");
  }
});
