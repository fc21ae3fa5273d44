// A filmed episode at its presses: its designs are checked, it is watched, rendered and exported.
import { mkdirSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { beforeAll, expect, test } from "vitest";
import { SPOKEN, writeFilmed } from "../main/handlers/filmedFolder.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import { drawPicture, filmClip, speakLine } from "../mock/media.ts";
import { pictureKind } from "../shared/pictureHeader.ts";
import type { Production } from "../shared/records.ts";
import type { Desk } from "./desk.ts";
import { makeHome } from "./home.ts";

const home = makeHome();
const root = join(home.folder, "Harbour Lights");
const videos = join(home.folder, "Videos");
let desk: Desk;
let store: ProjectStore;

beforeAll(async () => {
  const frame = { prompt: "A pier", note: "", width: 480, height: 270 };
  // Two shots come from the same spoken fixture, and the second is a still. The test of the watch
  // expects a different route for each.
  writeFilmed(
    root,
    [SPOKEN, { ...SPOKEN, still: true }],
    {},
    {
      ".png": await drawPicture(frame),
      ".mp4": await filmClip({ ...frame, seconds: 4, sound: true }),
      ".mp3": await speakLine("Who is there?", "low"),
    },
  );
  store = new ProjectStore(root);
  mkdirSync(videos);
  desk = await home.openDesk();
  await desk.call("catalog");
  await desk.call("openProject", root);
});

test("the model that watches is sent the pictures, at the price shown", async () => {
  const designs = await desk.call("quoteOriginality");
  // Each paid call is given the price from the quote just before it, and has to be accepted at
  // that price.
  expect(await desk.call("checkOriginality", designs.usd ?? 0)).toMatchObject({ ok: true });
  const watch = await desk.call("quoteWatch", "prod_one");
  expect(await desk.call("watchEpisode", "prod_one", watch.usd ?? 0)).toMatchObject({ ok: true });
  const findings = store.production("prod_one")?.watch?.shots;
  expect(findings?.map(({ route }) => route)).toEqual(["default", "still"]);
});

test("the cut is rendered, and exported as it is", async () => {
  // The progress is gathered in the page, where the listener lives, and read after the render. The
  // closing 0 makes the expression's result a plain number, whatever onCut returns.
  await desk.page.evaluate("(globalThis.told = [], mivo.onCut(({ done }) => told.push(done)), 0)");
  const { path, durationSec } = await desk.call("renderCut", "prod_one", "cut");
  expect(durationSec).toBeCloseTo(8, 1);
  expect(await desk.page.evaluate("[told[0], told.at(-1)]")).toEqual([0, 1]);
  expect(await desk.call("renderCurrent", "prod_one", "cut")).toBe(true);

  const all = { mp4: true, srt: true, thumbnail: true, editor: true, post: true };
  // The call isn't awaited here, since it can't finish before the folder dialog is answered. Its
  // result is checked after the key press.
  const exported = desk.call("exportEpisode", { productionId: "prod_one", ...all });
  await expect.poll(desk.question).toContain("Export here");
  await desk.page.keyboard.press("Enter");
  const name = "Harbour Lights - 1 - The Bell";
  expect(await exported).toMatchObject({ folder: join(videos, name), written: 8, media: 3 });

  const file = (one: string) => readFileSync(join(videos, name, one));
  expect(file("episode.mp4").equals(readFileSync(join(root, path)))).toBe(true);
  expect(pictureKind(file("thumbnail.jpg"))).toBe("jpeg");
  // The whole listing is compared, so a surplus file fails the test as much as a missing one.
  expect(readdirSync(join(videos, name, "media"))).toEqual([
    "1-clip.mp4",
    "2-gen_picture.png",
    "3-read.mp3",
  ]);
});

test("nothing is left of an export that the desk's end cuts short", async () => {
  const { sequences, ...episode } = store.production("prod_one") as Production;
  // It is written anew, and for longer than any desk takes to end.
  const long = sequences.map(({ shots, ...scene }) => ({
    ...scene,
    shots: shots.map((shot) => ({ ...shot, durationSec: 120 })),
  }));
  // Two shots of 120 seconds replace the 8 seconds rendered before. That movie no longer fits the
  // episode, so the export has to render and is still busy when the desk is told to end.
  store.saveProduction({ ...episode, sequences: long });
  const parts = { mp4: true, srt: false, thumbnail: false, editor: false, post: false };
  desk.call("exportEpisode", { productionId: "prod_one", ...parts });
  await expect.poll(desk.question).toContain("Export here");
  // The folder already holds the export of the test before, so the listing is compared with this
  // one and not with an empty folder.
  const before = readdirSync(videos);
  await desk.page.keyboard.press("Enter");
  // Quitting waits until something new is in the folder. Before that there would be nothing to
  // clear away, and the test would pass without showing anything.
  await expect.poll(() => readdirSync(videos)).toHaveLength(before.length + 1);
  // quit returns once the process has exited, so the listing after it is final. Having no desk
  // left, this test must stay the last.
  await desk.quit();
  expect(readdirSync(videos)).toEqual(before);
});
