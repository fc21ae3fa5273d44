/** A home folder for the tests of one file, and what they start in it. All of it ends and goes with them. */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { afterAll, vi } from "vitest";
import { codeOf } from "../main/store/recordFiles.ts";
import { type Mock, type MockOptions, startMock } from "../mock/server.ts";
import { type Desk, openDesk } from "./desk.ts";

/** Takes a folder away that a browser which is ending may write to for another moment. */
export async function remove(folder: string): Promise<void> {
  for (;;) {
    try {
      // Its own retries leave alone what was written since they began.
      return rmSync(folder, { recursive: true, force: true });
    } catch (error) {
      if (codeOf(error) !== "ENOTEMPTY") throw error;
      await sleep(100);
    }
  }
}

/** A folder that is there until the last test of the file has ended. */
export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "mivo-e2e-"));
  afterAll(() => remove(folder));
  return folder;
}

export interface Home {
  readonly folder: string;
  /** What the desk keeps for itself, unless it is opened on a profile of another name. */
  readonly profile: string;
  openDesk(profile?: string): Promise<Desk>;
  /** Services that the test can look into, and that outlive the desk. Without them each desk has its own. */
  startServices(options?: MockOptions): Promise<Mock>;
}

export function makeHome(): Home {
  const folder = temporaryFolder();
  const desks: Desk[] = [];
  const services: Mock[] = [];
  vi.stubEnv("HOME", folder);
  afterAll(async () => {
    await Promise.all(desks.map(end));
    await Promise.all(services.map((mock) => mock.close()));
  });

  return {
    folder,
    profile: join(folder, "profile"),
    async openDesk(profile = "profile") {
      const desk = await openDesk(join(folder, profile));
      desks.push(desk);
      return desk;
    },
    async startServices(options) {
      const mock = await startMock(options);
      services.push(mock);
      vi.stubEnv("MIVO_MOCK_PROVIDERS", mock.origin);
      return mock;
    },
  };
}

const QUITS_WITHIN_MS = 120_000;

/** After a test that failed while takes were on their way, the desk asks first, and nobody is there to answer. */
async function end(desk: Desk): Promise<void> {
  let isKilled = false;
  const late = setTimeout(() => {
    isKilled = desk.process.kill("SIGKILL");
  }, QUITS_WITHIN_MS);
  await desk.quit();
  clearTimeout(late);
  if (isKilled) throw new Error("The desk did not quit.");
}
