/*
 * Turns presses that need a file into dialogs of the shell and hands back the chosen paths. Four
 * of the presses pass through one helper that reduces the answer to a single path or null; the
 * crews' import keeps the whole list, and their export goes to the save dialog. Watching a picture
 * opens no dialog: it turns a file into a JPEG and throws where none comes.
 */
import { join } from "node:path";
import { CREW_FILE_EXT } from "../../shared/crews/ownFile.ts";
import type { ShowHandlerDeps } from "../handlers/deps.ts";
import { MUSIC_TYPES } from "../handlers/music.ts";
import type { Dialogs, Paths, Pictures, ShellWindow } from "../shell/types.ts";
import { folderName } from "../store/placement.ts";
import { tm } from "../strings/lookup.ts";

/** The files that a show's presses need: main asks the creator for them, so that the window never names one. */

export interface PickersDeps {
  shell: Pick<Dialogs, "openFiles" | "saveFile"> &
    Pick<Pictures, "toJpeg"> & { readonly paths: Pick<Paths, "documents" | "videos"> };
  /**
   * Asked at each press, so a dialog belongs to the window of that moment; null where there is
   * none.
   */
  window(): ShellWindow | null;
}

export interface Pickers
  extends Pick<
    ShowHandlerDeps,
    "pickExport" | "pickMusic" | "pickPicture" | "pickCrewExport" | "pickCrewImports" | "watchImage"
  > {
  /** The folder in which the export of the kept takes is made. */
  pickKeptExport(startIn: string): Promise<string | null>;
}

/** What the model that watches gets to see. */
const WATCHED = { longestSide: 768, quality: 85 };

export function createPickers({ shell, window }: PickersDeps): Pickers {
  // Read once, so the shell's paths must be settled before the pickers are created.
  const { documents, videos } = shell.paths;

  async function openOne(options: Parameters<Dialogs["openFiles"]>[1]): Promise<string | null> {
    const chosen = await shell.openFiles(window(), options);
    // An absent answer and an empty list both become null, so callers have one case for "nothing
    // chosen".
    return chosen?.[0] ?? null;
  }

  return {
    // The answer is the folder that will hold the export, not the export's own: `name` only
    // appears in the message.
    pickExport: (name, format) =>
      openOne({
        title: tm(format === "film" ? "show.exportTitleFilm" : "show.exportTitle"),
        message: tm("show.exportMessage", { name }),
        startIn: videos,
        choose: "folders",
        createFolder: true,
        button: tm("show.exportHere"),
      }),
    pickKeptExport: (startIn) =>
      openOne({
        title: tm("dialog.exportWork.kept"),
        message: tm("dialog.exportWorkMessage"),
        startIn,
        choose: "folders",
        createFolder: true,
        button: tm("dialog.exportHere"),
      }),
    pickMusic: () =>
      openOne({
        title: tm("show.importMusic"),
        choose: "files",
        filters: [{ name: tm("show.audioFiles"), extensions: MUSIC_TYPES }],
      }),
    pickPicture: (use) =>
      openOne({
        title: use === "last" ? tm("show.ownLastTitle") : tm("show.ownPictureTitle"),
        message: tm("show.ownPictureMessage"),
        choose: "files",
        button: tm("show.ownPictureChoose"),
        filters: [{ name: tm("show.pictureFiles"), extensions: ["png", "jpg", "jpeg", "webp"] }],
      }),
    // The test's "Night / Shift" becomes "Night Shift.mivocrew". A name of which nothing remains
    // is an empty text and not null, which is why `||` picks the fallback.
    pickCrewExport: (name) =>
      shell.saveFile(window(), {
        title: tm("show.crewExportTitle"),
        path: join(documents, `${folderName(name) || tm("show.crewExportName")}.${CREW_FILE_EXT}`),
        filters: [{ name: tm("show.crewFiles"), extensions: [CREW_FILE_EXT] }],
      }),
    // A list is passed on as the shell gives it, without the helper's reduction to one path.
    pickCrewImports: () =>
      shell.openFiles(window(), {
        title: tm("show.crewImportTitle"),
        choose: "files",
        several: true,
        filters: [{ name: tm("show.crewFiles"), extensions: [CREW_FILE_EXT, "json"] }],
      }),
    // The second reading starts only after the first has given null. A reading that rejects is not
    // repeated; its error goes straight to the caller.
    async watchImage(file) {
      // On a busy machine one of many may take too long, and the others would be lost with it.
      const jpeg = (await shell.toJpeg(file, WATCHED)) ?? (await shell.toJpeg(file, WATCHED));
      if (!jpeg) throw new Error(tm("show.watchMissing"));
      return jpeg;
    },
  };
}
