/*
 * Posts notices on the desktop, or as lines in a file, and takes a click on one back to the
 * window. News of a take leads to its folder, which is opened first if another is open, and an
 * answer to feedback leads to the notes. Both go through withWindow, since the window may have
 * been closed since.
 */
import { appendFileSync } from "node:fs";
import { EVENTS } from "../../shared/bridge.ts";
import type { FeedbackState } from "../../shared/feedback.ts";
import type { Notice, NoticeWords } from "../runner/notices.ts";
import type { Notifications } from "../shell/types.ts";
import { tm } from "../strings/lookup.ts";
import type { Folders } from "./folders/opening.ts";
import type { Sender } from "./sender.ts";
import type { DeskWindow } from "./window.ts";

/** Notices on the creator's desktop, and where a click on one leads. */

type DeskNotice = Notice | (NoticeWords & { about: "feedback" });

export interface NoticesDeps {
  shell: Notifications;
  window: DeskWindow;
  openRoot(): string | undefined;
  openForNews: Folders["openForNews"];
  send: Sender["send"];
  /** A file that takes them in the desktop's place. */
  file: string | undefined;
}

export interface Notices {
  postNotification(notice: DeskNotice): void;
  /** What a look for answers to the creator's notes brought. */
  feedbackRound(round: { news: boolean; changed: boolean }, state: FeedbackState): void;
}

export function createNotices(deps: NoticesDeps): Notices {
  const { shell, window, openRoot, openForNews, send, file } = deps;

  // Runs long after the notice was posted, so it asks for the open folder at the click and not
  // before.
  async function clickNews({ about }: DeskNotice): Promise<void> {
    if (about === "feedback") {
      window.withWindow(() => send(EVENTS.onMenu, "go:feedback-notes"));
    } else {
      if (about.folder !== openRoot()) {
        // When the changes can't be finished, the click ends here: the open folder stays, and the
        // window isn't brought up.
        if (!(await window.finishChanges())) return;
        openForNews(about.folder);
      }
      window.withWindow();
    }
  }

  function postNotification(notice: DeskNotice): void {
    // The file goes before the desktop, one JSON object to a line, and nothing there can be
    // clicked. With neither a file nor support for notifications, the notice is dropped.
    if (file !== undefined) appendFileSync(file, `${JSON.stringify(notice)}\n`);
    else if (shell.notificationsSupported()) shell.notify(notice, () => void clickNews(notice));
  }

  return {
    postNotification,
    feedbackRound({ news, changed }, state) {
      // The state goes to the window even when it is in front. The notice below is for news that
      // would otherwise be missed.
      if (changed) send(EVENTS.onFeedback, state);
      if (!news || window.inFront()) return;
      postNotification({
        title: tm("notify.feedbackTitle"),
        body: tm("notify.feedbackBody"),
        about: "feedback",
      });
    },
  };
}
