/*
 * Makes short films with ffmpeg and compares the size of their posters with the shape they are to
 * be shown in, which can differ from that of their stored pixels.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { pictureSize } from "../../../shared/pictureHeader.ts";
import { frameOf } from "./frame.ts";

// 720x576 shown as 16/9 is 1024 wide in square pixels; 384/1024 is 0.375, and 576 times that is
// 216. The second film is within 384 already and keeps its size. In the last, the height comes to
// about 1.5 and is rounded to 2.
test.each([
  ["1280x720", "16/9", { width: 384, height: 216 }],
  ["90x160", "9/16", { width: 90, height: 160 }],
  ["720x576", "16/9", { width: 384, height: 216 }],
  ["720x1280", "255/1", { width: 384, height: 2 }],
])("the poster of a film of %s that is to look like %s", async (size, aspect, expected) => {
  const folder = mkdtempSync(join(tmpdir(), "mivo-frame-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const film = join(folder, "film.mov");
  const source = ["-f", "lavfi", "-i", `testsrc2=size=${size}:rate=25:duration=0.2`];
  const shown = ["-c:v", "mjpeg", "-pix_fmt", "yuvj420p", "-aspect", aspect];
  execFileSync("ffmpeg", ["-v", "error", ...source, ...shown, film]);
  const jpeg = await frameOf(film, { longestSide: 384, quality: 82 });
  expect(jpeg && pictureSize(jpeg, () => jpeg)).toMatchObject(expected);
});
