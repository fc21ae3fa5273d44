/*
 * Checks when a rendered movie still counts as the one that its episode's records describe. A test
 * writes a small movie with its print, then changes the folder, the spec or the file and asks
 * cutCurrent again with a freshly built spec. Each test has its own temporary folder, because the
 * movie and its print are written to disk.
 */
import { createHash } from "node:crypto";
import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { cutFilePath } from "../../shared/cut/movieFile.ts";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { episode, made, scene } from "./episode.fixture.ts";
import { cutCurrent, cutPrint, printOf } from "./print.ts";
import { renderSpec } from "./timeline.ts";

let base: string;
beforeEach(() => {
  base = mkdtempSync(join(tmpdir(), "mivo-print-test-"));
});
afterEach(() => rmSync(base, { recursive: true, force: true }));

/** An episode whose one shot has a new voice. */
const specIn = (root: string, clip = "clip") => {
  const line = { text: "Who is there?" };
  const generations = [
    made("video", clip, { params: { audio: true } }),
    made("voice", "voice", {
      links: { role: "revoice" },
      references: [{ path: `media/lab/${clip}.mp4`, role: "audio" }],
    }),
  ];
  const durations = { [`media/lab/${clip}.mp4`]: 4, "media/lab/voice.wav": 4 };
  const shots = [{ selectedTake: clip, read: "voice", lips: true, line }];
  // Absolute, and different after a move; the print leaves it out.
  const out = join(root, cutFilePath("prod_one"));
  return renderSpec(
    episode("series", [scene(shots)], { root, out, generations, durations }),
    "cut",
  );
};

function write(root: string, print: string) {
  const movie = join(root, cutFilePath("prod_one"));
  mkdirSync(dirname(movie), { recursive: true });
  writeFileSync(movie, "movie");
  // The word "movie" takes 5 bytes, the size that cutCurrent compares with the file's.
  writeFileSync(join(root, printOf("prod_one")), JSON.stringify({ spec: print, bytes: 5 }));
}

test("a movie stays current when its folder moves, until its size or what it shows changes", () => {
  const [root, moved] = [join(base, "show"), join(base, "moved")];
  write(root, cutPrint(specIn(root), root));
  expect(cutCurrent(root, "prod_one", specIn(root))).toBe(true);
  // Only the cut has a print on disk, so the board is not current although the spec is the same.
  expect(cutCurrent(root, "prod_one", specIn(root), "board")).toBe(false);
  renameSync(root, moved);
  // The new spec names other absolute paths, but they are the same relative to its root, and so is
  // the hash.
  expect(cutCurrent(moved, "prod_one", specIn(moved))).toBe(true);
  // Another clip changes the paths in the spec, while the movie and its print stay untouched.
  expect(cutCurrent(moved, "prod_one", specIn(moved, "other"))).toBe(false);
  // The spec matches again here; 13 bytes instead of 5 are what makes the movie outdated.
  writeFileSync(join(moved, cutFilePath("prod_one")), "another movie");
  expect(cutCurrent(moved, "prod_one", specIn(moved))).toBe(false);
});

test("a movie rendered while prints held the new voice's whole path is still current", () => {
  const root = join(base, "show");
  const { out: _, ...spec }: RenderSpec = specIn(root);
  // Every path relative but this one.
  const text = JSON.stringify(spec)
    .replaceAll(`"path":"${root}/`, '"path":"')
    .replaceAll(`"duck":"media`, `"duck":"${root}/media`);
  // Had the replacement found nothing, the hash would be that of today's print and the test would
  // prove nothing about the former one.
  expect(text).toContain(`"duck":"${root}/media/lab/voice.wav"`);
  // The hash depends on the order of the keys, which replacing within the text leaves as it was.
  write(root, createHash("sha256").update(text).digest("hex"));
  expect(cutCurrent(root, "prod_one", specIn(root))).toBe(true);
});
