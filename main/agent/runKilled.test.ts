/*
 * Kills a writing desk at chosen moments and checks what the next desk makes of its folder. For
 * each moment a child process writes episode 2 into its own folder against a shared mock server,
 * while this process polls that folder from outside and sends SIGKILL once the moment has come.
 * After all children are gone, a single new desk opens each folder, and its view and journal are
 * compared with what the dead desk left.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { expect, onTestFinished, test } from "vitest";
import { startMock } from "../../mock/server.ts";
import { buildProgram } from "../../scripts/build.mjs";
import type { FolderState } from "../../shared/folder.ts";
import type { JournalEntry } from "../../shared/records.ts";
import { isReservation } from "../../shared/takes/journal.ts";
import { startDesk } from "../desk/desk.fixture.ts";
import { series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { deskOn } from "./writer.fixture.ts";

type Moment = (state: FolderState, journal: JournalEntry[]) => boolean;

/**
 * Each moment is read from the folder's state and journal alone. The last never holds, so that
 * child runs to its own exit.
 */
const MOMENTS: Record<string, Moment> = {
  "its draft is there": ({ drafts }) => drafts.length > 0,
  "it is reserved": (_, journal) => journal.length > 0,
  "a part of it is saved": ({ drafts }) => drafts.some(({ text }) => text !== ""),
  "its answer is saved": ({ drafts }) => drafts.some(({ status }) => status === "landed"),
  "it is counted": (_, journal) => journal.length > 1,
  "it lands": ({ productions }) => productions.length > 1,
  "it is over": () => false,
};

test("wherever a desk dies, the next one finds the answer landed or kept, and counts the run once", async () => {
  const mock = await startMock({ paceMs: 15 });
  const home = mkdtempSync(join(tmpdir(), "mivo-run-killed-"));
  onTestFinished(async () => {
    await mock.close();
    rmSync(home, { recursive: true, force: true });
  });
  const source = fileURLToPath(new URL("runKilled.fixture.ts", import.meta.url));
  const program = await buildProgram(source, home, "desk.mjs");
  const { desk } = deskOn(home, mock.origin);
  // Stored under the `home` that is also handed to the children, so it has to be there before the
  // first one starts.
  desk.vault.set("openrouter", "sk-or-v1-stand-in", "pasted");
  await desk.catalog().load();

  writeFolder(join(home, "before"), series());
  // An identical folder in which nothing runs: its spend is subtracted below, leaving what the run
  // added.
  const before = new ProjectStore(join(home, "before")).state();

  async function killedWhen(name: string, moment: Moment): Promise<string> {
    const root = join(home, name);
    writeFolder(root, series());
    const child = spawn(process.execPath, [program, home, root, mock.origin], { stdio: "inherit" });
    // Listens before the polling starts: a child that exits by itself would otherwise have fired
    // the event before anyone waited for it.
    const gone = once(child, "exit");
    const store = new ProjectStore(root);
    while (child.exitCode === null && !moment(store.state(), store.journal())) await sleep(1);
    child.kill("SIGKILL");
    await gone;
    return root;
  }

  const deaths = await Promise.all(
    Object.entries(MOMENTS).map(async ([name, moment]) => {
      const root = await killedWhen(name, moment);
      // Read before the next desk opens the folder, as the state that the death left is what
      // decides whether a draft should be kept.
      return { name, root, left: new ProjectStore(root).state() };
    }),
  );
  const next = await startDesk({ profile: join(home, "profile") });
  for (const { name, root, left } of deaths) {
    const view = await next.call("openProject", root);
    if (!view || !("productions" in view)) throw new Error(`${name}: the folder did not open`);
    const { productions, drafts, problems, spend } = view;
    const landed = productions.length === 2;
    // A draft is expected to survive only if it holds text and its episode did not land.
    const isKept = !landed && left.drafts.some(({ text }) => text !== "");
    expect([name, problems, drafts.length]).toEqual([name, [], isKept ? 1 : 0]);

    const last = new ProjectStore(root).journal().at(-1);
    expect([name, last && isReservation(last)]).not.toEqual([name, true]);
    // With no journal line nothing was spent; otherwise the last line counts, its reported cost
    // before its estimate.
    const counted = last?.costUsd ?? last?.estimateUsd ?? 0;
    expect([name, spend.runs]).toEqual([name, last ? 1 : 0]);
    expect(spend.totalUsd - before.spend.totalUsd).toBeCloseTo(counted, 3);
  }
});
