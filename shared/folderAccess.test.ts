import { expect, test } from "vitest";
import { hasChannel, mayWrite } from "./folderAccess.ts";
import type { Channel, ProjectFile } from "./records.ts";

test.each([
  [false, false, undefined],
  [false, true, "folder_in_use"],
  [true, false, "sample_read_only"],
  [true, true, "sample_read_only"],
])("a sample: %s, read only: %s, is closed to changes with %s", (sample, readOnly, code) => {
  expect(mayWrite({ sample, readOnly })).toBe(code);
});

const blank: Channel = {
  name: " Lab ",
  tagline: " ",
  audience: "",
  promise: "",
  voice: "",
  destinations: [],
};
test.each<[string, Partial<Channel>, unknown[], boolean]>([
  ["the name that nobody gave", {}, [], false],
  ["a tagline", { tagline: "By the sea" }, [], true],
  ["a name of its own", { name: "Harbour" }, [], true],
  ["a bible", {}, [{}], true],
])("a folder with %s has a channel: %s", (_, members, bible, has) => {
  const file = { channel: { ...blank, ...members } } as ProjectFile;
  expect(hasChannel({ file, bible })).toBe(has);
});

test("a project file without a channel has none", () => {
  expect(hasChannel({ file: {} as ProjectFile, bible: [] })).toBe(false);
});
