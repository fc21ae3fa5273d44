/*
 * Tests the cut step in a browser page, on drawings from the two galleries. A test draws a page,
 * works it by mouse, keys or roles, and then checks what is shown or what the page has asked of
 * its bridge. Tests that need a change to take effect call changeForReal with the project that the
 * page draws, before the first press. Results that arrive later are polled, while a plain expect
 * is kept for what must already hold at that moment.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { changeForReal } from "../../../e2e/changes.ts";
import { draw } from "../../gallery/draw.ts";
import rendered, { watched } from "./CutStage.gallery.tsx";
import cuts, { filmed } from "./longCut.gallery.tsx";

const value = (page: Page, name: string): Promise<string> =>
  page.getByRole("textbox", { name }).inputValue();
/**
 * The expression is evaluated in the page, where desk lives. Each entry holds the arguments of one
 * call, so the length is the number of changes sent.
 */
const sent = (page: Page): Promise<{ intent: object }[][]> => page.evaluate("desk.asked('apply')");
const middleOf = async (element: Locator): Promise<[x: number, y: number]> => {
  // An element that is not visible has no box; throwing names that cause at once, where the mouse
  // would otherwise go nowhere useful.
  const box = await element.boundingBox();
  if (!box) throw new Error("not shown");
  return [box.x + box.width / 2, box.y + box.height / 2];
};

test("quick presses on a trim add up, and what is typed stands on a frame", async () => {
  const page = await draw(cuts, "shot");
  await changeForReal(page, filmed());
  const later = page.getByRole("button", { name: "Starts at: one frame more" });
  // The three clicks happen within one call in the page, so no answer can arrive between them.
  // They add up only if each counts from the one before, not from the last saved value.
  await later.evaluate((press: HTMLElement) => {
    for (const _ of [1, 2, 3]) press.click();
  });
  // The values fit frames of 1/24 second: three make 0.125, shown as 0.13.
  await expect.poll(() => value(page, "Starts at")).toBe("0.13");

  const field = page.getByRole("textbox", { name: "Starts at" });
  // Escape has to drop the typed text for good, so the blur after it must not send it.
  await field.fill("1,24");
  await field.press("Escape");
  await field.blur();
  expect(await value(page, "Starts at")).toBe("0.13");
  // A comma is read as the decimal sign. 1.24 seconds is 29.76 frames, which goes to frame 30, or
  // 1.25.
  await field.fill("1,24");
  await field.press("Enter");
  await expect.poll(() => value(page, "Starts at")).toBe("1.25");
  // Three presses and one Enter; the entry given up with Escape sent nothing.
  expect((await sent(page)).length).toBe(4);
});

test("a faster clip moves what comes after it, and has a stretch to set", async () => {
  const page = await draw(cuts, "shot");
  await changeForReal(page, filmed());
  const before = await middleOf(page.getByRole("button", { name: /^Shot 3 / }));
  await page.getByRole("radio", { name: "2×" }).click();
  // The new label shows that the change has arrived, so the second position is not measured too
  // early.
  await page.getByRole("button", { name: /^Shot 2 .* partly 2× faster/ }).waitFor();
  const after = await middleOf(page.getByRole("button", { name: /^Shot 3 / }));
  // Shot 3 has to move left by more than 50 pixels, well beyond a rounding difference.
  expect(after[0]).toBeLessThan(before[0] - 50);
  const fastFrom = page.getByRole("button", { name: "Faster from: one frame" });
  await expect.poll(() => fastFrom.first().getAttribute("aria-disabled")).toBe("true");
});

test("another take can be chosen for as long as the shot plays one", async () => {
  const page = await draw(cuts, "shot");
  await changeForReal(page, filmed());
  const others = page.getByRole("button", { name: "Use another take" });
  await others.click();
  await page.getByRole("menuitemradio", { name: /^Take 1/ }).click();
  await expect.poll(() => sent(page)).toMatchObject([[{ intent: { takeId: "gen_clip3x2" } }]]);

  const intent = { type: "editShowShot", productionId: "prod_3", shotId: "shot_3x2" };
  const held = JSON.stringify({ ...intent, patch: { still: true } });
  // Holds the shot still through the bridge and not through a control, so the step has to follow a
  // change that it did not make itself.
  await page.evaluate(
    `mivo.apply({ intent: ${held}, rev: 1e9, folder: desk.mivo.boot.project.file.id })`,
  );
  await expect.poll(() => others.count()).toBe(0);
});

test("a level is written once, where it was let go", async () => {
  const page = await draw(cuts, "shot");
  await changeForReal(page, filmed());
  const slider = page.getByRole("slider", { name: "Music" });
  await slider.scrollIntoViewIfNeeded();
  const [x, y] = await middleOf(slider);
  await page.mouse.move(x, y);
  await page.mouse.down();
  // The pointer goes back and forth and also leaves the slider downwards, and the drag must go on
  // without sending.
  for (const to of [20, 60, 30]) await page.mouse.move(x + to, y + to);
  // Checked before the button is let go; afterwards a single change is expected, whatever the path
  // was.
  expect(await sent(page)).toEqual([]);
  await page.mouse.up();
  await expect.poll(async () => (await sent(page)).length).toBe(1);
  await slider.focus();
  await page.keyboard.press("ArrowRight");
  // One that waits for its turn would give way to the next.
  await expect.poll(async () => (await sent(page)).length).toBe(2);
  // The blur follows the key at once, and the change must still be sent as the third.
  await page.keyboard.press("ArrowLeft");
  await slider.blur();
  await expect.poll(async () => (await sent(page)).length).toBe(3);
  // One step right and one left cancel out, which leaves the value where the drag ended.
  await expect.poll(() => slider.inputValue()).toBe("60");
});

test("the timeline is walked by keys as one list", async () => {
  const page = await draw(cuts, "shot");
  // This locator is looked up anew at each use, so after an arrow key it means the block that is
  // pressed then.
  const pressed = page.getByRole("button", { pressed: true });
  await pressed.focus();
  await page.keyboard.press("ArrowRight");
  await expect.poll(() => pressed.getAttribute("aria-label")).toMatch(/^Shot 3 /);
  // Focus has to move along with the selection, or the next arrow key would start from the old
  // block.
  await expect.poll(() => pressed.evaluate((block) => block === document.activeElement)).toBe(true);
  await page.keyboard.press("Escape");
  await expect.poll(() => pressed.count()).toBe(0);
});

/**
 * A readyState above 0 means that at least the metadata is there, and with it the movie's length.
 */
const isMovieRead = (page: Page) =>
  page.locator("video").evaluate((movie: HTMLVideoElement) => movie.readyState > 0);

test("the movie follows the pointer along the ruler, from the press until it is let go", async () => {
  const page = await draw(rendered, "rendered");
  const head = page.locator(".playhead");
  await head.waitFor();
  await expect.poll(() => isMovieRead(page)).toBe(true);
  const [x, y] = await middleOf(page.locator(".cutTimeline-ruler"));
  await page.mouse.move(x - 100, y);
  await page.mouse.down();
  // The drag ends 200 pixels below the ruler, so the movie must follow outside it too, and no text
  // may be selected on the way.
  await page.mouse.move(x, y + 200);
  expect(await page.evaluate("getSelection().toString()")).toBe("");
  await page.mouse.up();
  // Moves on after the release; the playhead has to stay within 12 pixels of x and not follow to x
  // + 100.
  await page.mouse.move(x + 100, y);
  await expect.poll(async () => Math.abs((await middleOf(head))[0] - x)).toBeLessThan(12);
});

test("a movie that is slow to be read goes to where the ruler was pressed", async () => {
  const page = await draw(rendered, "rendered");
  const slow = /cuts\/.*\.mp4/;
  let read = (): void => {};
  // The promise runs its function at once, so read is the real release before the route can be
  // used.
  const reading = new Promise<void>((resolve) => {
    read = resolve;
  });
  await page.route(slow, async (route) => {
    await reading;
    await route.fallback();
  });
  // The drawing has already loaded its movie; a reload asks for it again, now through the route
  // that holds it back.
  await page.reload();
  await page.locator(".playhead").waitFor();
  const [x, y] = await middleOf(page.locator(".cutTimeline-ruler"));
  await page.mouse.click(x, y);
  // Makes sure that the click came before the movie could be read, without which the test would
  // prove nothing.
  expect(await isMovieRead(page)).toBe(false);
  read();
  await expect.poll(() => isMovieRead(page)).toBe(true);
  await expect
    .poll(async () => Math.abs((await middleOf(page.locator(".playhead")))[0] - x))
    .toBeLessThan(12);
  await page.unroute(slow);
});

test("a finding's shot stays under the pointer while the inspector changes above it", async () => {
  const page = await draw(cuts, "found", { size: "narrow" });
  // The exact name keeps out buttons whose longer names also contain "Shot 4".
  const link = page.getByRole("button", { name: "Shot 4", exact: true });
  const [, before] = await middleOf(link);
  await link.click();
  await page.getByRole("region", { name: "Shot 4" }).waitFor();
  // With 0 digits, the link may move by less than half a pixel.
  expect((await middleOf(link))[1]).toBeCloseTo(before, 0);
});

test("no picture is drawn again for a finding before the show's designs are checked", async () => {
  const page = await draw(rendered, "watched");
  const redraw = page.getByRole("button", { name: /^Redraw/ }).first();
  // Enabled first, so that the later refusal can be put down to the new pictures.
  await expect.poll(() => redraw.isEnabled()).toBe(true);
  const characters = watched.characters.map((one) => ({ ...one, images: ["media/new/face.png"] }));
  await page.evaluate((view) => desk.tell("onProject", view), {
    ...watched,
    characters,
    rev: watched.rev + 1,
  });
  await expect.poll(() => redraw.getAttribute("title")).toMatch(/^After the check/);
  expect(await redraw.isEnabled()).toBe(false);
});

test("a watch is paid once, at the price that its press showed", async () => {
  const page = await draw(cuts, "found");
  // An answer that never comes keeps the watch running, so the second click of the double click
  // falls into that time.
  await page.evaluate("desk.answers.watchEpisode = () => new Promise(() => {})");
  const press = page.getByRole("button", { name: /^Watch again · up to/ });
  await press.dblclick();
  await page.getByRole("button", { name: "Watching…" }).waitFor();
  expect(await page.evaluate("desk.asked('watchEpisode')")).toEqual([["prod_3", 0.06]]);
});
