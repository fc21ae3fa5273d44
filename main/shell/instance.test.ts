import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { lockInstance } from "./instance.ts";

test.each(["linux", "darwin"] as const)(
  "a profile has one desk on %s, which hears of the next",
  async (platform) => {
    const profile = mkdtempSync(join(tmpdir(), "mivo-profile-"));
    const knocked = vi.fn();
    const release = lockInstance(profile, knocked, platform);
    expect(lockInstance(profile, () => {}, platform)).toBeNull();
    await expect.poll(() => knocked.mock.calls.length).toBe(1);
    release?.();
    const next = lockInstance(profile, () => {}, platform);
    expect(next).not.toBeNull();
    next?.();
  },
);
