/*
 * Turns the application's requests for messages, files and folders into calls of the shell's own
 * panels. Opening and saving both fill in a file request and pass through `choose`, which adds the
 * words, the list of places and the way to read pictures. Language, volumes and folders are looked
 * up anew for each file request, so a change shows in the next panel. Message boxes go straight to
 * `askMessage`.
 */
import { basename, dirname } from "node:path";
import type { Dialogs, FileFilter, Paths, Pictures, ShellWindow } from "../types.ts";
import { chooseFiles } from "./panels/filePanel.ts";
import type { FileRequest, Place } from "./panels/fileRequest.ts";
import { kindOf, readVolumes } from "./panels/folders.ts";
import { askMessage } from "./panels/messageBox.ts";
import type { Panels } from "./panels/panels.ts";
import { PANEL_WORDS, type PanelLanguage, type PanelWords } from "./panels/words.ts";

export interface DialogDeps {
  readonly panels: Panels;
  readonly paths: Pick<Paths, "home" | "documents" | "downloads" | "videos">;
  readonly pictures: Pick<Pictures, "toJpeg">;
  /** The language of the shell's own parts. */
  language(): PanelLanguage;
}

const PREVIEW = { longestSide: 560, quality: 80 };

export function createDialogs({ panels, paths, pictures, language }: DialogDeps): Dialogs {
  async function places(words: PanelWords): Promise<Place[]> {
    const volumes = await readVolumes(process.env.USER);
    // The order decides which of two entries with the same path stays: the earlier one.
    const all: Place[] = [
      { path: paths.home, label: words.home, sign: "home" },
      { path: paths.documents, label: words.documents, sign: "folder" },
      { path: paths.downloads, label: words.downloads, sign: "folder" },
      { path: paths.videos, label: words.videos, sign: "folder" },
      ...volumes.map((path): Place => ({ path, label: basename(path), sign: "drive" })),
      { path: "/", label: words.computer, sign: "drive" },
    ];
    // In the order of `all`, so that one index fits both lists.
    const kinds = await Promise.all(all.map(({ path }) => kindOf(path)));
    // A desktop without one of these folders names the home folder in its place.
    const isFirst = ({ path }: Place, index: number) =>
      all.findIndex((place) => place.path === path) === index;
    // Drops what is not a folder at the moment, and repeats: with the videos folder at the home
    // path, entry 3 finds that path at index 0 and falls out.
    return all.filter((place, index) => kinds[index] === "folder" && isFirst(place, index));
  }

  async function choose(window: ShellWindow | null, request: FileRequest) {
    const words = PANEL_WORDS[language()];
    return chooseFiles(
      {
        panels,
        window,
        places: await places(words),
        language: language(),
        words,
        readPicture: (file) => pictures.toJpeg(file, PREVIEW),
        now: Date.now,
      },
      request,
    );
  }

  return {
    message: (window, box) => askMessage(panels, window, box, PANEL_WORDS[language()].ok),
    openFiles(window, options) {
      const words = PANEL_WORDS[language()];
      // Where the caller leaves something out, the panel starts at home, takes one item and offers
      // no new folder.
      return choose(window, {
        title: options.title,
        message: options.message,
        startIn: options.startIn ?? paths.home,
        button: options.button ?? (options.choose === "folders" ? words.choose : words.open),
        createFolder: options.createFolder ?? false,
        several: options.several ?? false,
        want: options.choose,
        extensions: extensionsOf(options.filters ?? []),
      });
    },
    async saveFile(window, { title, path, filters }) {
      // A path of "/home/a/film.mp4" opens the panel in "/home/a" with "film.mp4" as the name to
      // save under.
      const chosen = await choose(window, {
        title,
        startIn: dirname(path),
        button: PANEL_WORDS[language()].save,
        createFolder: true,
        several: false,
        want: { save: basename(path) },
        extensions: extensionsOf(filters),
      });
      // No choice gives null, and of a list only the first path counts.
      return chosen?.[0] ?? null;
    },
  };
}

/**
 * Merges the filters into one list in small letters: "MP4" of one and "mov" of another give "mp4"
 * and "mov".
 */
const extensionsOf = (filters: readonly FileFilter[]): string[] =>
  filters.flatMap(({ extensions }) => extensions.map((extension) => extension.toLowerCase()));
