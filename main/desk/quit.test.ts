/*
 * Checks when the desk asks before it ends with work under way, and what follows from the answer.
 * Most tests open a show with a running clip on a fake shell, then quit, close or destroy the
 * window and watch the message box. The last one wires a window and the quit together by hand, so
 * that it can play the update's part. Asking is asynchronous, so outcomes are mostly polled for.
 */
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { createFakeShell } from "../shell/fake.fixture.ts";
import type { Preventable } from "../shell/types.ts";
import { series, take } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { startDesk, tempFolder } from "./desk.fixture.ts";
import { createQuit } from "./quit.ts";
import { createDeskWindow } from "./window.ts";

/** A desk that has a show open in which a clip develops. */
async function filming(platform: "darwin" | "linux", wish: { readOnly?: boolean } = {}) {
  const root = join(tempFolder(), "Harbour");
  writeFolder(root, series());
  // The clip is saved as already sent to a provider before the desk opens the folder, so the desk
  // meets paid work that it did not start itself.
  const remote = { id: "job", submittedAt: "2026-01-01T00:00:00.000Z" };
  const clip = take("gen_new", { kind: "video", status: "running", remote });
  new ProjectStore(root).saveGeneration(clip);
  const desk = await startDesk({ facts: { platform } });
  await desk.call("openProject", root, wish);
  const [window] = desk.shell.windows();
  if (!window) throw new Error("no window opened");
  return { ...desk, window };
}

/**
 * Names the single clip that `filming` leaves running. The `cancelId` lies outside the buttons, so
 * putting the sheet away can be told from pressing one; 1 stands for "Quit anyway".
 */
const SHEET = {
  type: "warning",
  message: "Paid work is still running.",
  detail:
    "1 video take keeps developing at OpenRouter. Mivo picks it up when it opens again; nothing is sent twice.",
  buttons: ["Keep working", "Quit anyway"],
  defaultId: 0,
  cancelId: -1,
};

test("a quit asks once, and goes on when the creator says so", async () => {
  const { shell, window } = await filming("darwin");
  const ended = vi.fn();
  shell.on("willQuit", ended);
  // Each sheet stays open until the test calls `answer`, which holds the resolver of the latest
  // one.
  let answer = (_button: number) => {};
  const asked = () => new Promise<number>((resolve) => (answer = resolve));

  shell.message.mockImplementation(asked);
  // The sheet belongs to the window, so a minimized window has to be brought back before the
  // creator can see the question.
  window.minimize();
  shell.quit();
  // A second quit while the sheet is open must not bring up another.
  shell.quit();
  await expect.poll(() => shell.message.mock.calls).toEqual([[window, SHEET]]);
  expect(window.isVisible()).toBe(true);
  answer(-1);
  // The first answer takes effect a little later, and a quit before that is still swallowed by the
  // first sheet. Quitting at every poll gets past this without waiting a fixed time.
  const askedAgain = () => {
    shell.quit();
    return shell.message.mock.calls.length;
  };
  await expect.poll(askedAgain).toBe(2);
  expect(ended).not.toHaveBeenCalled();
  answer(1);
  await expect.poll(() => ended.mock.calls.length).toBe(1);
  expect(window.isDestroyed()).toBe(true);
});

test("closing the window asks where it ends the desk, and nowhere else", async () => {
  // On Linux the desk ends with its window, so closing has to ask first.
  const here = await filming("linux");
  here.window.close();
  await expect.poll(() => here.shell.message.mock.calls.length).toBe(1);
  expect(here.window.isDestroyed()).toBe(false);

  const onMac = await filming("darwin");
  onMac.window.close();
  await expect.poll(() => onMac.window.isDestroyed()).toBe(true);
  onMac.shell.quit();
  // On macOS the desk outlives its window. The question then comes with the quit, and null stands
  // where the window would be.
  await expect.poll(() => onMac.shell.message.mock.calls).toEqual([[null, SHEET]]);
});

test("who keeps working after the window died has one again", async () => {
  const { shell, window } = await filming("linux");
  // Unlike `close`, this can't be held back, so the sheet comes when there is no window left to
  // carry it.
  window.destroy();
  await expect.poll(() => shell.message.mock.calls).toEqual([[null, SHEET]]);
  // No answer was queued; the fake's default counts as staying, and staying needs a window.
  await expect.poll(() => shell.windows().length).toBe(1);
});

test("what develops in a folder that is only read is no work of this desk", async () => {
  const { shell, window } = await filming("linux", { readOnly: true });
  // The same running clip would hold this close if the folder were open for writing.
  window.close();
  await expect.poll(() => window.isDestroyed()).toBe(true);
  expect(shell.message).not.toHaveBeenCalled();
});

test("a new version takes over the quit once the creator let it pass, and its own quit is not held", async () => {
  const shell = createFakeShell();
  const window = createDeskWindow({
    shell,
    page: "index.html",
    now: Date.now,
    // The window and the quit need each other. These functions read `quit` only when called, by
    // which time the constant below is set.
    quitting: () => quit.quitting(),
    askToQuit: (event) => quit.askToQuit(event),
    opened: (opened) => opened.show(),
  });
  const takeOver = vi.fn((_event: Preventable) => false);
  const quit = createQuit({
    shell,
    window,
    // Nothing paid is under way, yet a single free run is enough to make the quit ask.
    workNow: () => ({ open: [], active: [], unsaved: [], answers: 0, runs: { paid: 0, free: 1 } }),
    updates: { acceptsPaidWork: () => true, beforeQuit: takeOver },
  });
  shell.on("beforeQuit", quit.beforeQuit);
  const only = window.openWindow();

  shell.quit();
  // The update has its turn only after the creator has let the quit pass, and the sheet is still
  // unanswered here.
  expect(takeOver).not.toHaveBeenCalled();
  await expect.poll(() => shell.message.mock.calls.length).toBe(1);
  // For one quit the update holds the event and reports that it has taken over; after that the
  // mock answers false again.
  takeOver.mockImplementationOnce((event) => {
    event.prevent();
    return true;
  });
  shell.message.mockResolvedValueOnce(1);
  shell.quit();
  await expect.poll(() => takeOver.mock.calls.length).toBe(1);
  // The window is hidden but kept, since the desk has not ended yet.
  expect([only.isVisible(), only.isDestroyed()]).toEqual([false, false]);
  // This stands for the update's own quit. It must go through at once, without a sheet to wait
  // for.
  shell.quit();
  expect(only.isDestroyed()).toBe(true);
});
