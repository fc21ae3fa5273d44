/*
 * Has a real child process hold the profile's lock. The mocked sleep ends that process, so the
 * number of sleeps tells whether the start waited for it.
 */
import { spawn } from "node:child_process";
import { mkdtempSync, symlinkSync } from "node:fs";
import { hostname, tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import { prepareProfile } from "./profile.ts";

vi.mock("node:timers/promises");

test.each([
  ["waits for the last desk's Chromium to end", (profile: string) => profile, 1],
  ["does not wait for a program that has the number of one that crashed", () => "/elsewhere", 0],
])("a start %s", async (_, profileOf, waits) => {
  const profile = mkdtempSync(join(tmpdir(), "mivo profile-"));
  // After the bare dashes Node leaves the flag alone, but it still shows in the process's
  // arguments.
  const args = ["-e", "setInterval(() => {}, 1000)", "--", `--user-data-dir=${profileOf(profile)}`];
  const holder = spawn(process.execPath, args);
  const ended = new Promise((resolve) => holder.on("exit", resolve));
  symlinkSync(`${hostname()}-${holder.pid}`, join(profile, "SingletonLock"));
  vi.mocked(sleep).mockReset();
  vi.mocked(sleep).mockImplementation(async () => {
    holder.kill();
    // Without this the next look could still find the process and sleep again.
    await ended;
  });
  await prepareProfile(profile);
  expect(sleep).toHaveBeenCalledTimes(waits);
  holder.kill();
});
