import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { CHANGES, openDesk } from "./desk.fixture.ts";
import { processAlive } from "./lockFile.ts";
import { createFolderLocks, type FolderLocks } from "./locks.ts";

/** A desk in a process of its own, for the tests in which one dies, sleeps or contends with another. */

const [, , task, root = "", detail = ""] = process.argv;

/** Makes a change of the desk's own, and dies at its nth write. */
function landAndDie(type: string, writes: number): void {
  const intent = Object.values(CHANGES).find((change) => change.type === type);
  if (!intent || !("runId" in intent || intent.type === "landOwnPicture")) throw new Error(type);
  let written = 0;
  const { applier, store } = openDesk(root, {
    afterWrite: () => {
      if (++written === writes) process.kill(process.pid, "SIGKILL");
    },
  });
  applier.applyMain(store, intent);
}

let lateMs = 0;
const locksOf = (userData: string): FolderLocks =>
  createFolderLocks({
    userData,
    version: "1.0.0",
    pid: process.pid,
    boot: undefined,
    alive: processAlive,
    now: () => Date.now() + lateMs,
  });

/** Takes and leaves the folder again and again. Where another desk writes at the same time, the marker is there. */
function race(locks: FolderLocks): void {
  const marker = join(root, "writing");
  const outcome = { won: 0, together: 0 };
  for (let round = 0; round < 400; round++) {
    if (!locks.acquire(root).ok) continue;
    outcome.won++;
    try {
      writeFileSync(marker, "", { flag: "wx" });
      rmSync(marker);
    } catch {
      outcome.together++;
    }
    locks.release(root);
  }
  process.send?.(outcome);
}

/** Answers what it is asked, on a clock that it is told to set. */
function answer(locks: FolderLocks): void {
  process.on("message", (question) => {
    if (typeof question === "number") lateMs = question;
    process.send?.(question === "acquire" ? locks.acquire(root).ok : locks.ours(root));
  });
}

if (task === "land") {
  const [type = "", writes = ""] = detail.split(":");
  landAndDie(type, Number(writes));
} else if (task === "race") race(locksOf(detail));
else answer(locksOf(detail));
