import { chmodSync, mkdirSync, mkdtempSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { checkNode, checkOwner, findChromium, packagesMatch, ROOT } from "./setup.mjs";

/** Nothing is closed to root, who may run the tests. */
vi.mock("node:fs", async (original) => {
  const fs = await original<typeof import("node:fs")>();
  const accessSync: typeof fs.accessSync = (file, mode) => {
    if (fs.statSync(file).mode & 0o200) fs.accessSync(file, mode);
    else throw new Error("EACCES");
  };
  return { ...fs, accessSync };
});

test.each([
  ["20.19.0", true],
  ["20.18.3", false],
  ["21.7.0", false],
  ["22.11.0", false],
  ["22.12.0", true],
  ["23.9.0", false],
  ["24.0.0", true],
  ["26.1.0", true],
])("Node.js %s runs Mivo: %s", (version, runs) => {
  const check = () => checkNode(version);
  if (runs) expect(check).not.toThrow();
  else expect(check).toThrow(version);
});

test("packages are installed again only when the lock asks for something else", () => {
  const lock = {
    packages: {
      "": { version: "0.1.0" },
      "node_modules/react": { version: "19.3.1" },
      "node_modules/for-another-system": { version: "1.0.0", optional: true },
    },
  };
  const installed = (react: string) => ({
    packages: { "node_modules/react": { version: react }, "node_modules/tried-out": {} },
  });
  expect(packagesMatch(lock, installed("19.3.1"))).toBe(true);
  expect(packagesMatch(lock, installed("19.3.0"))).toBe(false);
  expect(packagesMatch(lock, { packages: {} })).toBe(false);
});

test("a Chromium that can't write the profile is left for another browser", () => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-path-"));
  const program = (name: string, text: string) =>
    writeFileSync(join(folder, name), `#!/bin/sh\n${text}`, { mode: 0o755 });
  program("snap", "");
  symlinkSync(join(folder, "snap"), join(folder, "chromium"));
  program("chromium-browser", 'exec /snap/bin/chromium "$@"');
  program("google-chrome", 'exec /opt/google/chrome/chrome "$@"');
  vi.stubEnv("PATH", folder);
  vi.stubEnv("MIVO_CHROMIUM", "");
  expect(findChromium()).toBe(join(folder, "google-chrome"));
  vi.unstubAllEnvs();
});

test("what another user's start left closed is told of, with what opens it", () => {
  const clone = mkdtempSync(join(tmpdir(), "mivo-clone-"));
  const [dist, bin, mine] = ["dist", "bin", "mine"].map((name) => join(clone, name)) as [
    string,
    string,
    string,
  ];
  for (const folder of [dist, join(bin, "fonts"), join(mine, "own")]) {
    mkdirSync(folder, { recursive: true });
  }
  for (const theirs of [dist, join(bin, "fonts")]) chmodSync(theirs, 0o500);
  expect(() => checkOwner(mine, join(clone, "not there"))).not.toThrow();
  for (const theirs of [dist, bin]) {
    expect(() => checkOwner(mine, theirs)).toThrow(`sudo chown -R $(id -u) "${ROOT}"`);
  }
});
