import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { tempFolder } from "../desk/desk.fixture.ts";
import { openShow } from "./show.fixture.ts";

test("a piece of music is copied into the show, and heard in the episode until that is undone", async () => {
  const { call, shell, store, view } = await openShow();
  const song = join(tempFolder(), "My song.MP3");
  writeFileSync(song, "a song");
  expect(await call("importMusic", "prod_one")).toBeNull();
  shell.openFiles.mockResolvedValueOnce([song]);
  const state = await call("importMusic", "prod_one");
  const music = state?.productions[0]?.sound?.music ?? "";
  expect(music).toMatch(/^media\/music\/music_[a-z0-9]+\.mp3$/);
  expect(readFileSync(join(store.root, music), "utf8")).toBe("a song");

  if (!state?.inverse) throw new Error("No Undo.");
  await call("apply", { intent: state.inverse, rev: view.rev, folder: view.file.id });
  expect(store.state().productions[0]?.sound).toBeUndefined();
});

test("what is no music, or has no episode any more, is not copied", async () => {
  const { call, shell, store } = await openShow();
  const home = tempFolder();
  mkdirSync(join(home, "folder.mp3"));
  writeFileSync(join(home, "song.ogg"), "");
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
  shell.openFiles.mockImplementationOnce(async () => {
    await call("closeProject");
    return [join(home, "song.mp3")];
  });
  await expect(call("importMusic", "prod_one")).rejects.toThrow("asked for another folder");
  expect(existsSync(store.p("media", "music"))).toBe(false);
});
