/*
 * Brings music into a show, through the whole desk in the first two tests and through
 * `createImportMusic` alone in the others. The file is chosen, copied into `media/music`,
 * measured, and named in the episode's sound. The tests look at both the record and the folder,
 * since a refused piece must leave neither changed.
 */
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { speakLine } from "../../mock/media.ts";
import { createMeasure } from "../cut/measure.ts";
import { tempFolder } from "../desk/desk.fixture.ts";
import { tm } from "../strings/lookup.ts";
import { openFilmed } from "./filmed.fixture.ts";
import { createImportMusic } from "./music.ts";
import { openShow } from "./show.fixture.ts";

test("a piece of music is copied into the show, and heard in the episode until that is undone", async () => {
  const { call, shell, store, view } = await openShow();
  const song = join(tempFolder(), "My song.MP3");
  const sound = await speakLine("La, la, la.", "low");
  writeFileSync(song, sound);
  // No file is chosen yet, which counts as a cancelled dialog and answers null.
  expect(await call("importMusic", "prod_one")).toBeNull();
  shell.openFiles.mockResolvedValueOnce([song]);
  const state = await call("importMusic", "prod_one");
  const music = state?.productions[0]?.sound?.music ?? "";
  // The copy gets a name of its own and a lower-case extension, whatever the creator's file was
  // called.
  expect(music).toMatch(/^media\/music\/music_[a-z0-9]+\.mp3$/);
  expect(readFileSync(join(store.root, music)).equals(sound)).toBe(true);

  if (!state?.inverse) throw new Error("No Undo.");
  await call("apply", { intent: state.inverse, rev: view.rev, folder: view.file.id });
  // Undo takes away the whole `sound` member, not just the music in it.
  expect(store.state().productions[0]?.sound).toBeUndefined();
});

test("what is no music, or has no episode any more, is not copied", async () => {
  const { call, shell, store } = await openShow();
  const home = tempFolder();
  mkdirSync(join(home, "folder.mp3"));
  writeFileSync(join(home, "song.ogg"), "");
  // In turn: a path that isn't absolute, an extension that isn't accepted, a folder named like a
  // song, and a file that doesn't exist.
  for (const file of [
    "song.mp3",
    join(home, "song.ogg"),
    join(home, "folder.mp3"),
    join(home, "no.mp3"),
  ]) {
    await expect(call("importMusic", "prod_one", file), file).rejects.toThrow("invalid_payload");
  }
  await expect(call("importMusic", "prod_gone")).rejects.toThrow("Unknown production.");

  writeFileSync(join(home, "song.mp3"), "a song");
  // The show is closed while the dialog is open. The song itself is fine, so only the changed
  // folder can be the reason for the refusal.
  shell.openFiles.mockImplementationOnce(async () => {
    await call("closeProject");
    return [join(home, "song.mp3")];
  });
  await expect(call("importMusic", "prod_one")).rejects.toThrow("asked for another folder");
  // None of the attempts got as far as making the music folder.
  expect(existsSync(store.p("media", "music"))).toBe(false);
});

test("music that no movie could play is refused where it is chosen, and the music before it stays", async () => {
  const { deps, cut, store } = openFilmed();
  const [production] = store.state().productions;
  if (!production) throw new Error("No episode.");
  const song = join(tempFolder(), "song.mp3");
  writeFileSync(song, "a song");
  const bring = createImportMusic({ ...deps, pickMusic: async () => song }, createMeasure(cut));
  // The first import succeeds, because the mocked probe gives any `.mp3` two seconds.
  await bring(production.id);
  const before = store.state().productions[0]?.sound?.music;
  expect(before).toMatch(/\.mp3$/);

  // Fails for one probe only, that of the second import.
  cut.probe.mockRejectedValueOnce(new Error("Invalid data"));
  await expect(bring(production.id)).rejects.toThrow("This music is damaged");
  expect(store.state().productions[0]?.sound?.music).toBe(before);
  // The one file left is the earlier song; no copy of the refused one stays behind.
  expect(readdirSync(store.p("media", "music"))).toHaveLength(1);
});

test("a show that is renamed while its music is chosen or brought in is told as that", async () => {
  const song = join(tempFolder(), "song.mp3");
  writeFileSync(song, "a song");
  // The rename comes while the dialog is open, once the folder is held for the copy, or while the
  // copied file is measured. All three must end in the same words.
  for (const at of ["choice", "copy", "probe"]) {
    const { deps, cut, root } = openFilmed();
    const rename = () => renameSync(root, `${root}, renamed`);
    const pickMusic = async () => {
      if (at === "choice") rename();
      return song;
    };
    if (at === "copy") {
      rmSync(join(root, "media"), { recursive: true });
      // The microtask runs after the code that took the hold has given way, so the folder moves
      // under work that has already begun.
      deps.hold.mockImplementationOnce(() => queueMicrotask(rename));
    }
    cut.probe.mockImplementationOnce(async () => {
      rename();
      throw new Error("No such file");
    });
    const bring = createImportMusic({ ...deps, pickMusic }, createMeasure(cut));
    await expect(bring("prod_one"), at).rejects.toThrow(tm("errors.folderMoved"));
    // Nothing may make the old path again: a folder created there would look like the show.
    expect(existsSync(root), at).toBe(false);
  }
});
