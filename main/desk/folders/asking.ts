/*
 * Settles what becomes of a wish to open a folder: the folder goes on to `folders.open`, comes
 * back as a `notMivo` answer, or the wish ends in null or an error. A root that was given is taken
 * as it is, and without one the dialog asks for it.
 */
import { statSync } from "node:fs";
import { basename } from "node:path";
import type { NotMivo, OpenAnswer } from "../../../shared/folder.ts";
import type { Dialogs, ShellWindow } from "../../shell/types.ts";
import { isProject } from "../../store/paths.ts";
import { folderName, type HereFacts, hereRefusal } from "../../store/placement.ts";
import { tm } from "../../strings/lookup.ts";
import type { Folders } from "./opening.ts";
import type { Places } from "./places.ts";

/** The folder that the creator names, drops on the window or chooses in a dialog. */

export interface AskingDeps {
  dialogs: Pick<Dialogs, "openFiles">;
  window(): ShellWindow | null;
  folders: Pick<Folders, "open">;
  places: Places;
}

interface OpeningWish {
  readOnly?: boolean;
  /** The folder was dropped: it need not be a show's. */
  dropped?: boolean;
}

export type OpenFromMenuOrBridge = (root?: string, wish?: OpeningWish) => Promise<OpenAnswer>;

export function createAsking(deps: AskingDeps): OpenFromMenuOrBridge {
  const { dialogs, window, folders, places } = deps;

  /** Fails, in the creator's words, for a folder that could not become a show either. */
  function notMivo(root: string): { notMivo: NotMivo } {
    const refusal = hereRefusal(root, { isDirectory, isProject, home: places.home });
    // A file passes although it was refused, so a dropped "Holiday.mov" is answered as `notMivo`
    // and not with an error.
    if (refusal && !isFile(root)) throw new Error(tm(`errors.here.${refusal}`));
    // "Ideas: one" becomes "Ideas one". Where `folderName` leaves nothing, the name on the disk
    // stands.
    const name = folderName(basename(root)) || basename(root);
    return { notMivo: { root, name, shown: places.shown(root) } };
  }

  const choose = (): Promise<readonly string[] | null> =>
    dialogs.openFiles(window(), {
      title: tm("dialog.openProject"),
      message: tm("dialog.openProjectMessage"),
      startIn: places.sheetPath(),
      choose: "folders",
      createFolder: true,
    });

  return async (given, { readOnly = false, dropped = false } = {}) => {
    // A dialog that gives null and one that gives an empty list both end as undefined here, and so
    // as null for the caller.
    const root = given ?? (await choose())?.[0];
    if (root === undefined) return null;
    // A root that was named without being dropped skips the check below, so `folders.open` has to
    // turn it down itself.
    const mayHoldNone = dropped || given === undefined;
    return mayHoldNone && !isProject(root) ? notMivo(root) : folders.open(root, { readOnly });
  };
}

/**
 * A path that doesn't exist counts as no directory. Other failures, such as a lack of permission,
 * still throw.
 */
const isDirectory: HereFacts["isDirectory"] = (path) =>
  statSync(path, { throwIfNoEntry: false })?.isDirectory() === true;

const isFile = (path: string): boolean =>
  statSync(path, { throwIfNoEntry: false })?.isFile() === true;
