/*
 * Runs the pickers against a fake shell whose dialogs answer what a test has queued. The shell and
 * the pickers are shared by all tests, so a test looks at a mock's last call right after its own
 * press.
 */
import { join } from "node:path";
import { expect, test } from "vitest";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { createPickers } from "./pickers.ts";

const shell = createFakeShell();
const { documents, videos } = shell.paths;
const pickers = createPickers({ shell, window: () => null });

test("what the creator chooses is answered, and nothing when they cancel", async () => {
  shell.openFiles.mockResolvedValueOnce(["/a/song.flac"]);
  // The two presses run in order: the first takes the one queued answer, the second gets the
  // fake's default and must come out as null.
  expect([await pickers.pickMusic(), await pickers.pickMusic()]).toEqual(["/a/song.flac", null]);
  shell.openFiles.mockResolvedValueOnce(["/a.mivocrew", "/b.json"]);
  expect(await pickers.pickCrewImports()).toEqual(["/a.mivocrew", "/b.json"]);
  await pickers.pickExport("Rain 1", "series");
  expect(shell.openFiles.mock.lastCall?.[1]).toMatchObject({
    title: "Export episode",
    message: "A new folder named “Rain 1” will be made here.",
    startIn: videos,
    choose: "folders",
  });
  await pickers.pickExport("Rain", "film");
  expect(shell.openFiles.mock.lastCall?.[1].title).toBe("Export the film");
  await pickers.pickPicture("last");
  expect(shell.openFiles.mock.lastCall?.[1].title).toBe("End on your own picture");
});

test.each([
  ["Night / Shift", "Night Shift.mivocrew"],
  ["...", "Mivo crew.mivocrew"],
])("the crew “%s” is saved as %s", async (name, file) => {
  // "..." leaves no usable folder name, so the fallback name steps in.
  await pickers.pickCrewExport(name);
  expect(shell.saveFile.mock.lastCall?.[1].path).toBe(join(documents, file));
});

test("a picture that doesn't decode is never watched", async () => {
  // Nothing is queued, so both readings yield no picture and the press rejects.
  await expect(pickers.watchImage("/a.png")).rejects.toThrow(/^Draw every shot’s picture/);
  expect(shell.toJpeg).toHaveBeenCalledWith("/a.png", { longestSide: 768, quality: 85 });
});

test("a picture that took too long once is read again", async () => {
  const jpeg = new Uint8Array([255, 216]);
  // The first reading gives null and the second the bytes, which are handed on as the same object.
  shell.toJpeg.mockResolvedValueOnce(null).mockResolvedValueOnce(jpeg);
  expect(await pickers.watchImage("/a.png")).toBe(jpeg);
});
