/** Makes Chromium's folder ready for its start. */
import { mkdir, readlink, rm, writeFile } from "node:fs/promises";
import { hostname } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";

/** How long a Chromium whose desk was killed may take to notice and end. */
const ENDING_MS = 5000;
const LOOK_MS = 50;

export async function prepareProfile(profile: string): Promise<void> {
  await freeProfile(profile);
  const settings = join(profile, "Default");
  await mkdir(settings, { recursive: true, mode: 0o700 });
  // Else Chromium offers to keep a provider's key as a password of its own. It writes this file anew
  // as soon as it runs, with what stands in it now.
  const text = JSON.stringify({ credentials_enable_service: false });
  await writeFile(join(settings, "Preferences"), text, { flag: "wx" }).catch(() => {});
}

/** The desk has taken its own lock on the profile before: whoever still holds this one is ending. */
async function freeProfile(profile: string): Promise<void> {
  const lock = join(profile, "SingletonLock");
  const holder = await readlink(lock).catch(() => "");
  const [, host, pid] = /^(.*)-(\d+)$/.exec(holder) ?? [];
  // Under another name this machine looks like a second one, and Chromium would refuse to start.
  if (host !== hostname()) return rm(lock, { force: true });
  const giveUp = Date.now() + ENDING_MS;
  while (runs(Number(pid)) && Date.now() < giveUp) await sleep(LOOK_MS);
}

function runs(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}
