import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { showPath } from "./showPath.ts";

const base = mkdtempSync(join(tmpdir(), "mivo-path-test-"));
afterAll(() => rmSync(base, { recursive: true, force: true }));

// The show itself is opened through a link, and holds links that stay inside and that lead out.
mkdirSync(join(base, "disk", "show", "media"), { recursive: true });
mkdirSync(join(base, "outside"));
writeFileSync(join(base, "disk", "show", "media", "a.png"), "");
writeFileSync(join(base, "outside", "a.png"), "");
const root = join(base, "show");
symlinkSync(join(base, "disk", "show"), root);
symlinkSync("media", join(root, "same"));
symlinkSync(join(base, "outside"), join(root, "out"));
symlinkSync(join(base, "gone"), join(root, "media", "dangling"));

test.each([
  ["media/a.png", false],
  ["same/a.png", false],
  ["media/../media/a.png", false],
  ["media/new/b.png", true],
  // No file can ever be there: for whoever looks for it, it is missing like any other.
  ["media/a.png/b.png", true],
  [`media/${"long".repeat(100)}.png`, true],
])("%s lies in the show", (path, missing) => {
  expect(showPath(root, path, missing)).toBe(join(root, path));
});

test.each([
  ["", true],
  [".", false],
  ["media/..", false],
  ["media/../../x", true],
  ["/tmp/x", true],
  ["media/a\0.png", true],
  ["out/a.png", false],
  ["out/new.png", true],
  ["media/dangling", true],
  ["media/dangling/b.png", true],
])("%j is refused", (path, missing) => {
  expect(() => showPath(root, path, missing)).toThrow("invalid_payload");
});

test("a file that should be there and is not is told as such", () => {
  expect(() => showPath(root, "media/b.png")).toThrow("ENOENT");
});
