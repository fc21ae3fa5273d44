/*
 * Joins the notices to a real desk window and sender over a fake shell, so that a click is
 * followed through to what the window shows and receives. The fake shell keeps the click handler
 * of the last notice, and the tests call it in the creator's place.
 */
import { expect, test, vi } from "vitest";
import { EVENTS } from "../../shared/bridge.ts";
import type { FeedbackState } from "../../shared/feedback.ts";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { createNotices } from "./notices.ts";
import { createSender } from "./sender.ts";
import { createDeskWindow } from "./window.ts";

/** A desk whose window was closed while "/open" stays open. */
function desk() {
  const shell = createFakeShell();
  const { send, follow } = createSender();
  const window = createDeskWindow({
    shell,
    page: "index.html",
    now: Date.now,
    quitting: () => false,
    askToQuit: () => {},
    opened: follow,
  });
  // Answers true as if the folder had opened. Its calls show whether a click had to change the
  // show.
  const openForNews = vi.fn(() => true);
  const notices = createNotices({
    shell,
    window,
    openRoot: () => "/open",
    openForNews,
    send,
    file: undefined,
  });
  // The second argument of notify is what runs on a click.
  const click = () => shell.notify.mock.lastCall?.[1]();
  const only = () => shell.windows()[0];
  return { shell, window, notices, openForNews, click, only };
}

const words = { title: "Model · take landed", body: "Harbour Lights: a take is ready." };

// The show that is already open must not be opened again, so the first row expects no call. The
// second expects one, with the other folder.
test.each([
  ["/open", []],
  ["/other", [["/other"]]],
])("a click on a notice of %s leads into its show", async (folder, opened) => {
  const { notices, openForNews, click, only } = desk();
  notices.postNotification({ ...words, about: { take: "gen_1", folder } });
  expect(only()).toBeUndefined();
  click();
  // Waited for, since a click for another folder first awaits finishChanges and opens the window
  // only after that.
  await expect.poll(only).toBeDefined();
  only()?.events.emit("readyToShow");
  expect(only()?.isFocused()).toBe(true);
  expect(openForNews.mock.calls).toEqual(opened);
});

const STATE: FeedbackState = {
  notes: [],
  mac: { macos: "15.1", chip: "arm64" },
  version: "1.0.0",
  language: "en",
  unseen: 1,
  fixedHere: [],
};

test("an answer to the creator's note is told to whoever looks elsewhere, and leads to the notes", () => {
  const { shell, window, notices, click, only } = desk();
  window.openWindow().show();
  notices.feedbackRound({ news: true, changed: true }, STATE);
  // In front, the window gets the new state and the desktop gets no notice, although there is
  // news.
  expect(only()?.send.mock.calls).toEqual([[EVENTS.onFeedback, STATE]]);
  expect(shell.notify).not.toHaveBeenCalled();

  only()?.events.emit("blur");
  // Looking elsewhere isn't enough for a notice: the round must also bring news.
  notices.feedbackRound({ news: false, changed: false }, STATE);
  expect(shell.notify).not.toHaveBeenCalled();
  notices.feedbackRound({ news: true, changed: false }, STATE);
  click();
  // The first call was the state from before. The round with changed false sent none, so only the
  // command of the click follows.
  expect(only()?.send.mock.calls.slice(1)).toEqual([[EVENTS.onMenu, "go:feedback-notes"]]);
  expect(window.inFront()).toBe(true);
});
