import type { HeldFolder } from "../../../shared/folder.ts";
import type { Dialogs, MessageBox } from "../../shell/types.ts";
import { reasonOf } from "../../store/recordFiles.ts";
import { timeOf } from "../../strings/amounts.ts";
import { tm } from "../../strings/lookup.ts";
import type { DeskWindow } from "../window.ts";
import type { OpenFromMenuOrBridge } from "./asking.ts";

/** Opens a folder for the menu, which has no place of its own to say what became of it. */

export interface MenuOpeningDeps {
  dialogs: Pick<Dialogs, "message">;
  window: Pick<DeskWindow, "current" | "withWindow" | "finishChanges">;
  open: OpenFromMenuOrBridge;
}

/** Without a folder the creator chooses one. */
export type OpenFromMenu = (root?: string) => Promise<void>;

export function createMenuOpening({ dialogs, window, open }: MenuOpeningDeps): OpenFromMenu {
  const say = (box: MessageBox): Promise<number> => dialogs.message(window.current(), box);

  const wantsToRead = async ({ since, channel }: HeldFolder): Promise<boolean> =>
    (await say({
      type: "question",
      message: tm(channel ? "held.title" : "held.titleFolder"),
      detail: tm("held.detail", { time: timeOf(since) }),
      buttons: [tm("held.openReadOnly"), tm("held.cancel")],
      cancelId: 1,
    })) === 0;

  async function openFrom(root?: string, readOnly = false): Promise<void> {
    const opened = await open(root, { readOnly });
    if (opened === null) return;
    if ("notMivo" in opened) {
      const { name } = opened.notMivo;
      await say({ type: "info", message: tm("errors.notMivo", { name }) });
    } else if ("held" in opened) {
      if (await wantsToRead(opened.held)) await openFrom(opened.held.root, true);
    } else {
      // On a Mac it may be closed.
      window.withWindow();
    }
  }

  return async (root) => {
    if (!(await window.finishChanges())) return;
    await openFrom(root).catch(async (error) => {
      await say({ type: "warning", message: reasonOf(error) });
    });
  };
}
