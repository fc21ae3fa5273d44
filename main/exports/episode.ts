import { mkdirSync, renameSync, rmdirSync } from "node:fs";
import { rm } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import {
  type ExportChoices,
  type ExportedEpisode,
  exportFiles,
} from "../../shared/cut/exportFiles.ts";
import type { PicturePart, RenderSpec, SoundEntry } from "../../shared/renderSpec.ts";
import { madeWith } from "../cut/card.ts";
import type { CutRenderer } from "../cut/client.ts";
import { fcpxml } from "../cut/fcpxml/fcpxml.ts";
import { postText } from "../cut/postText.ts";
import { cutCurrent } from "../cut/print.ts";
import { showPath } from "../cut/showPath.ts";
import { srt } from "../cut/subtitles.ts";
import { captions, type RenderInput } from "../cut/timeline.ts";
import { inWorkFolder } from "../cut/workFolder.ts";
import type { ShowHandlerDeps } from "../handlers/deps.ts";
import { productionOf } from "../handlers/productionOf.ts";
import type { Renders } from "../handlers/render.ts";
import { type ReadInput, specOf } from "../handlers/renderInput.ts";
import { folderName, freeFolder } from "../store/placement.ts";
import { codeOf, copyWhole, syncFile, syncFolder, writeWhole } from "../store/recordFiles.ts";
import { liesIn } from "../store/within.ts";
import { tm } from "../strings/lookup.ts";
import { makeHiddenFolder } from "./hiddenFolder.ts";

/** Writes an episode, as its records describe it now, into a new folder outside its show's. */

interface Episode {
  input: RenderInput;
  spec: RenderSpec;
  /** The file of the cut, where the export needs it. */
  movie: string;
  /** Where the export will lie once it is whole. */
  folder: string;
}

/** The second that the thumbnail shows. */
const THUMBNAIL_AT = 1;
const MEDIA = "media";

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
      if (!show.look) throw error;
      await copyWhole(showPath(root, show.look), out);
    }
    return 0;
  },
  async editor(out, { input, spec, folder }) {
    const copies = await copyMedia(spec, join(dirname(out), MEDIA), join(folder, MEDIA));
    const copied = <Entry extends PicturePart | SoundEntry>(entry: Entry): Entry =>
      "path" in entry ? { ...entry, path: copies.get(entry.path) } : entry;
    const { picture, sound } = spec;
    const timeline = { ...spec, picture: picture.map(copied), sound: sound.map(copied) };
    writeWhole(out, fcpxml(timeline, input.production.title));
    return copies.size;
  },
  async post(out, { input: { show, production } }) {
    writeWhole(out, postText({ show, production, madeWith: madeWith(show) }));
    return 0;
  },
};

/** Copies each file that the movie plays once. Answers where the copies will lie, by what they were made from. */
async function copyMedia(
  { picture, sound }: RenderSpec,
  into: string,
  folder: string,
): Promise<ReadonlyMap<string, string>> {
  const copies = new Map<string, string>();
  mkdirSync(into);
  for (const entry of [...picture, ...sound]) {
    if (!("path" in entry) || copies.has(entry.path)) continue;
    const copy = `${copies.size + 1}-${basename(entry.path)}`;
    await copyWhole(entry.path, join(into, copy));
    copies.set(entry.path, join(folder, copy));
  }
  return copies;
}

/** Answers whether it was empty. */
function removeEmpty(folder: string): boolean {
  try {
    rmdirSync(folder);
    return true;
  } catch {
    return false;
  }
}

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

/** Makes a new folder of the parts, which shows once they are all there. What was written before a failure stays. */
async function writeFolder(
  files: ExportedFiles,
  episode: Omit<Episode, "folder">,
  cut: CutRenderer,
  { parent, name }: { parent: string; name: string },
): Promise<ExportedEpisode> {
  const hidden = await makeHiddenFolder(parent);
  const show = (folder: string): void => {
    renameSync(hidden, folder);
    syncFolder(parent);
  };
  try {
    const folder = freeFolder(parent, name);
    const media = await writeParts(files, hidden, { ...episode, folder }, cut);
    show(folder);
    return { written: files.length + media, folder, parts: files.map(({ part }) => part), media };
  } catch (error) {
    if (removeEmpty(hidden)) throw error;
    const folder = freeFolder(parent, name);
    show(folder);
    throw codeOf(error) === "ENOSPC" ? new Error(tm("show.exportFull", { folder })) : error;
  }
}

export function createExportEpisode(
  deps: Pick<ShowHandlerDeps, "store" | "pickExport" | "cut" | "temp">,
  readInput: ReadInput,
  { inTurn }: Renders,
): (ask: { productionId: string } & ExportChoices) => Promise<ExportedEpisode | null> {
  const { cut, temp } = deps;

  /** Does work with the movie in the show's folder, or with one made for it where that is out of date. */
  async function withMovie<Result>(
    { root, production }: RenderInput,
    spec: RenderSpec,
    work: (movie: string) => Promise<Result>,
  ): Promise<Result> {
    if (cutCurrent(root, production.id, spec)) return work(spec.out);
    return inWorkFolder(temp, "export", async (folder) => {
      const { out } = await cut.renderCut({ ...spec, out: join(folder, "episode.mp4") }, () => {});
      return work(out);
    });
  }

  return async ({ productionId, ...choices }) => {
    const store = deps.store();
    const { show, production } = productionOf(store, productionId);
    const name = folderName(`${show.title} - ${production.episode ?? 1} - ${production.title}`);
    const parent = await deps.pickExport(name);
    if (parent === null) return null;
    if (liesIn(parent, store.root)) throw new Error("invalid_payload");
    const files = exportFiles(choices);
    if (files.length === 0) return { written: 0, folder: parent, parts: [], media: 0 };

    const showsMovie = choices.mp4 || choices.thumbnail;
    const write = async () => {
      const input = await readInput(store, productionId, "cut");
      const spec = specOf(input, "cut");
      const writeWith = (movie: string) =>
        writeFolder(files, { input, spec, movie }, cut, { parent, name });
      return showsMovie ? withMovie(input, spec, writeWith) : writeWith(spec.out);
    };
    // A render that runs is not made again, and none replaces the movie while it is copied.
    return showsMovie ? inTurn(store, productionId, write) : write();
  };
}
