/** The host's own panel to choose files, a folder, or a place to save to. */
import { mkdir } from "node:fs/promises";
import { dirname, join } from "node:path";
import type { ShellWindow } from "../../types.ts";
import {
  type Choice,
  chooseOne,
  chooseUpTo,
  NO_CHOICE,
  rowAfter,
  rowTyped,
  type Typed,
  toggle,
  typeOn,
} from "./choice.ts";
import { filePanelLook, rowsOf } from "./filePanelLook.ts";
import {
  ancestors,
  type FilePanelState,
  type FileRequest,
  isOffered,
  type Surroundings,
  showsPictures,
  withExtension,
} from "./fileRequest.ts";
import { type FolderEntry, kindOf, nearestFolder, readFolder } from "./folders.ts";
import type { PanelEvent } from "./frameProgram.ts";
import { html } from "./html.ts";
import { askMessage } from "./messageBox.ts";
import type { Panels } from "./panels.ts";
import { createPreview } from "./preview.ts";

export interface FilePanelDeps extends Surroundings {
  readonly panels: Panels;
  readonly window: ShellWindow | null;
  /** A small JPEG of a picture file. */
  readPicture(file: string): Promise<Uint8Array | null>;
  now(): number;
}

const LIST = "list";

/** The chosen paths, or null when the person cancels. */
export async function chooseFiles(
  deps: FilePanelDeps,
  request: FileRequest,
): Promise<readonly string[] | null> {
  const { panels, words } = deps;
  const saving = typeof request.want === "object";
  let state: FilePanelState = {
    folder: await nearestFolder(request.startIn),
    entries: [],
    rows: html``,
    choice: NO_CHOICE,
    saveAs: typeof request.want === "object" ? request.want.save : "",
    newFolder: null,
    picture: null,
    problem: null,
  };
  let isSaving = false;
  let typed: Typed = { text: "", atMs: 0 };
  let readings = 0;

  return new Promise((resolve) => {
    const panel = panels.open(deps.window, {
      title: request.title,
      width: 860,
      height: 600,
      focus: saving ? "save-as" : LIST,
      look: () => filePanelLook(state, request, deps),
      hear: (event) => void hear(event),
      dismissed: () => resolve(null),
    });
    const preview = createPreview(deps.readPicture, () => change({ picture: preview.picture() }));
    void enter(state.folder);

    function answer(paths: readonly string[] | null): void {
      void panel.close();
      resolve(paths);
    }

    function change(next: Partial<FilePanelState>, focus?: string): void {
      state = { ...state, problem: null, ...next };
      panel.update(focus);
      const file = chosen().find(({ isFolder }) => !isFolder);
      if (showsPictures(request)) preview.show(file?.path ?? null);
    }

    /** Shows a folder; coming from one inside it, that one is chosen. */
    async function enter(folder: string, from?: string): Promise<void> {
      const reading = ++readings;
      const found = await readFolder(folder).catch(() => null);
      // A slow folder that was left again must not come back over the next one.
      if (reading !== readings) return;
      const entries = found?.filter((entry) => isOffered(entry, request)) ?? null;
      const row = entries?.findIndex(({ path }) => path === from) ?? -1;
      const choice = row < 0 ? NO_CHOICE : chooseOne(row);
      const rows = rowsOf(entries, request, deps);
      change({ folder, entries, rows, choice, newFolder: null });
    }

    const chosen = (): FolderEntry[] =>
      state.choice.chosen.flatMap((row) => state.entries?.[row] ?? []);

    function choose(choice: Choice): void {
      const entry = state.entries?.[choice.at];
      if (!entry) return;
      // A file in the list lends its name to the one that is saved.
      change({ choice, ...(saving && !entry.isFolder ? { saveAs: entry.name } : {}) });
    }

    /** What Return and the main button do. */
    async function finish(on: string): Promise<void> {
      const entries = chosen();
      const [folder] = entries.filter(({ isFolder }) => isFolder);
      const files = entries.filter(({ isFolder }) => !isFolder);
      if (request.want === "folders") {
        return answer(entries.length ? entries.map(({ path }) => path) : [state.folder]);
      }
      if (folder && files.length === 0 && on === LIST) return enter(folder.path);
      if (saving) return save();
      if (files.length) answer(files.map(({ path }) => path));
    }

    async function save(): Promise<void> {
      if (isSaving) return;
      isSaving = true;
      await saveAs().finally(() => {
        isSaving = false;
      });
    }

    async function saveAs(): Promise<void> {
      const name = withExtension(state.saveAs.trim(), request.extensions);
      if (!name) return;
      if (/[/\0]/.test(name)) return change({ problem: words.badName });
      const path = join(state.folder, name);
      const there = await kindOf(path);
      if (there === "folder") return change({ problem: words.folderInTheWay });
      if (there === "file" && !(await mayReplace(name))) return;
      answer([path]);
    }

    async function mayReplace(name: string): Promise<boolean> {
      const box = {
        type: "warning",
        message: words.replaceQuestion(name),
        detail: words.replaceDetail,
        buttons: [words.cancel, words.replace],
      } as const;
      return (await askMessage(panels, deps.window, box, words.ok)) === 1;
    }

    async function create(): Promise<void> {
      const name = state.newFolder?.trim();
      if (!name) return;
      if (/[/\0]/.test(name)) return change({ problem: words.badName });
      const folder = join(state.folder, name);
      try {
        await mkdir(folder);
      } catch (error) {
        const taken = error instanceof Error && "code" in error && error.code === "EEXIST";
        return change({ problem: taken ? words.folderTaken : words.notCreated });
      }
      await enter(folder);
      panel.update(saving ? "save-as" : LIST);
    }

    function press(event: PanelEvent & { type: "press" }): Promise<void> | void {
      const [, part, index] = /^(.*?)(?:-(\d+))?$/.exec(event.id) ?? [];
      const row = Number(index);
      switch (part) {
        case "row": {
          const entry = state.entries?.[row];
          if (event.twice && entry) return entry.isFolder ? enter(entry.path) : finish(LIST);
          if (request.several && event.shift) return choose(chooseUpTo(state.choice, row));
          if (request.several && event.command) return choose(toggle(state.choice, row));
          return choose(chooseOne(row));
        }
        case "place": {
          const place = deps.places[row];
          return place && enter(place.path);
        }
        case "crumb":
          return enter(ancestors(state.folder)[row] ?? state.folder);
        case "up":
          return enter(dirname(state.folder), state.folder);
        case "new-folder":
          return change({ newFolder: "" }, "folder-name");
        case "create":
          return create();
        case "cancel":
          return answer(null);
        case "finish":
          return finish("");
      }
    }

    function key({ key, on, shift, command }: PanelEvent & { type: "key" }): Promise<void> | void {
      if (key === "Escape") {
        return state.newFolder === null ? answer(null) : change({ newFolder: null }, LIST);
      }
      if (key === "Enter") return on === "folder-name" ? create() : finish(on);
      const { choice, entries } = state;
      const row = rowAfter(key, choice.at, entries?.length ?? 0);
      if (key === "Backspace" || key === "ArrowLeft" || (command && key === "ArrowUp")) {
        return enter(dirname(state.folder), state.folder);
      }
      if (row !== null) {
        return choose(request.several && shift ? chooseUpTo(choice, row) : chooseOne(row));
      }
      const folder = chosen()[0];
      if (key === "ArrowRight") return folder?.isFolder ? enter(folder.path) : undefined;
      if (command || key.length > 1) return;
      typed = typeOn(typed, key, deps.now());
      const found = rowTyped(entries?.map(({ name }) => name) ?? [], typed, choice.at);
      if (found !== null) choose(chooseOne(found));
    }

    async function hear(event: PanelEvent): Promise<void> {
      if (event.type === "press") await press(event);
      if (event.type === "key") await key(event);
      if (event.type === "input" && event.id === "save-as") change({ saveAs: event.value });
      if (event.type === "input" && event.id === "folder-name") change({ newFolder: event.value });
    }
  });
}
