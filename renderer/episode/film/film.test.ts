/*
 * Drives the gallery's drawings in a browser page, by keys and presses, and reads the result from
 * roles, labels and text. A change shows only after a render, so checks that follow an action
 * often poll. Where no button does what a test needs, it calls the functions that the gallery puts
 * on globalThis.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { draw } from "../../gallery/draw.ts";
import drawings from "./film.gallery.tsx";

const reelOf = (page: Page) => page.getByRole("group", { name: "The episode’s shots" });
/**
 * The labels of the pressed buttons in the reel; an empty list means that no shot is selected.
 */
const selected = (page: Page): Promise<string[]> =>
  reelOf(page)
    .locator("[aria-pressed=true]")
    .evaluateAll((all) => all.map((one) => one.getAttribute("aria-label") ?? ""));

test("the reel goes from shot to shot by keys, and a second press lets a shot go", async () => {
  const page = await draw(drawings, "voiceFirst");
  const shot = reelOf(page).getByRole("button", { name: "Shot 9" });
  // Shot 9 is the last, so the key has nowhere to go and the selection stays.
  await shot.press("ArrowRight");
  await expect.poll(() => selected(page)).toEqual(["Shot 9"]);
  await shot.click();
  expect(await selected(page)).toEqual([]);
  // With nothing selected the key starts at the first shot, although the focus is still on Shot 9.
  await shot.press("ArrowRight");
  await expect.poll(() => selected(page)).toEqual(["Shot 1"]);
  await page.keyboard.press("ArrowRight");
  await expect.poll(() => selected(page)).toEqual(["Shot 2"]);
  // The focus has to move along with the selection, or the next key would go to the wrong button.
  await expect.poll(() => page.evaluate("document.activeElement.ariaLabel")).toBe("Shot 2");
});

test("each mark in the reel has its words", async () => {
  const page = await draw(drawings, "chosen");
  const words = await reelOf(page).locator(".unseen").allTextContents();
  // One entry for each shot, in the order of the reel. The price of the seventh is matched by its
  // form, so a new price in the catalog does not break the test.
  expect(words).toEqual([
    "Filmed · a new take, not watched yet",
    "Out of date",
    "Held · free",
    "Developing",
    "The last take did not come",
    "The last take may be billed",
    expect.stringMatching(/^Not filmed · \$\d/),
    "No picture yet",
    "Voice the line first",
  ]);
});

test("another take is looked at before it is chosen", async () => {
  const page = await draw(drawings, "takes");
  const takes = page.getByRole("region", { name: "Takes · Shot 1" });
  const choose = takes.getByRole("button", { name: "Choose Take 1" });
  // Oldest first. The take that failed is named by its failure and has no number, so the running
  // one before it is Take 3.
  expect(await takes.getByRole("listitem").allTextContents()).toEqual([
    expect.stringMatching(/^Take 1/),
    expect.stringMatching(/^Take 2.*✓ Chosen\s·\sNew$/),
    expect.stringMatching(/^Take 3.*Queued/),
    expect.stringMatching(/^Did not come.*Not billed$/),
  ]);
  const [first, second] = [/^Take 1/, /^Take 2/].map((name) => takes.getByRole("button", { name }));
  const onStage = async () =>
    (await takes.locator("[aria-pressed=true] b").allTextContents()).join();
  await first?.click();
  await expect.poll(onStage).toBe("Take 1");
  // A second press on the take being looked at brings back the chosen one, Take 2, which needs no
  // button to choose it.
  await first?.click();
  expect([await onStage(), await choose.count()]).toEqual(["Take 2", 0]);

  await first?.click();
  await choose.click();
  // Take 1 stays on the stage, and its button goes because it is now the chosen one.
  expect([await onStage(), await choose.count()]).toEqual(["Take 1", 0]);
  expect(await first?.textContent()).toContain("✓ Chosen");
  // As by Undo.
  await page.evaluate("choose('gen_clip3x1')");
  // The stage follows a choice that was made elsewhere, without a press on a tile.
  await expect.poll(onStage).toBe("Take 2");
  expect(await second?.textContent()).toContain("✓ Chosen");
});

test("a clip that is asked for plays once, and counts as watched at its end", async () => {
  const page = await draw(drawings, "takes");
  const isPlaying = () =>
    page.locator("video").evaluate((video: HTMLVideoElement) => !video.paused);
  const ask = () => page.evaluate("play({ take: 'gen_clip3x1', at: Date.now() })");
  await ask();
  // Motion is still reduced here, so the request is used up without playing the clip.
  expect(await isPlaying()).toBe(false);

  await page.emulateMedia({ reducedMotion: "no-preference" });
  try {
    // Another take is on the stage.
    await page.getByRole("button", { name: /^Take 1/ }).click();
    // The request names gen_clip3x1, which is Take 2, so the stage has to leave Take 1 before it
    // plays.
    await ask();
    await expect.poll(isPlaying).toBe(true);
    expect(await page.getByRole("button", { name: /^Take 2/ }).getAttribute("aria-pressed")).toBe(
      "true",
    );
    // It counts as playing before it has its length.
    const video = page.locator("video");
    // At readyState 0 the duration is NaN, and the seek below would throw.
    const isRead = () => video.evaluate((one: HTMLVideoElement) => one.readyState > 0);
    await expect.poll(isRead).toBe(true);
    // Jumps to a tenth of a second before the end, so the clip ends by itself without being played
    // in full.
    await video.evaluate((one: HTMLVideoElement) => {
      one.currentTime = one.duration - 0.1;
    });
    await expect.poll(() => page.evaluate("watched")).toEqual(["gen_clip3x1"]);
  } finally {
    // Put back even when a check above has failed.
    await page.emulateMedia({ reducedMotion: "reduce" });
  }
});

test("while a shot is filmed, the next one can be directed", async () => {
  const page = await draw(drawings, "running");
  await page.getByRole("button", { name: "Direct the next shot" }).click();
  // The gallery answers this press by selecting shot_3x7, so Shot 7 shows that the press has come
  // through from the overlay.
  await expect.poll(() => selected(page)).toEqual(["Shot 7"]);
});
