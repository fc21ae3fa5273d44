/** The posters of a batch of new pictures, beside ffmpeg making the same pictures as small, two at a time. */
import { execFileSync } from "node:child_process";
import { copyFileSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createPosters, type Thumbnail, thumbnailBy } from "../main/desk/posters.ts";
import { hold, median, millis } from "./limits.ts";
import { openPictures } from "./pictures.fixture.ts";

const PICTURES = 120;
const ROUNDS = 3;

const folder = mkdtempSync(join(tmpdir(), "mivo-bench-posters-"));
const names = Array.from({ length: PICTURES }, (_, i) => `${i}.png`);
const [first = ""] = names;
const drawn = ["-f", "lavfi", "-i", "mandelbrot=size=1024x1792", "-frames:v", "1"];
// Only one picture is drawn. The others are copies under names of their own, which costs far less
// than 120 drawings.
execFileSync("ffmpeg", ["-v", "error", ...drawn, join(folder, first)]);
for (const name of names.slice(1)) copyFileSync(join(folder, first), join(folder, name));

const { toJpeg, systemThumbnail, end } = await openPictures(folder);

/**
 * Asks for all posters at once and leaves it to createPosters how many are made side by side. One
 * null fails the whole run, since a missing poster would make it look faster.
 */
async function makeAll(cache: string, thumbnail: Thumbnail): Promise<void> {
  const posters = createPosters(join(folder, cache), thumbnail);
  const made = await Promise.all(names.map((name) => posters.posterOf(folder, name)));
  if (made.includes(null)) throw new Error("A picture has no poster.");
}

// Without the way out that the desk has for pictures that its browser doesn't read.
const byBrowser = thumbnailBy({ toJpeg, systemThumbnail: async () => null });
/**
 * A toJpeg that gives null leaves every picture to systemThumbnail.
 */
const byFfmpeg = thumbnailBy({ toJpeg: async () => null, systemThumbnail });
const ratios: number[] = [];
for (let round = 0; round < ROUNDS; round++) {
  // Each round and each way has a cache folder of its own, such as ffmpeg0 and posters0, so no
  // poster is found ready made.
  const reference = await millis(() => makeAll(`ffmpeg${round}`, byFfmpeg));
  ratios.push((await millis(() => makeAll(`posters${round}`, byBrowser))) / reference);
}
hold("120 posters of new pictures, over ffmpeg making them", median(ratios), 2);

// The browser's profile lies in this folder, so the browser ends before the folder is removed.
await end();
rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
// Without an argument, this keeps the exit code that hold may have set.
process.exit();
