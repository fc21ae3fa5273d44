import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { createKeptWords } from "./keptWords.ts";

function profile(): string {
  const folder = mkdtempSync(join(tmpdir(), "mivo-words-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

test("the next desk has the newest words of each name, and nobody else reads them", () => {
  const folder = profile();
  const words = createKeptWords(folder);
  expect(words.read()).toEqual({});
  words.keep("notes", "A gull");
  words.keep("newShow", "A ferry");
  words.keep("notes", "A gull cries");
  expect(createKeptWords(folder).read()).toEqual({ notes: "A gull cries", newShow: "A ferry" });
  const [file = "", ...others] = readdirSync(folder);
  expect(others).toEqual([]);
  expect(statSync(join(folder, file)).mode & 0o077).toBe(0);
});

test.each([
  ["[1", {}],
  ["null", {}],
  ['{"notes":4,"newShow":"A ferry"}', { newShow: "A ferry" }],
])("a file that holds %s keeps no window from opening", (text, read) => {
  const folder = profile();
  writeFileSync(join(folder, "words.json"), text);
  const words = createKeptWords(folder);
  expect(words.read()).toEqual(read);
  words.keep("notes", "A gull");
  expect(JSON.parse(readFileSync(join(folder, "words.json"), "utf8"))).toMatchObject({
    notes: "A gull",
  });
});
