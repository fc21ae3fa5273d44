/*
 * Runs the desk's window over a fake shell, where no real window or page exists: each test makes
 * the window emit an event or sets what the page answers, then checks the window's state and the
 * calls the shell got. Time comes from a clock that the tests set by hand, so crashes and refused
 * saves lie exactly as far apart as written. The limit on a hanging page does not follow that
 * clock, which is why its test fakes the timers.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { createFakeShell } from "../shell/fake.fixture.ts";
import type { Facts } from "../shell/types.ts";
import { createDeskWindow } from "./window.ts";

function opened({ quitting = false, platform = "darwin" as Facts["platform"] } = {}) {
  const shell = createFakeShell({ facts: { platform } });
  const clock = { now: 0 };
  const desk = createDeskWindow({
    shell,
    page: "index.html",
    now: () => clock.now,
    quitting: () => quitting,
    // Refuses the close outright, so where closing goes through this the window stays open.
    askToQuit: (event) => event.prevent(),
    opened: () => {},
  });
  desk.openWindow();
  const [window] = shell.windows();
  if (!window) throw new Error("no window opened");
  const crashAt = async (seconds: number) => {
    clock.now = seconds * 1000;
    window.events.emit("pageGone", { reason: "crashed" });
    await Promise.resolve();
  };
  return { shell, desk, window, clock, crashAt };
}

test("the window shows itself with its first frame", () => {
  const { window } = opened();
  expect(window.isVisible()).toBe(false);
  window.events.emit("readyToShow");
  expect(window.isVisible()).toBe(true);
});

test("the window's ground is its page's", () => {
  const theme = join(import.meta.dirname, "../../renderer/app/theme.css");
  const [, ground] = /--canvas: (.*);/.exec(readFileSync(theme, "utf8")) ?? [];
  // The colour is held both in the stylesheet and in the window's options. Were they to differ,
  // the window would change colour once its page draws.
  expect(opened().window.options.background).toBe(ground);
});

test("only a secure web address leaves the window, for the browser", () => {
  const { shell, window } = opened();
  for (const url of ["https://example.com/a", "http://example.com/", "file:///etc/passwd"]) {
    window.events.emit("newWindow", url);
  }
  expect(shell.openExternal.mock.calls).toEqual([["https://example.com/a"]]);
});

test("crashes more than a minute apart reload the page unasked", async () => {
  const { shell, window, crashAt } = opened();
  await crashAt(0);
  // 61,000 ms is past the span of 60,000, so the first crash is dropped from the count and one
  // remains, below the limit of two.
  await crashAt(61);
  expect(window.reload).toHaveBeenCalledTimes(2);
  expect(shell.message).not.toHaveBeenCalled();
});

test("a second crash within a minute asks, and can end the desk", async () => {
  const { shell, window, crashAt } = opened();
  await crashAt(0);
  // Answer 1 is the second button, which quits. At 59 seconds both crashes still count, so the
  // question comes before any reload.
  shell.message.mockResolvedValueOnce(1);
  await crashAt(59);
  await expect.poll(() => shell.quit.mock.calls.length).toBe(1);
  expect(window.reload).toHaveBeenCalledTimes(1);
});

test("a page that ends with the desk stays ended", async () => {
  const { window, crashAt } = opened({ quitting: true });
  await crashAt(0);
  expect(window.reload).not.toHaveBeenCalled();
});

test.each([
  ["darwin", true],
  ["linux", false],
] as const)(
  "on %s closing the window may end the desk, and then asks first",
  async (platform, closes) => {
    const { window, desk } = opened({ platform });
    window.close();
    // The first close is held until the page has answered, and the window then closes itself. That
    // runs in promise callbacks, which are through before setImmediate fires.
    await new Promise(setImmediate);
    expect(window.isDestroyed()).toBe(closes);
    expect(desk.current()).toBe(closes ? null : window);
  },
);

test("what concerns the window finds it in front, back from wherever it was", () => {
  const { desk, window, shell } = opened();
  // The check sits inside the callback because the window has to be in front before it runs, not
  // just afterwards.
  const run = vi.fn(() => expect(desk.inFront()).toBe(true));
  window.events.emit("readyToShow");
  window.minimize();
  window.events.emit("blur");
  desk.withWindow(run);
  expect(run).toHaveBeenCalledTimes(1);

  window.destroy();
  // With no window left this opens a new one, and the callback waits for that window's first
  // frame. The count therefore stays at 1 until the event below.
  desk.withWindow(run);
  expect(run).toHaveBeenCalledTimes(1);
  shell.windows()[0]?.events.emit("readyToShow");
  expect(run).toHaveBeenCalledTimes(2);
});

test("what is being written is saved before its folder is left; what can't be saved is shown once", async () => {
  const { window, desk } = opened();
  expect(await desk.finishChanges()).toBe(true);
  // A page that can't answer counts as finished, since nothing more can be saved from it.
  window.evaluate.mockRejectedValueOnce(new Error("The page is gone"));
  expect(await desk.finishChanges()).toBe(true);

  window.evaluate.mockResolvedValue(false);
  window.minimize();
  window.close();
  await expect.poll(() => window.isVisible()).toBe(true);
  expect(window.isDestroyed()).toBe(false);
  // Resolved by hand further down, to show that even a second close waits for the page's answer.
  let saved = (_: boolean) => {};
  window.evaluate.mockReturnValue(new Promise((resolve) => (saved = resolve)));
  window.close();
  await new Promise(setImmediate);
  expect(window.isDestroyed()).toBe(false);
  // Refused again, but the clock still stands at 0, within a minute of the first refusal, so the
  // window is let go.
  saved(false);
  await expect.poll(() => window.isDestroyed()).toBe(true);
  expect(await desk.finishChanges()).toBe(true);
});

test("closing pressed twice at once keeps the text that could not be saved", async () => {
  const { window } = opened();
  window.evaluate.mockResolvedValue(false);
  window.close();
  // Both presses share one question to the page. Asked separately, the second would come right
  // after a refusal and be let through, losing the text.
  window.close();
  await new Promise(setImmediate);
  expect(window.isDestroyed()).toBe(false);
});

test("a text that can't be saved is shown again hours after another one was", async () => {
  const { window, desk, clock } = opened();
  window.evaluate.mockResolvedValue(false);
  expect(await desk.finishChanges()).toBe(false);
  clock.now = 2 * 3_600_000;
  expect(await desk.finishChanges()).toBe(false);
  // The refusal at two hours started a new minute. 30 seconds into it the same answer lets the
  // creator go.
  clock.now += 30_000;
  expect(await desk.finishChanges()).toBe(true);
});

test("a page that hangs holds nobody up for long", async () => {
  // Has to come before the page is asked, or the wait would start on a real timer that advancing
  // does not move.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { window, desk } = opened();
  window.evaluate.mockReturnValue(new Promise(() => {}));
  const finished = desk.finishChanges();
  await vi.advanceTimersByTimeAsync(2000);
  expect(await finished).toBe(true);
});
