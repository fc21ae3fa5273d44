import { mkdirSync } from "node:fs";
import { basename, join } from "node:path";
import {
  type PicturePart,
  playedFiles,
  type RenderSpec,
  type SoundEntry,
} from "../../shared/renderSpec.ts";
import { fcpxml } from "../cut/fcpxml/fcpxml.ts";
import { copyWhole } from "../store/recordFiles.ts";

/** The cut for a video editor: a timeline, and beside it a copy of each file that it plays. */

export const MEDIA = "media";

/** What the copies are called, by what they are made from. */
const copiesOf = (spec: RenderSpec): ReadonlyMap<string, string> =>
  new Map([...playedFiles(spec)].map((path, i) => [path, `${i + 1}-${basename(path)}`]));

/** Answers how many there are. */
export async function copyMedia(spec: RenderSpec, into: string): Promise<number> {
  const copies = copiesOf(spec);
  mkdirSync(join(into, MEDIA));
  for (const [path, copy] of copies) await copyWhole(path, join(into, MEDIA, copy));
  return copies.size;
}

/** The timeline of an export that lies in the folder. */
export function timelineIn(folder: string, spec: RenderSpec, title: string): string {
  const copies = copiesOf(spec);
  const copied = <Entry extends PicturePart | SoundEntry>(entry: Entry): Entry =>
    "path" in entry ? { ...entry, path: join(folder, MEDIA, copies.get(entry.path) ?? "") } : entry;
  const { picture, sound } = spec;
  return fcpxml({ ...spec, picture: picture.map(copied), sound: sound.map(copied) }, title);
}
