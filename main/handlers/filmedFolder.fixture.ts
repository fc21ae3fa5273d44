/*
 * Writes the records and media of a one-episode show to the disk. The records are first gathered
 * in a folder in memory, changed there, and written in one go; the media files follow. `FILMED`
 * and `SPOKEN` describe shots whose picture, clip and read have files here.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { extname, join } from "node:path";
import type { Character, Production, Shot, Show } from "../../shared/records.ts";
import { series, shot, take } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { characterFile, generationFile, productionFile } from "../store/paths.ts";

export const FILMED: Partial<Shot> = { picture: "gen_picture", selectedTake: "gen_clip" };
/**
 * A filmed shot in which Mara also speaks, so it has captions and a sound file.
 */
export const SPOKEN: Partial<Shot> = {
  ...FILMED,
  characters: ["char_mara"],
  read: "gen_read",
  line: { characterId: "char_mara", text: "Who is there?" },
};

const FILES = ["gen_mara.png", "gen_body.png", "gen_picture.png", "clip.mp4", "read.mp3"];

/** Writes a show whose one episode has these shots, and its files: each holds its name, or what is given for its kind. */
export function writeFilmed(
  root: string,
  shots: readonly Partial<Shot>[],
  show: Partial<Show> = {},
  contents: Readonly<Record<string, Uint8Array>> = {},
): void {
  const folder = series(show);
  const [mara] = folder.characters() as [Character];
  const designs = ["gen_mara", "gen_body"];
  for (const id of designs) folder.put(generationFile(id), take(id));
  const images = designs.map((id) => `media/lab/${id}.png`);
  // Gives Mara two pictures, each with the take it comes from, and keeps the rest of her record.
  folder.put(characterFile(mara.id), { ...mara, images });
  const [episode] = folder.productions() as [Production];
  // Ids count from one: two shots become `shot_1` and `shot_2`.
  const numbered = shots.map((members, i) => shot(`shot_${i + 1}`, members));
  const sequences = [{ id: "seq_one", title: "", summary: "", shots: numbered }];
  folder.put(productionFile(episode.id), { ...episode, sequences });
  writeFolder(root, folder);
  const media = join(root, "media", "lab");
  mkdirSync(media, { recursive: true });
  // Contents go by extension, so bytes given for `.png` fill all three pictures. A file without
  // any holds its own name, which shows after a copy which one it was.
  for (const name of FILES) writeFileSync(join(media, name), contents[extname(name)] ?? name);
}
