/*
 * Checks which extension `sniff` gives for hand-written first bytes; `latin1` turns each character
 * into exactly one byte, so "\xff" stays 0xff, where UTF-8 would make two.
 */
import { expect, test } from "vitest";
import { sniff } from "./sniff.ts";

const bytes = (text: string) => Buffer.from(text, "latin1");

test.each([
  ["\x89PNG\r\n\x1a\n", "png"],
  ["\xff\xd8\xff", "jpg"],
  ["RIFF\n\0\0\0WEBPVP8 ", "webp"],
  ["RIFF\n\0\0\0WAVEfmt ", "wav"],
  ["\0\0\0\x14ftypqt  ", "mov"],
  ["\0\0\0\x1cftypisom", "mp4"],
  ["ID3\x04", "mp3"],
  ["\xff\xfb\x90", "mp3"],
  ["\xff\x1f", undefined],
  ["<!doctype html>", undefined],
  ["", undefined],
])("%j is %s", (head, ext) => {
  expect(sniff(bytes(head))?.ext).toBe(ext);
});
