import { expect, test } from "vitest";
import { exportFiles } from "./exportFiles.ts";

const none = { mp4: false, srt: false, thumbnail: false, editor: false, post: false };

test("the post's words leave with every picture and sound that models made", () => {
  expect(exportFiles({ ...none, srt: true })).toEqual(["episode.srt"]);
  expect(exportFiles({ ...none, thumbnail: true })).toEqual(["thumbnail.jpg", "post.txt"]);
  expect(exportFiles({ mp4: true, srt: true, thumbnail: true, editor: true, post: true })).toEqual([
    "episode.mp4",
    "episode.srt",
    "thumbnail.jpg",
    "episode.fcpxml",
    "post.txt",
  ]);
});
