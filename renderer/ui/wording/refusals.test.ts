/*
 * Checks the words for what a call to main was rejected with: a known code gets its sentence, an
 * unknown one a general sentence that names it, and other text stays itself.
 */
import { expect, test } from "vitest";
import { bridgeErrorText } from "./refusals.ts";

// “stale” has no underscore and so is no code. An error without a message falls back to
// String(error), which is “Error”.
test.each([
  [new Error("sample_read_only"), /^This is a sample: it is read, never written/],
  [
    new Error("Error invoking remote method 'pb:apply': Error: folder_in_use"),
    /^Another Mivo is writing to this channel/,
  ],
  [new Error(" empty_key "), /^The key is empty/],
  [new Error("not_real:cast_1"), "Mivo could not do this (not_real:cast_1)."],
  [new Error("to_string"), "Mivo could not do this (to_string)."],
  [new Error("ENOSPC: no space left on device, write"), /^The disk is full/],
  [new Error("Unknown system error -69: Unknown system error -69, write"), /^The disk is full/],
  [new Error("EROFS: read-only file system, open '/x'"), /^Mivo may not write there/],
  [new Error("EACCES: permission denied, open '/x.8.tmp'"), /^Mivo may not write there/],
  [new Error("stale"), "stale"],
  [new Error("Unknown take."), "Unknown take."],
  [new Error(""), "Error"],
  ["gone", "gone"],
  [undefined, "undefined"],
])("%s", (thrown, words) => {
  expect(bridgeErrorText(thrown)).toEqual(
    typeof words === "string" ? words : expect.stringMatching(words),
  );
});
