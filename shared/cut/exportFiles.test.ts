import { expect, test } from "vitest";
import { type ExportChoices, exportFiles } from "./exportFiles.ts";

const named = (choices: ExportChoices) => exportFiles(choices).map(({ name }) => name);
const none = { mp4: false, srt: false, thumbnail: false, editor: false, post: false };

test("the post's words leave with every picture and sound that models made", () => {
  expect(named({ ...none, srt: true })).toEqual(["episode.srt"]);
  expect(named({ ...none, thumbnail: true })).toEqual(["thumbnail.jpg", "post.txt"]);
  expect(named({ mp4: true, srt: true, thumbnail: true, editor: true, post: true })).toEqual([
    "episode.mp4",
    "episode.srt",
    "thumbnail.jpg",
    "episode.fcpxml",
    "post.txt",
  ]);
});
