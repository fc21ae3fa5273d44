/*
 * Checks that the music words offered in English and in French are understood by the code that
 * reads cues for the cut. The words are stored in a scene as text, so a new translation could
 * silently stop working as a cue without this test.
 */
import { expect, test } from "vitest";
import { comesBack, cueOf, cutsOut } from "../../shared/cut/cues.ts";
import { en } from "./en.ts";
import { fr } from "./fr.ts";

test.each([
  ["English", en.episode.script.musicSay],
  ["French", fr.episode.script.musicSay],
])("the cut understands the %s words that a press stores in a scene's music", (_, say) => {
  // The word for no music must give no cue at all, while the other two must each be recognised by
  // their own reader.
  expect([cueOf(say.none), cutsOut(say.out), comesBack(say.back)]).toEqual([undefined, true, true]);
  // The readers must not overlap either: a word that passed both would stop the music and bring it
  // back.
  expect([cutsOut(say.back), comesBack(say.out)]).toEqual([false, false]);
});
