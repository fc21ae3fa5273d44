/*
 * Drives the player of player.gallery.tsx in a page by keys and mouse, and compares what the bar
 * says with the frame on which the video element stands. Most checks poll, because the element
 * seeks and reports in its own time.
 */
import { beforeEach, expect, test } from "vitest";
import { draw } from "../../gallery/draw.ts";
import player from "./player.gallery.tsx";

type Page = Awaited<ReturnType<typeof draw>>;

let page: Page;
beforeEach(async () => {
  page = await draw(player, "player");
  // The bar ignores keys and presses until the length is known, so each test starts only then.
  await expect.poll(() => bar().getAttribute("aria-valuemax")).toBe("4");
});

const bar = () => page.getByRole("slider");
/** What the bar says, and the frame that the element shows. */
const now = async () => [
  await bar().getAttribute("aria-valuetext"),
  await page
    .locator("video")
    .evaluate((video: HTMLVideoElement) => Math.floor(video.currentTime * 24)),
];
const keys = async (...names: string[]) => {
  for (const name of names) await bar().press(name);
};
const isPaused = () => page.locator("video").evaluate((video: HTMLVideoElement) => video.paused);

/** So that a busy machine still meets it playing. */
const playSlowly = async () => {
  await page.locator("video").evaluate((video: HTMLVideoElement) => {
    video.playbackRate = 0.1;
  });
  await page.getByRole("button", { name: "Play" }).click();
  // The button changes its name once the element has told that it plays.
  await page.getByRole("button", { name: "Pause" }).waitFor();
};

test("keys step through a film by frames and seconds, and stay within it", async () => {
  await keys("ArrowRight", "ArrowRight", "ArrowLeft");
  await expect.poll(now).toEqual(["00:00:00:01", 1]);
  // Two seconds are 48 frames: from frame 1 to 49.
  await keys("Shift+ArrowRight", "Shift+ArrowRight");
  await expect.poll(now).toEqual(["00:00:02:01", 49]);
  await expect.poll(() => page.locator("output").textContent()).toBe("Shot 2");
  // The step after the last frame, 95, stays there, just as the one before frame 0 does below.
  await keys("End", "ArrowRight");
  await expect.poll(now).toEqual(["00:00:03:23", 95]);
  await keys("Home", "ArrowLeft");
  await expect.poll(now).toEqual(["00:00:00:00", 0]);
  // The element stands a little behind the start of its frame; the clock doesn't follow it there.
  await keys("ArrowRight");
  // Leaves time for late events of the element, which must not move the clock off 1/24, or 0.042.
  await page.waitForTimeout(300);
  await expect.poll(() => bar().getAttribute("aria-valuenow")).toBe("0.042");
});

test("what has ended plays from its start, and another film starts over", async () => {
  await keys("End");
  // At the last frame's start more than half a frame is left, so this plays on to the end instead
  // of going back to 0.
  await page.getByRole("button", { name: "Play" }).click();
  await expect.poll(isPaused).toBe(true);
  // Once ended, the clock takes the element's own time, the full 4 seconds, which is one frame
  // past the last.
  await expect.poll(() => bar().getAttribute("aria-valuetext")).toBe("00:00:04:00");
  await playSlowly();
  expect(await isPaused()).toBe(false);
  await expect.poll(() => page.locator("output").textContent()).toBe("Shot 1");

  await page.getByRole("button", { name: "Another take" }).click();
  await expect.poll(now).toEqual(["00:00:00:00", 0]);
  await page.getByRole("button", { name: "Play" }).waitFor();
});

test("a drag looks through a film, which then plays on", async () => {
  await playSlowly();
  const box = await bar().boundingBox();
  if (!box) throw new Error("The bar is not drawn.");
  const at = (part: number) => [box.x + part * box.width, box.y + 10] as const;
  await page.mouse.move(...at(0.25));
  await page.mouse.down();
  await page.mouse.move(...at(0.5));
  // Half of 4 seconds, frame 48.
  await expect.poll(now).toEqual(["00:00:02:00", 48]);
  expect(await isPaused()).toBe(true);
  await page.mouse.up();
  // The clock passes 2 only if the release made the film play again.
  await expect
    .poll(async () => Number(await bar().getAttribute("aria-valuenow")))
    .toBeGreaterThan(2);
});
