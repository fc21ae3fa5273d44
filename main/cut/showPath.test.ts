/*
 * Checks which paths of a show may be read and which may be written, on real folders and links.
 * Reading through showPath accepts a linked folder below the media, while writing through
 * mediaPlace refuses it and lets only the media folder itself be a link. The first tests share one
 * show; the last also builds a second one, whose media link it replaces between checks.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { mediaPlace, showPath } from "./showPath.ts";

const base = mkdtempSync(join(tmpdir(), "mivo-path-test-"));
afterAll(() => rmSync(base, { recursive: true, force: true }));

// The show itself is opened through a link, and holds links that stay inside and that lead out.
mkdirSync(join(base, "disk", "show", "media"), { recursive: true });
mkdirSync(join(base, "outside"));
writeFileSync(join(base, "disk", "show", "media", "a.png"), "");
// It exists, so a path that leads here is refused for its place and not because the file is
// missing.
writeFileSync(join(base, "outside", "a.png"), "");
const root = join(base, "show");
symlinkSync(join(base, "disk", "show"), root);
symlinkSync("media", join(root, "same"));
symlinkSync(join(base, "outside"), join(root, "out"));
symlinkSync(join(base, "outside"), join(root, "media", "disk"));
symlinkSync(join(base, "outside", "a.png"), join(root, "media", "linked.png"));
// Its target is never created.
symlinkSync(join(base, "gone"), join(root, "media", "dangling"));

// The second value is passed as `missing`: where it is false, the file has to be there.
test.each([
  ["media/a.png", false],
  ["same/a.png", false],
  ["media/../media/a.png", false],
  ["media/disk/a.png", false],
  ["media/new/b.png", true],
  // No file can ever be there: for whoever looks for it, it is missing like any other.
  ["media/a.png/b.png", true],
  [`media/${"long".repeat(100)}.png`, true],
])("%s lies in the show", (path, missing) => {
  // The path comes back below the root as given, with no link resolved.
  expect(showPath(root, path, missing)).toBe(join(root, path));
});

test.each([
  "",
  ".",
  "media/..",
  "media/../../x",
  "/tmp/x",
  "a\0.png",
  "out/a.png",
  "media/linked.png",
])("%j is refused", (path) => {
  // With `missing` set, an absent file is no reason to throw, so the refusal comes from the path
  // itself.
  expect(() => showPath(root, path, true)).toThrow("invalid_payload");
});

test("a file that should be there and is not is told as such", () => {
  // By default the file is looked up, and the error of that lookup is passed on unchanged.
  expect(() => showPath(root, "media/b.png")).toThrow("ENOENT");
});

test("what is written follows no link but that of the media, and that into no other show", () => {
  const place = "media/cuts/prod_one-cut.mp4";
  expect(mediaPlace(root, place)).toBe(join(root, place));
  for (const path of ["media/disk/b.mp4", "media/dangling", "media/dangling/b.mp4", "out/b.mp4"]) {
    expect(() => mediaPlace(root, path), path).toThrow("nothing was written");
  }

  const moved = join(base, "moved");
  const other = join(base, "other");
  for (const folder of [moved, join(other, "media")]) mkdirSync(folder, { recursive: true });
  // Makes this folder a show. Its media folder holds no such file, so the check has to climb to
  // the parent to find it.
  writeFileSync(join(other, "mivo.json"), "{}");
  const leadTo = (folder: string) => symlinkSync(folder, join(moved, "media"));
  leadTo(join(base, "outside"));
  expect(mediaPlace(moved, place)).toBe(join(moved, place));
  for (const elsewhere of [join(other, "media"), join(base, "gone")]) {
    // Removes the link alone, to make room for the next one.
    rmSync(join(moved, "media"));
    leadTo(elsewhere);
    expect(() => mediaPlace(moved, place), elsewhere).toThrow("nothing was written");
  }
});
