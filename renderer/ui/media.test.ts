/*
 * Draws the scenes of media.gallery.tsx and checks in the page which picture a poster shows, which
 * files it asks for, and where a clip stands as the pointer comes and goes.
 */
import { expect, test } from "vitest";
import { draw } from "../gallery/draw.ts";
import media from "./media.gallery.tsx";

test("a poster that can't be had is tried again for another file, and never for a sound", async () => {
  const page = await draw(media, "posters");
  const poster = page.locator("[data-poster]");
  const standsFor = () => poster.getAttribute("data-poster");
  await expect.poll(standsFor).toBe("none");
  // From here on: the browser asks for the first one some time after it is drawn.
  const asked: string[] = [];
  page.on("request", (request) => asked.push(request.url()));
  await page.getByRole("button").click();
  await expect
    .poll(() => poster.evaluate((picture) => "naturalWidth" in picture && picture.naturalWidth))
    .toBeGreaterThan(0);
  await page.getByRole("button").click();
  await expect.poll(standsFor).toBe("none");
  // One address in all: the step to the MP3 adds no request, and neither does the lost file once
  // the poster has moved on.
  expect(asked).toEqual(["tarn://thumb/media/a/ines-dusk.png"]);
});

test("the pointer looks through a clip, which then rests past its first frame", async () => {
  const page = await draw(media, "clip");
  const clip = page.locator("video");
  const at = () => clip.evaluate((video: HTMLVideoElement) => video.currentTime);
  await expect.poll(at).toBe(0.5);
  // The box is 200 wide, so x 150 is three quarters along it, and the clip has to stand near 3
  // seconds.
  await clip.hover({ position: { x: 150, y: 10 } });
  await expect.poll(at).toBeCloseTo(3, 1);
  await page.mouse.move(5, 5);
  await expect.poll(at).toBe(0.5);
});
