/*
 * Checks the updater's status line against a table that runs in the order of its rules, then the
 * end of a French date. Rows with two conditions show which one wins: `installing` with a
 * `downloaded` version must read as restarting, not as ready.
 */
import { expect, test } from "vitest";
import type { UpdateState } from "../../shared/updates.ts";
import { fakeBridge } from "../app/bridge.fixture.ts";
import { applyWindowLanguage, translate } from "../app/words.ts";
import { updateStatusWords } from "./updateWords.ts";

const usual = await fakeBridge().mivo.updateState();
/**
 * With no check made and none under way, `updateStatusWords` falls through to its last line, where
 * `auto` alone decides.
 */
const fresh = { outcome: "idle", checkedAt: null } as const;

/** Each rule holds over those below it. */
test.each<[Partial<UpdateState>, RegExp]>([
  [{ mode: "development", installing: true }, /^A development build never/],
  [{ mode: "local", downloaded: "1.5.0" }, /^This build was packaged for this Mac only/],
  [{ mode: "no-feed" }, /no update server yet/],
  [{ mode: "misplaced" }, /^Mivo can’t update itself from where it is/],
  [{ installing: true, downloaded: "1.5.0" }, /^Restarting to update/],
  [{ downloaded: "1.5.0", outcome: "checking" }, /^Version 1\.5\.0 is ready/],
  [{ outcome: "checking" }, /^Checking/],
  [{ outcome: "downloading", available: "1.5.0" }, /^Downloading version 1\.5\.0/],
  [{ outcome: "error" }, /could not reach its update server/],
  [{ checkedAt: new Date().toISOString() }, /^Up to date · checked now/],
  [fresh, /^Not checked yet/],
  [{ ...fresh, auto: false }, /^Automatic checks are off/],
])("%j", (members, words) => {
  expect(updateStatusWords({ ...usual, ...members }, translate)).toMatch(words);
});

test("a check of an earlier month ends with one dot", async () => {
  await applyWindowLanguage("fr");
  // French shortens January to "janv.", and a second dot from the sentence around it would fail
  // the pattern.
  const state = { ...usual, checkedAt: "2026-01-13T12:00:00Z" };
  expect(updateStatusWords(state, translate)).toMatch(/13 janv\.$/);
  await applyWindowLanguage("en");
});
