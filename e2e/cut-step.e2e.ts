// An episode's cut at its presses: what its timeline shows is what its movie plays, frame by frame.
import { execFileSync } from "node:child_process";
import { mkdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { FILMED, writeFilmed } from "../main/handlers/filmedFolder.fixture.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
const root = join(home.folder, "Harbour Lights");
const videos = join(home.folder, "Videos");
const movie = join(root, "media", "cuts", "prod_one-cut.mp4");
let desk: Desk;

/**
 * What ffmpeg writes to standard output comes back as bytes, which shownFrames reads as pixels.
 * With -y it overwrites a file instead of asking.
 */
const ffmpeg = (...args: string[]) => execFileSync("ffmpeg", ["-v", "error", "-y", ...args]);

/**
 * Four seconds at 24 frames each. The same number is the count of bar positions, so one column of
 * the picture stands for one frame of the clip.
 */
const FRAMES = 96;

/** In each frame a light bar stands a little further to the right. */
function filmBar(): Uint8Array {
  const file = join(home.folder, "bar.mp4");
  // The picture is 384 pixels wide and the bar 4. In frame N it covers the pixels from 4N on:
  // frame 10 lights 40 to 43. Both chroma planes stay at 128, which leaves it grey.
  const bar = `color=s=${4 * FRAMES}x216:r=24:d=4,geq=lum='if(eq(floor(X/4),N),235,16)':cb=128:cr=128`;
  ffmpeg("-f", "lavfi", "-i", bar, "-f", "lavfi", "-i", "sine=220:d=4", file);
  return readFileSync(file);
}

/** Which frame of the clip each frame of the movie shows. */
function shownFrames(): number[] {
  // Averaging down to 96 by 1 turns each bar position into a single pixel. In gray that is one
  // byte, so every 96 bytes of output are one frame of the movie.
  const small = ["-vf", `scale=${FRAMES}:1:flags=area`, "-f", "rawvideo", "-pix_fmt", "gray"];
  const pixels = ffmpeg("-i", movie, ...small, "pipe:1");
  return Array.from({ length: pixels.length / FRAMES }, (_, frame) => {
    const row = pixels.subarray(frame * FRAMES, (frame + 1) * FRAMES);
    // The place of the brightest pixel is the number of the clip's frame: a peak in column 10
    // means that frame 10 is shown. Taking the maximum needs no fixed threshold, so loss from
    // encoding does little harm.
    return row.indexOf(Math.max(...row));
  });
}

/**
 * The end is left out: range(2, 93) gives 2 to 92, and range(0, 96, 2) gives the 48 even numbers
 * up to 94.
 */
const range = (from: number, to: number, step = 1): number[] =>
  Array.from({ length: Math.ceil((to - from) / step) }, (_, n) => from + n * step);

beforeAll(async () => {
  writeFilmed(root, [FILMED, FILMED], {}, { ".mp4": filmBar() });
  mkdirSync(videos);
  desk = await home.openDesk();
  await desk.call("catalog");
  await desk.call("openProject", root);
});

test("a trimmed cut plays what its timeline shows, and leaves as a film to post", async () => {
  const { page } = desk;
  const press = (name: string | RegExp) => page.getByRole("button", { name });
  const decision = (name: string) => page.locator("[data-decision]").getByText(name).waitFor();
  // The player's time as a frame number, at 24 frames a second. It is passed as a string because
  // it runs in the page.
  const seen = () => page.evaluate("Math.floor(document.querySelector('video').currentTime * 24)");

  await press(/^Open Episode 1/).click();
  await page.getByRole("tab", { name: "Cut" }).click();
  await press(/^Shot 1 · /).click();
  for (const _ of range(0, 3)) await press("Ends at: one frame less").click();
  for (const _ of range(0, 2)) await press("Starts at: one frame more").click();
  await press(/^Shot 2 · /).click();
  await page.getByRole("radio", { name: "2×" }).click();
  await press(/partly 2× faster$/).waitFor();
  await press("Render the cut").click();
  await decision("Export…");
  // Three presses at the end and two at the start leave frames 2 to 92 of the first shot, 91 in
  // all. At double speed the second shows every other frame, which makes 48.
  expect(shownFrames()).toEqual([...range(2, 93), ...range(0, 96, 2)]);
  // The first shot fills movie frames 0 to 90, so 91 is the first frame of the second shot, the
  // one that was selected last.
  await expect.poll(seen).toBe(91);

  // The press that rendered it leads on, also without a pointer.
  await page.keyboard.press("Enter");
  await page.getByRole("dialog").getByRole("button", { name: "Export…" }).click();
  await expect.poll(desk.question).toContain("Export here");
  await page.keyboard.press("Enter");
  await page.getByText(/^Exported to .*The Bell: the video, /).waitFor();
  const film = join(videos, "Harbour Lights - 1 - The Bell", "episode.mp4");
  // The film to post must be the rendered cut byte for byte, not a second encoding of it.
  expect(readFileSync(film).equals(readFileSync(movie))).toBe(true);

  await decision("Write episode 2");
  // Undo takes back a change to the cut, so the movie on disk no longer matches it and the page
  // must ask for another render.
  await page.keyboard.press("Control+z");
  await decision("Render the cut again");
});
