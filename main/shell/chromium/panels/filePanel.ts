/** The host's own panel to choose files, a folder, or a place to save to. */
import { mkdir } from "node:fs/promises";
import { join } from "node:path";
import { html } from "../../html.ts";
import type { ShellWindow } from "../../types.ts";
import { chooseOne, NO_CHOICE } from "./choice.ts";
import { filePanelLook, rowsOf } from "./filePanelLook.ts";
import {
  type FilePanelState,
  type FileRequest,
  isOffered,
  type Surroundings,
  showsPictures,
  withExtension,
} from "./fileRequest.ts";
import { chosenIn, type FileStep, LIST, stepOf } from "./fileSteps.ts";
import { kindOf, nearestFolder, readFolder } from "./folders.ts";
import { askMessage } from "./messageBox.ts";
import type { Panels } from "./panels.ts";
import { createPreview } from "./preview.ts";

export interface FilePanelDeps extends Surroundings {
  readonly panels: Panels;
  readonly window: ShellWindow | null;
  /** A small JPEG of a picture file. */
  readPicture(file: string): Promise<Uint8Array | null>;
  /**
   * In milliseconds, as it is compared with the time of the last typed letter.
   */
  now(): number;
}

/** The chosen paths, or null when the person cancels. */
export async function chooseFiles(
  deps: FilePanelDeps,
  request: FileRequest,
): Promise<readonly string[] | null> {
  const { panels, places, words } = deps;
  const saving = typeof request.want === "object";
  // Replaced as a whole by change and never altered in place, so that look always draws from the
  // latest one. The entries stay empty until the first enter has read the folder.
  let state: FilePanelState = {
    folder: await nearestFolder(request.startIn),
    entries: [],
    rows: html``,
    choice: NO_CHOICE,
    typed: { text: "", atMs: 0 },
    saveAs: typeof request.want === "object" ? request.want.save : "",
    newFolder: null,
    picture: null,
    problem: null,
  };
  // Holds off a second Enter while the first still waits for the disk or for the question about
  // replacing.
  let isSaving = false;
  let readings = 0;

  return new Promise((resolve) => {
    const panel = panels.open(deps.window, {
      title: request.title,
      width: 860,
      height: 600,
      focus: saving ? "save-as" : LIST,
      look: () => filePanelLook(state, request, deps),
      hear(event) {
        const step = stepOf(event, state, { request, places }, deps.now());
        if (step) void take(step);
      },
      // A promise settles once: whichever comes first, this or an answer, is the result.
      dismissed: () => resolve(null),
    });
    // A finished picture goes through change, which calls preview.show again with the file that is
    // still chosen.
    const preview = createPreview(deps.readPicture, () => change({ picture: preview.picture() }));
    void enter(state.folder);

    function answer(paths: readonly string[] | null): void {
      void panel.close();
      resolve(paths);
    }

    // Each change clears the last problem unless it brings one itself, because `next` is spread
    // after the null.
    function change(next: Partial<FilePanelState>, focus?: string): void {
      state = { ...state, problem: null, ...next };
      panel.update(focus);
      const file = chosenIn(state).find(({ isFolder }) => !isFolder);
      if (showsPictures(request)) preview.show(file?.path ?? null);
    }

    /** Shows a folder; coming from one inside it, that one is chosen. */
    async function enter(folder: string, from?: string): Promise<void> {
      const reading = ++readings;
      // A folder that can't be read becomes null, which rowsOf tells apart from an empty one.
      const found = await readFolder(folder).catch(() => null);
      // A slow folder that was left again must not come back over the next one.
      if (reading !== readings) return;
      const entries = found?.filter((entry) => isOffered(entry, request)) ?? null;
      // Without `from` no path matches, and an unreadable folder has no entries: both give -1 and
      // so no choice.
      const row = entries?.findIndex(({ path }) => path === from) ?? -1;
      const choice = row < 0 ? NO_CHOICE : chooseOne(row);
      const rows = rowsOf(entries, request, deps);
      // The name to save under isn't touched, so it survives the way through the folders.
      change({ folder, entries, rows, choice, newFolder: null });
    }

    function take(step: FileStep): Promise<void> | void {
      // The steps are told apart by the key they have, not by its value: { answer: null } is a
      // step too, the one that cancels.
      if ("change" in step) return change(step.change, step.focus);
      if ("enter" in step) return enter(step.enter, step.from);
      if ("answer" in step) return answer(step.answer);
      return "saveAs" in step ? save(step.saveAs) : create(step.create);
    }

    async function save(typed: string): Promise<void> {
      if (isSaving) return;
      isSaving = true;
      // The flag is cleared however saveAs ends, also when it returns early or throws; otherwise
      // the panel could never save again.
      await saveAs(typed).finally(() => {
        isSaving = false;
      });
    }

    async function saveAs(typed: string): Promise<void> {
      // With the extensions ["mp4"], " clip " becomes "clip.mp4" and "clip.MP4" stays. An empty
      // name gets no ending, so that the next line can still tell it.
      const name = withExtension(typed.trim(), request.extensions);
      if (!name) return;
      // A slash would lead into another folder, and no path can hold a NUL.
      if (/[/\0]/.test(name)) return change({ problem: words.badName });
      const path = join(state.folder, name);
      const there = await kindOf(path);
      if (there === "folder") return change({ problem: words.folderInTheWay });
      if (there === "file" && !(await mayReplace(name))) return;
      // Only the path is handed over; nothing is written here, also when a file is to be replaced.
      answer([path]);
    }

    async function mayReplace(name: string): Promise<boolean> {
      const box = {
        type: "warning",
        message: words.replaceQuestion(name),
        detail: words.replaceDetail,
        buttons: [words.cancel, words.replace],
      } as const;
      // The 1 is the index of `words.replace` in the buttons above, so their order must not change
      // alone.
      return (await askMessage(panels, deps.window, box, words.ok)) === 1;
    }

    async function create(typed: string): Promise<void> {
      const name = typed.trim();
      if (!name) return;
      if (/[/\0]/.test(name)) return change({ problem: words.badName });
      const folder = join(state.folder, name);
      try {
        // Without `recursive`, a name that is already there fails with EEXIST instead of passing
        // silently; a file of that name does so too.
        await mkdir(folder);
      } catch (error) {
        const taken = error instanceof Error && "code" in error && error.code === "EEXIST";
        return change({ problem: taken ? words.folderTaken : words.notCreated });
      }
      // Entering comes first: it removes the name field and draws the new rows, and only then does
      // the focus move on.
      await enter(folder);
      panel.update(saving ? "save-as" : LIST);
    }
  });
}
