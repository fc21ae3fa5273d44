/** Makes Chromium's folder ready for its start. */
import { execFile } from "node:child_process";
import { mkdir, readlink, rm, writeFile } from "node:fs/promises";
import { hostname } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { promisify } from "node:util";

/** How long a Chromium whose desk was killed may take to notice and end. */
const ENDING_MS = 20_000;
const LOOK_MS = 100;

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
  const [, host, pid = ""] = /^(.*)-(\d+)$/.exec(holder) ?? [];
  // Under another name this machine looks like a second one, and Chromium would refuse to start.
  const isEnding = async () => host === hostname() && (await isChromiumOn(profile, pid));
  for (const giveUp = Date.now() + ENDING_MS; await isEnding(); await sleep(LOOK_MS)) {
    if (Date.now() > giveUp) return;
  }
  await rm(lock, { force: true });
}

/** After a crash the number in the lock may be another program's by now. */
async function isChromiumOn(profile: string, pid: string): Promise<boolean> {
  const asked = promisify(execFile)("ps", ["-ww", "-o", "args=", "-p", pid]);
  return asked.then(
    ({ stdout }) => stdout.includes(`--user-data-dir=${profile}`),
    () => false,
  );
}
