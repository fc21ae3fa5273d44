import type { Rescue } from "../agent/answersWaiting.ts";
import type { Jobs } from "../runner/jobs.ts";
import {
  anyWork,
  type DeskWork,
  quitSheet,
  quitWork,
  type WorkSummary,
} from "../runner/quitSheet.ts";
import type { Updates } from "../services/updates/updater.ts";
import type { Preventable, Shell } from "../shell/types.ts";
import { mainLanguage, tm } from "../strings/lookup.ts";
import type { OpenFolder } from "./openFolder.ts";
import type { DeskWindow } from "./window.ts";

/**
 * How the desk ends: with every word saved, not while work runs that the creator would lose, and with a new version
 * installed.
 */

/** What runs now. Takes of a folder that is only read are another desk's work. */
export function workOf(folder: OpenFolder, jobs: Jobs, rescue: Pick<Rescue, "unsaved">): DeskWork {
  const others = {
    active: jobs.takes(),
    unsaved: jobs.unsaved(),
    answers: rescue.unsaved(),
    runs: jobs.runs(),
  };
  try {
    const store = folder.writesHere() ? folder.store() : undefined;
    return { open: store?.state().generations ?? [], ...others };
  } catch {
    return { open: null, ...others };
  }
}

export interface QuitDeps {
  shell: Pick<Shell, "message" | "quit" | "windows">;
  window: Pick<DeskWindow, "current" | "bringForward" | "withWindow" | "finishChanges">;
  workNow(): DeskWork;
  updates: Pick<Updates, "acceptsPaidWork" | "beforeQuit">;
}

export interface Quit {
  /** Whether the quit goes on: from here on nobody is asked. */
  quitting(): boolean;
  /** Holds the quit until the window's texts are saved and the creator lets the work go that it would leave behind. */
  askToQuit(event: Preventable): void;
  beforeQuit(event: Preventable): void;
}

export function createQuit({ shell, window, workNow, updates }: QuitDeps): Quit {
  let quitting = false;
  let asking = false;
  /** The quit that follows is the one that waited for the window. */
  let isFinished = false;

  async function finish(): Promise<void> {
    asking = true;
    isFinished = await window.finishChanges();
    asking = false;
    if (isFinished) shell.quit();
  }

  async function ask(work: WorkSummary): Promise<void> {
    asking = true;
    const names = new Intl.ListFormat(mainLanguage(), { type: "conjunction" });
    try {
      window.bringForward();
      const sheet = quitSheet(work, tm, (providers) => names.format(providers));
      const answer = await shell.message(window.current(), { type: "warning", ...sheet });
      // Its window may have died, and the quit come from that.
      if (answer !== 1) return window.withWindow();
    } finally {
      asking = false;
    }
    quitting = true;
    shell.quit();
  }

  function askToQuit(event: Preventable): void {
    // A new version quits by itself.
    quitting ||= !updates.acceptsPaidWork();
    if (quitting) return;
    const work = isFinished ? quitWork(workNow()) : undefined;
    isFinished = false;
    quitting = work !== undefined && !anyWork(work);
    if (quitting) return;
    event.prevent();
    if (!asking) void (work ? ask(work) : finish());
  }

  return {
    quitting: () => quitting,
    askToQuit,
    beforeQuit(event) {
      askToQuit(event);
      if (!quitting || !updates.beforeQuit(event)) return;
      for (const open of shell.windows()) open.hide();
    },
  };
}
