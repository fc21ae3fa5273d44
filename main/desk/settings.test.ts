/*
 * Checks the settings at two levels: the parsing of plain text, where bad members fall back one by
 * one, and saving through a real file in a temporary profile. The later tests go through
 * `settingsOf`, which writes the starting file.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { createSettings, launchLocale, parseSettings, SETTINGS_FILE } from "./settings.ts";

const show = (root: string, name = root) => ({
  root,
  name,
  tagline: "",
  openedAt: "2026-01-01T00:00:00.000Z",
});

// Each row names only the members that differ from the defaults. A wrong type counts as not set:
// `"yes"` leaves `previews` false, and `last: 4` leaves no `last`.
test.each([
  ['{"language":"fr","hideAccount":true,"previews":"yes"}', { language: "fr", hideAccount: true }],
  ['{"language":"constructor"}', {}],
  [
    JSON.stringify({ recent: [show("/a"), { root: "/b" }, null], last: 4 }),
    { recent: [show("/a")] },
  ],
  ["null", {}],
  ["[1", {}],
  ["", {}],
])("the settings %s", (text, set) => {
  const unset = { recent: [], language: "system", hideAccount: false, previews: false };
  expect(parseSettings(text)).toEqual({ ...unset, ...set });
});

test.each([
  ['{"language":"fr"}', "fr"],
  ['{"language":"en"}', "en-US"],
  ['{"language":"system"}', undefined],
  ["null", undefined],
  ["", undefined],
])("the settings %s start the shell in %s", (settings, locale) => {
  expect(launchLocale(settings)).toBe(locale);
});

function settingsOf(members: object) {
  const profile = mkdtempSync(join(tmpdir(), "mivo-settings-"));
  onTestFinished(() => rmSync(profile, { recursive: true, force: true }));
  const file = join(profile, SETTINGS_FILE);
  writeFileSync(file, JSON.stringify(members));
  const written = () => JSON.parse(readFileSync(file, "utf8"));
  return { settings: createSettings(profile), written };
}

test("a change leaves every other member, also those of another version", () => {
  const { settings, written } = settingsOf({ language: "fr", last: "/a", fromLater: [1] });
  // `last` is given as undefined, which replaces `/a` in the merge and is then left out by
  // `JSON.stringify`.
  settings.save({ previews: true, last: undefined });
  expect(written()).toEqual({ language: "fr", fromLater: [1], previews: true });
});

test("the last eight folders are kept, the newest first, each once", () => {
  const { settings } = settingsOf({});
  // After the first nine openings the list runs from 9 down to 2, as 1 fell off at the limit of
  // eight. Opening 3 again moves it to the front and pushes nobody out.
  for (const n of [1, 2, 3, 4, 5, 6, 7, 8, 9, 3]) settings.opened(show(`/${n}`, `Show ${n}`));
  const { recent, last } = settings.read();
  expect(recent.map(({ root }) => root).join()).toBe("/3,/9,/8,/7,/6,/5,/4,/2");
  expect(last).toBe("/3");
});
