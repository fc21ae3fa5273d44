import { readdirSync, renameSync, rmSync } from "node:fs";
import { rm } from "node:fs/promises";
import { dirname, join } from "node:path";
import {
  carriesPost,
  type ExportChoices,
  type ExportedEpisode,
  exportFiles,
} from "../../shared/cut/exportFiles.ts";
import type { Production, Show } from "../../shared/records.ts";
import { playedFiles, type RenderSpec } from "../../shared/renderSpec.ts";
import { startOf } from "../../shared/words.ts";
import { madeWith } from "../cut/card.ts";
import type { CutRenderer } from "../cut/client.ts";
import { postText } from "../cut/postText.ts";
import { cutCurrent } from "../cut/print.ts";
import { srt } from "../cut/subtitles.ts";
import { captions, type RenderInput } from "../cut/timeline.ts";
import { inWorkFolder } from "../cut/workFolder.ts";
import { copyMedia, MEDIA, timelineIn } from "../exports/editorTimeline.ts";
import { exportFailure, reasonIn } from "../exports/failure.ts";
import { mediumAt } from "../exports/writeExport.ts";
import { folderName, freeFolder } from "../store/placement.ts";
import { copyWhole, syncFile, syncFolder, writeWhole } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { liesIn } from "../store/within.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { inPlace } from "./inPlace.ts";
import { productionOf } from "./productionOf.ts";
import type { Renders } from "./render.ts";
import { type NeededFiles, type ReadInput, specOf } from "./renderInput.ts";

/** Writes an episode, as its records describe it now, into a new folder outside its show's. */

interface Episode {
  input: RenderInput;
  spec: RenderSpec;
  /** The file of the cut, where the export needs it. */
  movie: string;
  /** Where the export is to lie once it is whole. */
  folder: string;
}

/** The second that the thumbnail shows. */
const THUMBNAIL_AT = 1;

const writeTimeline = (out: string, { input, spec, folder }: Omit<Episode, "movie">): void =>
  writeWhole(out, timelineIn(folder, spec, input.production.title));

/** Write a part as the file `out`, and answer how many media files they put beside it. */
const WRITERS: Record<
  keyof ExportChoices,
  (out: string, episode: Episode, cut: CutRenderer) => Promise<number>
> = {
  async mp4(out, { movie }) {
    await copyWhole(movie, out);
    return 0;
  },
  async srt(out, { input }) {
    writeWhole(out, srt(captions(input)));
    return 0;
  },
  async thumbnail(out, { input: { root, show }, movie }, cut) {
    try {
      await cut.still(movie, THUMBNAIL_AT, out);
      await syncFile(out);
    } catch (error) {
      const look = mediumAt(root, show.look ?? "");
      if (look === null) throw error;
      await copyWhole(look, out);
    }
    return 0;
  },
  async editor(out, episode) {
    const media = await copyMedia(episode.spec, dirname(out));
    writeTimeline(out, episode);
    return media;
  },
  async post(out, { input: { show, production } }) {
    writeWhole(out, postText({ show, production, madeWith: madeWith(show) }));
    return 0;
  },
};

type ExportedFiles = ReturnType<typeof exportFiles>;

/** Writes the parts in their order. Nothing stays of one that fails: half a movie would pass as one. */
async function writeParts(
  files: ExportedFiles,
  into: string,
  episode: Episode,
  cut: CutRenderer,
): Promise<number> {
  let media = 0;
  for (const { part, name } of files) {
    try {
      media += await WRITERS[part](join(into, name), episode, cut);
    } catch (error) {
      for (const left of part === "editor" ? [name, MEDIA] : [name]) {
        await rm(join(into, left), { recursive: true, force: true });
      }
      throw error;
    }
  }
  return media;
}

/** Fills the hidden folder with the parts, then shows it. What was written before a failure is shown, too. */
async function writeFolder(
  store: ProjectStore,
  files: ExportedFiles,
  episode: Omit<Episode, "folder">,
  cut: CutRenderer,
  { hidden, parent, name }: { hidden: string; parent: string; name: string },
): Promise<ExportedEpisode> {
  const planned = freeFolder(parent, name);

  function show(): string {
    const written = readdirSync(hidden);
    const folder = freeFolder(parent, name);
    const timeline = files.find(({ part }) => part === "editor")?.name ?? "";
    // Somebody took the name meanwhile, and the timeline says where its media lie.
    if (folder !== planned && written.includes(timeline)) {
      // On a full disk the new one takes the room of the old.
      rmSync(join(hidden, timeline));
      writeTimeline(join(hidden, timeline), { ...episode, folder });
    }
    renameSync(hidden, folder);
    syncFolder(parent);
    return folder;
  }

  /** Nothing where no part was written, or where the disk itself has gone. */
  function showPart(): string | undefined {
    try {
      return readdirSync(hidden).length > 0 ? show() : undefined;
    } catch {
      return undefined;
    }
  }

  try {
    const media = await writeParts(files, hidden, { ...episode, folder: planned }, cut);
    const parts = files.map(({ part }) => part);
    return { written: files.length + media, folder: show(), parts, media };
  } catch (error) {
    throw exportFailure(reasonIn(store, error), showPart());
  }
}

/** The lengths of clips and reads place the captions. */
const timingFiles: NeededFiles = ({ picture, sound }) =>
  playedFiles({
    picture: picture.filter(({ kind }) => kind === "clip"),
    sound: sound.filter(({ line }) => line),
  });

/** What must be there for an export: the post's words alone need no file of the show. */
function neededFiles(choices: ExportChoices): NeededFiles {
  if (carriesPost(choices)) return playedFiles;
  return choices.srt ? timingFiles : () => new Set();
}

/** More of a show's title would push the episode's number out of the name. */
const SHOW_TITLE_MAX = 50;

/** A film has no number, and mostly its show's title. */
function exportName({ title, format }: Show, { episode = 1, title: of }: Production): string {
  if (format === "film" && title === of) return folderName(of) || tm("show.untitledFolder");
  const show = startOf(title, SHOW_TITLE_MAX);
  return folderName(format === "film" ? `${show} - ${of}` : `${show} - ${episode} - ${of}`);
}

export function createExportEpisode(
  deps: Pick<ShowHandlerDeps, "store" | "pickExport" | "cut" | "temp" | "inHiddenFolder">,
  readInput: ReadInput,
  { inTurn }: Renders,
): (ask: { productionId: string } & ExportChoices) => Promise<ExportedEpisode | null> {
  const { cut, temp, inHiddenFolder } = deps;

  /** Does work with the movie in the show's folder, or with one made for it where that is out of date. */
  async function withMovie<Result>(
    store: ProjectStore,
    productionId: string,
    spec: RenderSpec,
    work: (movie: string) => Promise<Result>,
  ): Promise<Result> {
    if (cutCurrent(store.root, productionId, spec)) return work(spec.out);
    return inWorkFolder(temp, "export", async (folder) => {
      const movie = join(folder, "episode.mp4");
      await inPlace(
        store,
        cut.renderCut({ ...spec, out: movie }, () => {}),
      );
      return work(movie);
    });
  }

  return async ({ productionId, ...choices }) => {
    const store = deps.store();
    const { show, production } = productionOf(store, productionId);
    const name = exportName(show, production);
    const parent = await deps.pickExport(name, show.format);
    if (parent === null) return null;
    // Says so where the show's folder was moved meanwhile.
    deps.store();
    if (liesIn(parent, store.root)) throw new Error("invalid_payload");
    const files = exportFiles(choices);
    if (files.length === 0) return { written: 0, folder: parent, parts: [], media: 0 };

    const showsMovie = choices.mp4 || choices.thumbnail;
    const read = async () => {
      const input = await readInput(store, productionId, "cut");
      return { input, spec: specOf(input, "cut", neededFiles(choices)) };
    };
    const write = async (hidden: string) => {
      const { input, spec } = await inPlace(store, read());
      const writeWith = (movie: string) =>
        writeFolder(store, files, { input, spec, movie }, cut, { hidden, parent, name });
      return showsMovie ? withMovie(store, productionId, spec, writeWith) : writeWith(spec.out);
    };
    // Made first: a place that can't be written to is told before a long render.
    return inHiddenFolder(parent, (hidden) =>
      // A render that runs is not made again, and none replaces the movie while it is copied.
      showsMovie ? inTurn(store, productionId, () => write(hidden)) : write(hidden),
    );
  };
}
