/*
 * Takes crews out of one desk's library and into another's through real files, with the save and
 * open dialogs mocked. A test queues the path that a dialog will answer, then calls the export or
 * import as the window would. With nothing queued the dialog counts as cancelled. Each queued
 * answer serves one call, so it has to be set right before the call that uses it.
 */
import { existsSync, mkdirSync, readFileSync, truncateSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { crewHash } from "../../shared/crews/hashes.ts";
import type { OwnCrewFile } from "../../shared/crews/ownFile.ts";
import { tempFolder } from "../desk/desk.fixture.ts";
import { besideOf } from "../store/recordFiles.ts";
import { openShow, type ShowDesk } from "./show.fixture.ts";

/**
 * Makes a crew that differs from the standard one: sound is flipped and a rule is added. Models
 * that the base leaves out are sent as null. A refusal throws, so that a test stops here and not
 * at a later, less clear line.
 */
async function ownCrew({ call }: ShowDesk, name = "Night shift"): Promise<OwnCrewFile> {
  const { id: base, models, sound } = newShowCrew("series");
  const { text, image, video, references = null, lines = null, wides = null } = models;
  const made = await call("createOwnCrew", {
    format: "series",
    base,
    adjustment: {
      models: { text, image, video, references, lines, wides },
      sound: !sound,
      rules: ["Nobody explains the bell."],
    },
    name,
    starts: { targetSec: 90, style: "noir", styleNote: "wet streets" },
  });
  if (!made.ok) throw new Error(made.message);
  return made.file;
}

/**
 * The revision goes along because an export is refused when the crew is no longer the one that was
 * seen.
 */
async function exportedTo(desk: ShowDesk, { crew, rev }: OwnCrewFile, path: string) {
  desk.shell.saveFile.mockResolvedValueOnce(path);
  return desk.call("exportOwnCrew", { id: crew.id, rev });
}

test("a crew travels to another Mac and starts a show there", async () => {
  const home = await openShow();
  const own = await ownCrew(home);
  const path = join(tempFolder(), "Night shift.mivocrew");
  expect(await exportedTo(home, own, path)).toEqual({ ok: true, saved: true });

  const away = await openShow();
  away.shell.openFiles.mockResolvedValueOnce([path]);
  const { files } = await away.call("importOwnCrews");
  expect(files).toMatchObject([{ file: "Night shift.mivocrew", outcome: "added" }]);
  const [entry] = await away.call("ownCrews");
  if (!entry?.readable) throw new Error("The crew doesn't read.");
  const { crew } = entry.file;
  // The hash is taken from the crew as it was exported, while the id is the one that the second
  // desk gave it.
  const { show } = (
    await away.call("createShow", {
      format: "series",
      idea: "A bell",
      style: "noir",
      language: "en",
      targetSec: 90,
      crew: crew.id,
      ownHash: crewHash(own.crew, "series"),
    })
  ).file;
  // Everything but the id has to survive the journey through the file.
  expect(show?.crew).toEqual({ ...own.crew, id: crew.id });
});

test("an export writes the crew that the creator saw, or nothing", async () => {
  const desk = await openShow();
  const own = await ownCrew(desk);
  const { id } = own.crew;
  const folder = tempFolder();
  const path = join(folder, "Mine.mivocrew");
  // Closing the dialog is no failure: the answer is ok, with nothing saved.
  expect(await desk.call("exportOwnCrew", { id, rev: 1 })).toEqual({ ok: true, saved: false });

  writeFileSync(path, "an earlier export");
  // As a full disk would: nothing can be written beside the file.
  mkdirSync(besideOf(path));
  const unwritable = {
    ok: false,
    code: "unwritable",
    message: expect.stringContaining("nothing was exported"),
  };
  expect(await exportedTo(desk, own, path)).toEqual(unwritable);
  expect(readFileSync(path, "utf8")).toBe("an earlier export");
  // `exportTo` looks for the folder first and gives up if it is gone, so the write can't create it
  // again.
  expect(await exportedTo(desk, own, join(folder, "gone", "Mine.mivocrew"))).toEqual(unwritable);
  expect(existsSync(join(folder, "gone"))).toBe(false);

  const late = join(folder, "Late.mivocrew");
  // Renames the crew while the save dialog is open. The export reads the crew again after the
  // dialog, finds that revision 1 has passed, and writes no file.
  desk.shell.saveFile.mockImplementationOnce(async () => {
    await desk.call("renameOwnCrew", { id, rev: 1, name: "Day shift" });
    return late;
  });
  expect(await desk.call("exportOwnCrew", { id, rev: 1 })).toMatchObject({ code: "crew_moved" });
  expect(existsSync(late)).toBe(false);
});

test("each picked file has an outcome of its own", async () => {
  const desk = await openShow();
  const own = await ownCrew(desk);
  const folder = tempFolder();
  const file = (name: string): string => join(folder, name);
  await exportedTo(desk, own, file("a.mivocrew"));
  const text = readFileSync(file("a.mivocrew"), "utf8");
  const written = (name: string, content: string): string => {
    writeFileSync(file(name), content);
    return file(name);
  };
  const imported = async (...paths: string[]) => {
    desk.shell.openFiles.mockResolvedValueOnce(paths);
    return (await desk.call("importOwnCrews")).files;
  };

  // Cancelled is told apart from an empty choice: only a null answer of the dialog sets
  // `canceled`.
  expect(await desk.call("importOwnCrews")).toEqual({ canceled: true, files: [] });
  mkdirSync(file("folder.json"));
  // Lengthens the file to 1,048,577 bytes, one more than a mebibyte, by filling it up with zeros.
  truncateSync(written("large.json", text), 2 ** 20 + 1);
  // The folder and the missing file already give `crewBytes` nothing, while the broken JSON gets
  // as far as `crews.importFile`. The creator reads the same message for each.
  const unreadable = [
    file("folder.json"),
    file("large.json"),
    file("none.json"),
    written("b.json", "{"),
  ];
  for (const one of await imported(...unreadable)) {
    expect(one, one.file).toMatchObject({
      outcome: "refused",
      message: expect.stringContaining("is not a Mivo crew"),
    });
  }
  const newer = text.replaceAll('"version": 1', '"version": 99');
  // The refusal of the first file doesn't stop the second, whose crew is still in the library
  // unchanged.
  expect(await imported(written("newer.json", newer), file("a.mivocrew"))).toMatchObject([
    { outcome: "refused", message: expect.stringContaining("A newer Mivo") },
    { outcome: "already", name: "Night shift" },
  ]);

  await desk.call("renameOwnCrew", { id: own.crew.id, rev: 1, name: "Day shift" });
  const many = await imported(...Array<string>(52).fill(file("a.mivocrew")));
  // After the rename the library no longer holds the crew of the file, so the first copy is added
  // and the next 49 find it there. That makes 50; the files at index 50 and 51 are refused by
  // their place alone, without being read.
  expect(many.map(({ outcome }) => outcome)).toEqual([
    "added",
    ...Array(49).fill("already"),
    "refused",
    "refused",
  ]);
  expect(many[51]).toMatchObject({
    message: expect.stringContaining("Mivo imports 50 crews at a time"),
  });
});
