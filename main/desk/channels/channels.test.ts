/*
 * Drives a whole desk through its channels and checks three sides of each call: what it answers,
 * what the window was told, and what reached the shell or the disk. Tests of an open folder start
 * from one helper that writes a series and opens it. The others start a bare desk, or two on one
 * profile where something has to outlast a restart.
 */
import { readFileSync, renameSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { CHANNELS, EVENTS } from "../../../shared/bridge.ts";
import { series } from "../../store/commands/commands.fixture.ts";
import { writeFolder } from "../../store/desk.fixture.ts";
import { startDesk, tempFolder } from "../desk.fixture.ts";

/**
 * Hands on `rev` and the folder's id from the opening answer, because a change has to name both.
 */
async function deskWithShow() {
  const root = join(tempFolder(), "Rain");
  writeFolder(root, series());
  const desk = await startDesk();
  const { rev, file } = (await desk.call("openProject", root)) as {
    rev: number;
    file: { id: string };
  };
  return { ...desk, root, rev, folder: file.id };
}

test("the file manager shows the folder and what lies in it, and nothing else", async () => {
  const { shell, call, root } = await deskWithShow();
  // An empty path stands for the folder itself; the others are joined to its root.
  for (const path of ["", "mivo.json", "media/later.png"]) await call("reveal", path);
  expect(shell.revealFile.mock.calls).toEqual([
    [root],
    [join(root, "mivo.json")],
    [join(root, "media/later.png")],
  ]);
  await expect(call("reveal", "../secret")).rejects.toThrow("invalid_payload");

  // With no folder open, the empty path still leads somewhere, here the home folder, while a named
  // file needs an open folder.
  const without = await startDesk();
  await without.call("reveal", "");
  expect(without.shell.openFolder).toHaveBeenCalledWith(without.shell.paths.home);
  await expect(without.call("reveal", "mivo.json")).rejects.toThrow("Open a Mivo folder first.");
});

test("a change is answered after the window was told of it, also one that is refused", async () => {
  const { call, told, folder, rev } = await deskWithShow();
  const intent = { type: "editShow", patch: { title: "Fog" } } as const;
  expect(await call("apply", { intent, rev, folder })).toMatchObject({ ok: true });
  expect(told(EVENTS.onProject).at(-1)?.file.show?.title).toBe("Fog");
  // The revision is one behind, so the change is answered with `ok: false` and doesn't throw. The
  // count of three below is the opening, the change that went through and this refused one.
  expect(await call("apply", { intent, rev: rev - 1, folder })).toMatchObject({ ok: false });
  expect(told(EVENTS.onProject)).toHaveLength(3);
});

test("a change that finds the folder gone has the window told so, and later that it is back", async () => {
  const { shell, call, told, folder, rev, root } = await deskWithShow();
  renameSync(root, `${root} 2`);
  const intent = { type: "editShow", patch: { title: "Fog" } } as const;
  await expect(call("apply", { intent, rev, folder })).rejects.toThrow("no longer in its place");
  renameSync(`${root} 2`, root);
  // Focus makes the desk look for the folder again. The last of the three views has no `away`,
  // which is how the window learns that it is back.
  shell.windows()[0]?.events.emit("focus");
  expect(told(EVENTS.onProject).map(({ away }) => away)).toEqual([undefined, true, undefined]);
});

test("what the creator prefers is kept, and nothing but true switches something on", async () => {
  const { shell, call, told } = await startDesk();
  expect(await call("setLanguage", "fr")).toBe("fr");
  expect(shell.appendSwitch).toHaveBeenLastCalledWith("lang", "fr");
  await expect(shell.call(CHANNELS.setLanguage, "it")).rejects.toThrow("invalid_payload");
  // A word that merely sounds like yes is saved as false, and that false shows up in the settings
  // file below.
  expect(await shell.call(CHANNELS.setHideAccount, "yes")).toBe(false);
  expect(await call("setPreviews", true)).toBe(true);
  expect(told(EVENTS.onCatalog)).toHaveLength(1);
  expect(await call("appInfo")).toMatchObject({
    language: "fr",
    hideAccount: false,
    previews: true,
  });
  const settings = JSON.parse(readFileSync(join(shell.paths.userData, "settings.json"), "utf8"));
  expect(settings).toEqual({ language: "fr", hideAccount: false, previews: true });
});

test("a stand-in's first key is there at once, and stays away once it was removed", async () => {
  const profile = tempFolder();
  // Each call starts a fresh desk on the same profile, so the answer comes from what was kept on
  // disk and not from memory.
  const keyed = async (): Promise<boolean | undefined> => {
    const { call } = await startDesk({ profile });
    return (await call("providers")).find(({ id }) => id === "openrouter")?.connected;
  };
  expect(await keyed()).toBe(true);
  const { call } = await startDesk({ profile });
  await call("removeKey", "openrouter");
  expect(await keyed()).toBe(false);
});

test("a sample that does not ship is said to be missing", async () => {
  const { call } = await startDesk();
  expect(await call("samples")).toEqual([]);
  await expect(call("openSample", "harbour")).rejects.toThrow("not in this copy of Mivo");
});
