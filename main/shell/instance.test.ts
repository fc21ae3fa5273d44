/*
 * Takes real locks on new temporary profiles. The platform that is passed in picks the form of the
 * address, whatever system the tests run on.
 */
import { spawnSync } from "node:child_process";
import { mkdtempSync } from "node:fs";
import { Server } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { lockInstance } from "./instance.ts";

const PLATFORMS = ["linux", "darwin"] as const;

test.each(PLATFORMS)("a profile has one desk on %s, which hears of the next", async (platform) => {
  const profile = mkdtempSync(join(tmpdir(), "mivo-profile-"));
  const knocked = vi.fn();
  const release = lockInstance(profile, knocked, platform);
  // The knock blocks this process until its child has ended, so the first holder hears of it only
  // afterwards. That is why the next line polls.
  expect(lockInstance(profile, () => {}, platform)).toBeNull();
  await expect.poll(() => knocked.mock.calls.length).toBe(1);
  release?.();
  const next = lockInstance(profile, () => {}, platform);
  expect(next).not.toBeNull();
  next?.();
});

test.each(PLATFORMS)("a desk that was killed on %s keeps its profile from nobody", (platform) => {
  const profile = mkdtempSync(join(tmpdir(), "mivo-profile-"));
  const listen = vi.spyOn(Server.prototype, "listen");
  lockInstance(profile, () => {}, platform)?.();
  // The lock was taken and given back just to learn its address, which is free again for the
  // child.
  const address = JSON.stringify(listen.mock.lastCall?.[0]);
  // SIGKILL leaves no time to tidy up. Where the address is a file, it stays behind, and the next
  // lock has to remove it before it can listen.
  const killed = `require("net").createServer().listen(${address}, () => process.kill(process.pid, "SIGKILL"))`;
  expect(spawnSync(process.execPath, ["-e", killed]).signal).toBe("SIGKILL");
  const next = lockInstance(profile, () => {}, platform);
  expect(next).not.toBeNull();
  next?.();
});
