/*
 * Checks rendering an episode into its show's folder, with files on a real disk and a mocked movie
 * maker behind `cut.renderCut`. Each test gets a folder and the functions of createRenders from
 * `open`, then changes records or files between one render and the next. What renderCurrent
 * answers, which files are left and how often the maker was called show whether a movie counts as
 * up to date and where a render was stopped.
 */
import {
  existsSync,
  mkdirSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import type { Production } from "../../shared/records.ts";
import { openFilmed } from "./filmed.fixture.ts";
import { FILMED, SPOKEN } from "./filmedFolder.fixture.ts";
import { createRenders } from "./render.ts";

/**
 * Each call builds its own turns, so no queue carries over from one test to the next. The
 * handler's functions are spread last and win over fixture members of the same name; the mocked
 * maker stays within reach as `cut.renderCut`.
 */
const open = (...episode: Parameters<typeof openFilmed>) => {
  const filmed = openFilmed(...episode);
  return { ...filmed, ...createRenders(filmed.deps, filmed.readInput) };
};

test("a movie is current until its episode changes, and the cut is recorded", async () => {
  const { renderCut, renderCurrent, root, store, deps, progress } = open();
  const now = () =>
    Promise.all([renderCurrent("prod_one", "board"), renderCurrent("prod_one", "cut")]);
  expect(await now()).toEqual([false, false]);

  const movie = { path: "media/cuts/prod_one-board.mp4", durationSec: 4 };
  expect(await renderCut("prod_one", "board")).toEqual(movie);
  // Only a cut is written into the records, through `cutRendered`. A board becomes current without
  // the episode hearing of it.
  expect([await now(), store.production("prod_one")?.cut]).toEqual([[true, false], undefined]);

  const { path } = await renderCut("prod_one", "cut");
  expect([await now(), store.production("prod_one")?.cut]).toEqual([[true, true], path]);
  const told = { root, productionId: "prod_one", which: "cut" };
  // A render tells 0 before the maker starts and 1 after the print is written; the 0.5 comes from
  // the maker through `tell`. The board's three calls come first, so the cut's begin at index 3.
  expect(progress.slice(3)).toEqual([0, 0.5, 1].map((done) => ({ ...told, done })));
  // Equal call lists mean that each hold was released with the same root and job id.
  expect(deps.hold.mock.calls).toEqual(deps.unhold.mock.calls);

  const shot = { productionId: "prod_one", shotId: "shot_1" };
  const intent = { type: "editShowShot", ...shot, patch: { still: true } } as const;
  deps.applier.apply({ intent, rev: deps.rev(), folder: store.file().id });
  // `still` changes what the cut is made from but not what the board is, so only the cut goes out
  // of date.
  expect(await now()).toEqual([true, false]);
});

test("a render that fails leaves the earlier movie, which is out of date, and lets the next one go", async () => {
  const { renderCut, renderCurrent, root, cut, deps } = open();
  const { path } = await renderCut("prod_one", "cut");
  // Marks the movie with known bytes, so that a render which touched it would show.
  writeFileSync(join(root, path), "earlier");
  cut.renderCut.mockRejectedValueOnce(new Error("The disk is full."));
  const failed = renderCut("prod_one", "cut");
  // Asked for before the first has failed, so it waits in that one's turn. `inTurn` passes the
  // work to both sides of `then`, and a rejection starts it just as a success would.
  const next = renderCut("prod_one", "board");
  await expect(failed).rejects.toThrow("The disk is full.");
  expect(readFileSync(join(root, path), "utf8")).toBe("earlier");
  // The print lies beside the movie and is removed before the maker runs. A failure therefore
  // leaves the old movie without a print, and renderCurrent answers false.
  expect(existsSync(join(root, path.replace("mp4", "json")))).toBe(false);
  expect(await renderCurrent("prod_one", "cut")).toBe(false);
  await next;
  expect(deps.hold.mock.calls).toEqual(deps.unhold.mock.calls);
});

test("an episode's movies are worked on one after the other, those of two episodes together", async () => {
  const { inTurn, store } = open();
  const log: string[] = [];
  const work = (name: string) => async () => {
    log.push(`${name} begins`);
    await new Promise((resolve) => setTimeout(resolve, 20));
    log.push(`${name} ends`);
    if (name === "one") throw new Error("no movie");
  };
  await Promise.allSettled([
    inTurn(store, "prod_one", work("one")),
    inTurn(store, "prod_one", work("two")),
    inTurn(store, "prod_two", work("other")),
  ]);
  // "two" shares its key with "one" and waits, while "other" has a key of its own and begins at
  // once. The rejection of "one" is handled in microtasks, which Node runs before the next timer,
  // so "two" begins before "other" ends.
  expect(log).toEqual([
    "one begins",
    "other begins",
    "one ends",
    "two begins",
    "other ends",
    "two ends",
  ]);
});

test("a picture that leads out of the folder is not rendered", async () => {
  const attached = { kind: "image", path: "../../secret.png" } as const;
  const { renderCut, renderCurrent, cut } = open([{ attached }]);
  await expect(renderCut("prod_one", "cut")).rejects.toThrow("invalid_payload");
  // The same path makes `specOf` throw here too, and renderCurrent turns any failure into false.
  expect(await renderCurrent("prod_one", "cut")).toBe(false);
  expect(cut.renderCut).not.toHaveBeenCalled();
});

test("a show whose media lie on another disk is rendered, but over no other show's movie", async () => {
  const { renderCut, renderCurrent, root, home, cut } = open([FILMED, SPOKEN]);
  // Puts the media elsewhere and leaves a link in their place. On the second call realpathSync
  // follows the first link to the real folder, and rmSync then clears the link that points
  // nowhere.
  const moveTo = (folder: string) => {
    renameSync(realpathSync(join(root, "media")), folder);
    rmSync(join(root, "media"), { force: true });
    symlinkSync(folder, join(root, "media"));
  };
  moveTo(join(home, "disk"));
  await renderCut("prod_one", "cut");
  expect(await renderCurrent("prod_one", "cut")).toBe(true);

  const other = join(home, "Other");
  mkdirSync(other);
  // With this file beside them, the linked media count as those of another show.
  writeFileSync(join(other, "mivo.json"), "{}");
  moveTo(join(other, "media"));
  await expect(renderCut("prod_one", "cut")).rejects.toThrow("a media folder of its own");
  expect(cut.renderCut).toHaveBeenCalledTimes(1);
  // The print of the first render travelled with the folder and is still there: the refusal comes
  // before `render` removes anything.
  expect(existsSync(join(other, "media/cuts/prod_one-cut.json"))).toBe(true);
});

test("a movie is not made without a file that it plays", async () => {
  const { renderCut, root, cut, store } = open([FILMED, SPOKEN]);
  const lab = join(root, "media", "lab");
  const episode = store.production("prod_one") as Production;
  store.saveProduction({ ...episode, sound: { music: "media/gone.mp3" } });
  await expect(renderCut("prod_one", "cut")).rejects.toThrow("the music, media/gone.mp3,");
  store.saveProduction(episode);
  // The cut plays the clip of shot 1 and can do without its picture; the board can't. A lost file
  // matters only if the asked form plays it.
  rmSync(join(lab, "gen_picture.png"));
  await renderCut("prod_one", "cut");
  await expect(renderCut("prod_one", "board")).rejects.toThrow("shot 1 plays media/lab/gen_pic");
  rmSync(join(lab, "read.mp3"));
  await expect(renderCut("prod_one", "cut")).rejects.toThrow("shot 2 plays media/lab/read.mp3");
  // Now the files of shots 1 and 2 are both gone. The message names the first needed one in shot
  // order, so shot 1 comes before shot 2.
  rmSync(join(lab, "clip.mp4"));
  await expect(renderCut("prod_one", "cut")).rejects.toThrow("shot 1 plays media/lab/clip.mp4");
  expect(cut.renderCut).toHaveBeenCalledTimes(1);
});

test("an episode that was edited by hand is rendered as far as it reads", async () => {
  const { renderCut, root } = open();
  const file = join(root, "productions", "prod_one.json");
  const episode = JSON.parse(readFileSync(file, "utf8"));
  const edit = (sequences: unknown) =>
    writeFileSync(file, JSON.stringify({ ...episode, sequences }));
  // A sequence without shots adds nothing: the movie still lasts 4 seconds. Sequences that are no
  // list at all, as below, make the whole episode unreadable.
  edit([{ id: "seq_new" }, ...episode.sequences]);
  expect(await renderCut("prod_one", "cut")).toMatchObject({ durationSec: 4 });
  edit("none");
  await expect(renderCut("prod_one", "cut")).rejects.toThrow("prod_one.json cannot be read");
});
