/*
 * Exports a small episode into temporary folders on the real disk and reads back what lies there.
 * The tests start with `open`, which writes a show and joins the export handler to working hidden
 * folders and render turns, while the cut renderer and the folder dialog are mocked. Mocked files
 * hold telling text, such as their own name, so their content proves where they came from. Several
 * tests replace a renderer method to move a folder, take a name or fail in the middle of an
 * export, so they depend on the order in which the handler works.
 */
import { execFileSync } from "node:child_process";
import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { constants } from "node:os";
import { join } from "node:path";
import { getSystemErrorName } from "node:util";
import { expect, test, vi } from "vitest";
import type { ExportChoices } from "../../shared/cut/exportFiles.ts";
import type { Production, Show } from "../../shared/records.ts";
import { tempFolder } from "../desk/desk.fixture.ts";
import { createHiddenFolders } from "../exports/hiddenFolder.ts";
import { tm } from "../strings/lookup.ts";
import { createExportEpisode } from "./exportEpisode.ts";
import { openFilmed } from "./filmed.fixture.ts";
import { FILMED, SPOKEN } from "./filmedFolder.fixture.ts";
import { createRenders } from "./render.ts";

/**
 * All five choices are spelled out as off, so that a test names just the parts it asks for.
 */
const NONE: ExportChoices = {
  mp4: false,
  srt: false,
  thumbnail: false,
  editor: false,
  post: false,
};
/**
 * Show title, episode number and episode title, as `exportName` joins them.
 */
const NAME = "Harbour Lights - 1 - The Bell";

/**
 * Both shots play the same clip and only the first has a spoken line, so two shots need just two
 * media files: one clip and one read.
 */
function open(show: Partial<Show> = {}) {
  const filmed = openFilmed([SPOKEN, FILMED], show);
  const { home, readInput } = filmed;
  const deps = { ...filmed.deps, inHiddenFolder: createHiddenFolders(tempFolder()) };
  const renders = createRenders(deps, readInput);
  // The handler is made anew for each call because the picked folder is part of its deps.
  // `renders` is shared, so exports and renders of one `open` still wait for each other. A null
  // parent is a cancelled dialog.
  const exportTo = (parent: string | null, choices: Partial<ExportChoices>) =>
    createExportEpisode(
      { ...deps, pickExport: async () => parent },
      readInput,
      renders,
    )({
      productionId: "prod_one",
      ...NONE,
      ...choices,
    });
  return {
    ...filmed,
    ...renders,
    deps,
    exportTo,
    read: (...path: string[]) => readFileSync(join(home, ...path), "utf8"),
  };
}

test("an episode is exported whole, each file that it plays once", async () => {
  const { home, temp, cut, exportTo, read } = open({ language: "fr" });
  // `post` is not chosen here, yet it is among the parts: a movie brings its post along.
  const all = { mp4: true, srt: true, thumbnail: true, editor: true };
  const folder = join(home, NAME);
  // Seven files are the five parts and the two media beside the timeline.
  expect(await exportTo(home, all)).toEqual({
    written: 7,
    folder,
    parts: ["mp4", "srt", "thumbnail", "editor", "post"],
    media: 2,
  });
  expect(readdirSync(join(folder, "media"))).toEqual(["1-clip.mp4", "2-read.mp3"]);
  expect(read(NAME, "episode.mp4")).toBe("movie");
  expect(read(NAME, "episode.srt")).toContain("Who is there?");
  // The mocked still writes the file's name and the second it was asked for, here `THUMBNAIL_AT`.
  // The name is that of the movie rendered in the work folder.
  expect(read(NAME, "thumbnail.jpg")).toBe("episode.mp4 at 1");
  // The credit on the last line follows the show's language, hence the French.
  expect(read(NAME, "post.txt")).toBe(
    "Harbour Lights\nThe Bell\nA bell rings at night.\n\nRéalisé avec l’IA\n",
  );
  const sources = [...read(NAME, "episode.fcpxml").matchAll(/src="file:\/\/([^"]+)"/g)];
  const copies = sources.map(([, path = ""]) => decodeURI(path));
  // The timeline is written while the files still lie in the hidden folder, so its paths must
  // already name the final one. The set folds the clip's repeated use into one entry.
  expect(new Set(copies)).toEqual(
    new Set([join(folder, "media", "1-clip.mp4"), join(folder, "media", "2-read.mp3")]),
  );
  // Movie and thumbnail share one render, and the work folder it was made in is gone afterwards.
  expect([cut.renderCut.mock.calls.length, readdirSync(temp)]).toEqual([1, []]);
});

test("a movie that is current, or about to be, is not rendered again", async () => {
  const { home, cut, renderCut, exportTo, read } = open();
  // The render is pressed first, so the export waits its turn and then finds a current movie to
  // copy.
  const rendered = renderCut("prod_one", "cut");
  const [exported] = await Promise.all([exportTo(home, { mp4: true }), rendered]);
  expect(exported).toMatchObject({ folder: join(home, NAME), written: 2 });
  expect([cut.renderCut.mock.calls.length, read(NAME, "episode.mp4")]).toEqual([1, "movie"]);

  // The first export holds the name, so the next gets a 2. Captions alone bring no post text, and
  // need no movie.
  expect(await exportTo(home, { srt: true })).toMatchObject({ folder: join(home, `${NAME} 2`) });
  expect(readdirSync(join(home, `${NAME} 2`))).toEqual(["episode.srt"]);
});

test("an export asks for the files that it needs, and for no others", async () => {
  const { home, root, store, exportTo } = open();
  const episode = store.production("prod_one") as Production;
  // The music is named in the record but isn't on the disk. The timeline plays it and fails;
  // captions depend only on the lengths of clips and reads, so they are still written.
  store.saveProduction({ ...episode, sound: { music: "media/gone.mp3" } });
  await expect(exportTo(home, { editor: true })).rejects.toThrow("the music, media/gone.mp3,");
  expect(await exportTo(home, { srt: true })).toMatchObject({ parts: ["srt"] });
  // Without the clip its length can't be measured, which stops the captions too. The post's words
  // need no file at all.
  rmSync(join(root, "media", "lab", "clip.mp4"));
  await expect(exportTo(home, { srt: true })).rejects.toThrow("shot 1 plays media/lab/clip.mp4");
  expect(await exportTo(home, { post: true })).toMatchObject({ parts: ["post"] });
});

test("nothing is written into the show, nor where nothing is chosen", async () => {
  const { home, root, exportTo } = open();
  mkdirSync(join(root, "exports"));
  // The show's own folder counts as inside, as does one below it.
  for (const inside of [root, join(root, "exports")]) {
    await expect(exportTo(inside, { srt: true })).rejects.toThrow("invalid_payload");
  }
  expect(await exportTo(null, { srt: true })).toBeNull();
  // With nothing chosen the answer names the picked folder itself, and no new folder is made in
  // it.
  expect(await exportTo(home, {})).toEqual({ written: 0, folder: home, parts: [], media: 0 });
  expect(readdirSync(home)).toEqual(["Harbour Lights", "temp"]);
});

test("the show's look stands in for a movie that gives no thumbnail; without one the rest stays", async () => {
  const looks = open({ look: "media/lab/gen_mara.png" });
  const plain = open({ look: "media/lab/pipe.png" });
  // It would wait for its writer.
  execFileSync("mkfifo", [join(plain.root, "media/lab/pipe.png")]);
  // The movie renders, but no frame can be taken from it, which sends the thumbnail writer to the
  // show's look.
  for (const { cut } of [looks, plain]) cut.still.mockRejectedValue(new Error("no frame"));
  await looks.exportTo(looks.home, { thumbnail: true });
  expect(looks.read(NAME, "thumbnail.jpg")).toBe("gen_mara.png");
  const both = { mp4: true, thumbnail: true };
  // A look that is no ordinary file is passed over, and the renderer's own error is thrown. The
  // movie was written before the thumbnail and stays; the post comes after it and is never begun.
  await expect(plain.exportTo(plain.home, both)).rejects.toThrow("no frame");
  expect(readdirSync(join(plain.home, NAME))).toEqual(["episode.mp4"]);
});

test("an export shows once it is whole", async () => {
  const { home, cut, exportTo } = open();
  let during: string[] = [];
  // The still is taken after the movie was copied, so a folder that showed too early would be seen
  // here. Names with a leading dot are left out, since the hidden folder lies there meanwhile.
  cut.still.mockImplementation(async (_, __, out) => {
    during = readdirSync(home).filter((name) => !name.startsWith("."));
    // The mock has to leave a file, because the writer syncs it to the disk right after.
    writeFileSync(out, "still");
  });
  await exportTo(home, { mp4: true, thumbnail: true });
  expect(during).toEqual(["Harbour Lights", "temp"]);
  expect(readdirSync(home)).toEqual(["Harbour Lights", NAME, "temp"]);
});

test("a name that is taken while the export is written leaves it the next one", async () => {
  const { home, cut, exportTo, read } = open();
  // The name is taken after the export has planned its folder and before the timeline is written.
  // The timeline first points into the planned folder, and must be written again when the export
  // lands in the next one.
  cut.still.mockImplementation(async (_, __, out) => {
    writeFileSync(out, "still");
    mkdirSync(join(home, NAME));
  });
  const folder = join(home, `${NAME} 2`);
  expect(await exportTo(home, { thumbnail: true, editor: true })).toMatchObject({ folder });
  const timeline = read(`${NAME} 2`, "episode.fcpxml");
  const [, clip = ""] = /src="(file:[^"]+clip.mp4)"/.exec(timeline) ?? [];
  // The link is opened rather than compared: the clip holds its own name, so reading it proves
  // that the path leads to the real copy.
  expect(readFileSync(new URL(clip), "utf8")).toBe("clip.mp4");
});

// Equal titles are named once, different ones are joined, and a title of which no usable character
// is left falls back to the words for an untitled show.
test.each([
  ["The Bell", "The Bell", "The Bell"],
  ["Harbour Lights", "The Bell", "Harbour Lights - The Bell"],
  ["?", "?", "Untitled show"],
])(
  "the show “%s” with the film “%s” is exported without a number, as %s",
  async (title, of, name) => {
    const { home, exportTo, store } = open({ format: "film", title });
    store.saveProduction({ ...(store.production("prod_one") as Production), title: of });
    expect(await exportTo(home, { srt: true })).toMatchObject({ folder: join(home, name) });
  },
);

type Failure = "ENOSPC" | "EDQUOT" | "EIO";

/**
 * Leaves a half-written file before it fails, so that the tests can see it cleared away. Node
 * gives system errors a negative errno, so ENOSPC, 28 on Linux, becomes -28, which is also the
 * form `getSystemErrorName` takes.
 */
const failsWith = (failure: Failure) => async (_: string, __: number, out: string) => {
  writeFileSync(out, "half a st");
  const errno = -constants.errno[failure];
  throw Object.assign(new Error("raw"), { errno, code: getSystemErrorName(errno) });
};

test.each<[Failure, string]>([
  ["ENOSPC", "The disk is full"],
  ["EDQUOT", "The disk is full"],
  ["EIO", "Mivo could not write there (EIO)"],
])("an export that ends in %s tells why, and what of it is there", async (code, why) => {
  const { home, cut, exportTo } = open();
  cut.still.mockImplementation(failsWith(code));
  // The half still is removed, which leaves the hidden folder empty, so no folder is shown. With
  // the movie chosen as well, one whole part exists and its folder is named in the message.
  await expect(exportTo(home, { thumbnail: true })).rejects.toThrow(`Nothing was exported. ${why}`);
  expect(readdirSync(home)).toEqual(["Harbour Lights", "temp"]);
  await expect(exportTo(home, { mp4: true, thumbnail: true })).rejects.toThrow(
    `Only a part of the export is in ${join(home, NAME)}. ${why}`,
  );
  expect(readdirSync(join(home, NAME))).toEqual(["episode.mp4"]);
  expect(readdirSync(home)).toEqual(["Harbour Lights", NAME, "temp"]);
});

test("a place that takes no files is told before anything is rendered", async () => {
  const { home, cut, exportTo } = open();
  writeFileSync(join(home, "file"), "");
  // One place is a file and the other doesn't exist, so the hidden folder can't be made in either.
  // That happens before the render.
  for (const place of ["file", "gone"]) {
    const exported = exportTo(join(home, place), { mp4: true });
    await expect(exported).rejects.toThrow("Mivo could not write there");
  }
  expect(cut.renderCut).not.toHaveBeenCalled();
});

test("a show that is moved while the creator picks a place is not exported, and that is told", async () => {
  const { deps, readInput, home, ...renders } = open();
  // The handler asks for the store before the dialog and again after it. The first call answers,
  // and every later one fails as if the folder had been moved in between.
  const inPlace = vi.fn(deps.store).mockImplementationOnce(deps.store);
  inPlace.mockImplementation(() => {
    throw new Error("no longer in its place");
  });
  const asked = { ...deps, store: inPlace, pickExport: async () => home };
  const exporting = createExportEpisode(asked, readInput, renders);
  const choices = { ...NONE, srt: true };
  await expect(exporting({ productionId: "prod_one", ...choices })).rejects.toThrow("in its place");
});

test("a show that is renamed while its movie is made is told as that, and no file as missing", async () => {
  const { home, root, cut, renderCut, exportTo } = open();
  const moved = `${root}, renamed`;
  // The render fails with a missing file, which is only a consequence of the move; the words for
  // the moved folder must replace it.
  cut.renderCut.mockImplementation(async () => {
    renameSync(root, moved);
    throw new Error("clip.mp4 is missing.");
  });
  const all = { mp4: true };
  // Once an export goes first and once a plain render, because both have to translate the failure.
  for (const making of [() => exportTo(home, all), () => renderCut("prod_one", "cut")]) {
    // The others wait until the first has ended.
    const pressed = [making(), exportTo(home, all), renderCut("prod_one", "board")];
    const reason = new Error(tm("errors.folderMoved"));
    const told = pressed.map(() => ({ status: "rejected", reason }));
    expect(await Promise.allSettled(pressed)).toEqual(told);
    // Puts the show back for the second round.
    renameSync(moved, root);
  }
});

test("a show whose name another folder has by the time that it is read is told as moved, and no file as missing", async () => {
  const { home, root, cut, exportTo } = open();
  // Lengths are probed while the records are read, before any render. Another folder then stands
  // at the old path, so checking that the path exists would not reveal the move.
  cut.probe.mockImplementation(async () => {
    renameSync(root, `${root}, renamed`);
    mkdirSync(root);
    throw new Error("No such file");
  });
  await expect(exportTo(home, { srt: true })).rejects.toThrow(tm("errors.folderMoved"));
});

test.each([
  ["", undefined, tm("show.exportMoved")],
  [", to a disk that is full", failsWith("ENOSPC"), tm("show.exportFull")],
])("a show that is renamed while its files are exported%s", async (_, fails, why) => {
  const { home, root, cut, exportTo } = open();
  // The movie is already copied when the folder moves, so a part is there in both cases. Without a
  // failure of its own the still succeeds, and the timeline then misses its media. With a full
  // disk the still itself fails, and that reason is told instead of the move.
  cut.still.mockImplementation(async (file, at, out) => {
    renameSync(root, `${root}, renamed`);
    await fails?.(file, at, out);
    writeFileSync(out, "still");
  });
  const exporting = exportTo(home, { mp4: true, thumbnail: true, editor: true });
  const told = `Only a part of the export is in ${join(home, NAME)}. ${why}`;
  await expect(exporting).rejects.toThrow(told);
});

test("an episode's number is in its folder's name, however long the show's title is", async () => {
  // The title has 189 characters and is cut to 50: two rounds of 21 and then “A title ”, so the
  // name goes on with the number right after “title”.
  const { home, exportTo } = open({ title: "A title that goes on ".repeat(9) });
  const { folder } = (await exportTo(home, { srt: true })) ?? {};
  expect(folder).toMatch(/title - 1 - The Bell$/);
});
