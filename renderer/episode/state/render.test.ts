import { expect, test, vi } from "vitest";
import type { RenderedMovie } from "../../../shared/cut/movieFile.ts";
import { holdForRefused } from "../../app/changeLine.ts";
import { moviePrint } from "../rules/renderPrint.ts";
import { dataNow, episodeView, now, openEpisode, push, shot } from "./episode.fixture.ts";
import { progressNow, render, renderNow } from "./render.ts";

const movie = { path: "media/cuts/prod_1-board.mp4", durationSec: 4 };
const view = () => episodeView([shot("shot_1", { picture: "gen_1" })]);
const onError = vi.fn();
const play = () => render(dataNow(), "board", onError);

test("a movie is put together once, of the episode as it was when that began", async () => {
  let answer: (made: RenderedMovie) => void = () => {};
  const { key, asked } = openEpisode(view(), {
    renderCut: () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  });
  const printNow = () => moviePrint(dataNow().show, dataNow().production, "board");
  const begun = printNow();
  const playing = Promise.all([play(), play()]);
  await expect.poll(() => asked("renderCut")).toHaveLength(1);
  push({ productions: episodeView([shot("shot_1", { picture: "gen_2" })]).productions });
  answer(movie);
  await playing;
  expect(renderNow(key, "board")).toMatchObject({ ...movie, running: false, print: begun });
  expect(printNow()).not.toBe(begun);
});

test("a render that fails leaves the movie before it", async () => {
  const { key, answers } = openEpisode(view(), { renderCut: () => movie });
  await play();
  const before = renderNow(key, "board");
  answers.renderCut = () => {
    throw new Error("The disk is full.");
  };
  await play();
  expect(renderNow(key, "board")).toMatchObject({
    path: before.path,
    print: before.print,
    version: before.version,
    running: false,
    error: "The disk is full.",
  });
  expect(onError).toHaveBeenCalledWith("The disk is full.");
});

test("nothing is put together while one of the creator's texts is refused", async () => {
  const { key, asked } = openEpisode(view());
  const settled = holdForRefused(() => {});
  await play();
  settled();
  expect([asked("renderCut"), renderNow(key, "board").running]).toEqual([[], false]);
});

test("a render that moves on changes its progress, and nothing of what its episode shows", async () => {
  let end: (made: RenderedMovie) => void = () => {};
  const made = new Promise<RenderedMovie>((resolve) => {
    end = resolve;
  });
  const { key, asked, tell } = openEpisode(view(), { renderCut: () => made });
  const playing = play();
  await expect.poll(() => asked("renderCut")).toHaveLength(1);
  const before = renderNow(key, "board");
  const told = { root: now().root, productionId: "prod_1", which: "board" } as const;
  tell("onCut", { ...told, done: 0.4 });
  tell("onCut", { ...told, root: "/shows/a copy", done: 0.9 });
  expect(progressNow(key, "board")).toBe(0.4);
  expect(renderNow(key, "board")).toBe(before);
  end(movie);
  await playing;
});
