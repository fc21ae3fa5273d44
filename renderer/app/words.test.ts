/*
 * Checks how the window's words follow the chosen language: when a switch takes effect, which of
 * two choices holds, and how plurals, numbers and names come out. English is there from the start,
 * while French has to be loaded first, so most tests await `applyWindowLanguage`. The language in
 * force is module state, which is put back after each test.
 */
import { afterEach, expect, it, vi } from "vitest";
import {
  applyWindowLanguage,
  currentLanguage,
  isWordKey,
  partsAroundShot,
  translate,
} from "./words.ts";

afterEach(async () => {
  vi.unstubAllGlobals();
  await applyWindowLanguage("en");
});

it("words things in French once French is there, and in English again at once", async () => {
  const switching = applyWindowLanguage("fr");
  // Until the words have come, language and text both stay English, so the two never disagree.
  expect([currentLanguage(), translate("common:actions.cancel")]).toEqual(["en", "Cancel"]);
  await switching;
  expect([currentLanguage(), translate("common:actions.cancel")]).toEqual(["fr", "Annuler"]);
  await applyWindowLanguage("en");
  expect(translate("common:actions.cancel")).toBe("Cancel");
});

it("follows the last choice, though an earlier one comes in later", async () => {
  const french = applyWindowLanguage("fr");
  // English needs no loading and is done first; French arriving afterwards must not replace it.
  await Promise.all([french, applyWindowLanguage("en")]);
  expect(currentLanguage()).toBe("en");
});

it("tells the page its language, also when that is the one in force", async () => {
  const documentElement = { lang: "" };
  vi.stubGlobal("document", { documentElement });
  await applyWindowLanguage("en");
  expect(documentElement.lang).toBe("en");
  await applyWindowLanguage("fr");
  expect(documentElement.lang).toBe("fr");
});

it("stays in English, and says so, where French can't be fetched", async () => {
  // The failing locale is seen only by modules loaded after this, so `words.ts` is imported afresh
  // below and not taken from the top.
  vi.resetModules();
  vi.doMock("../locales/fr.ts", () => {
    throw new Error("Failed to fetch");
  });
  const words = await import("./words.ts");
  await words.applyWindowLanguage("fr");
  expect([words.currentLanguage(), words.translate("common:kind.music")]).toEqual(["en", "Music"]);
  vi.doUnmock("../locales/fr.ts");
});

it("chooses a plural by the language, also where no text names the count, and groups its digits", async () => {
  const clips = () => [0, 1, 2].map((count) => translate("show:page.episodes", { count }));
  expect(clips()).toEqual(["0 episodes", "1 episode", "2 episodes"]);
  // This text names no count, yet `count: 1` still chooses its singular form.
  expect(translate("show:crewAdjust.scope.next", { n: 2, last: 1, count: 1 })).toMatch(
    /Episode 1 keeps/,
  );
  expect(translate("show:new.words", { count: 12526 })).toBe("12,526 words");
  await applyWindowLanguage("fr");
  // French counts zero as singular, English as plural.
  expect(clips()).toEqual(["0 épisode", "1 épisode", "2 épisodes"]);
  expect(translate("show:new.words", { count: 12526 })).toBe("12\u202f526 mots");
});

it("knows which codes it has words for", () => {
  // `constructor` and `toString` exist on every plain object, so a lookup that reached inherited
  // members would wrongly accept them.
  const codes = ["not_connected", "constructor", "toString", "recorded.length", ""];
  expect(codes.filter((code) => isWordKey(`common:takeError.${code}`))).toEqual(["not_connected"]);
});

it("keeps a name a name, though it looks like a tag", async () => {
  // Were the name put in before the text is split or filled, its tag would end the shot's part
  // early and its `{{n}}` would become 3.
  const name = "</shot>{{n}}";
  expect(partsAroundShot("episode:watch.mouth", { n: 3, name })).toEqual([
    "",
    "Shot 3",
    ` — ${name}’s mouth showed during their line`,
  ]);
  await applyWindowLanguage("fr");
  expect(partsAroundShot("episode:watch.changed", { n: 3 }).slice(0, 2)).toEqual(["Le ", "plan 3"]);
});

// The type checker does the work here: an expected error that no longer occurs is itself an error.
// At run time the calls only have to get through without throwing.
it("takes no key that there is not, and every value that a text asks for", () => {
  // @ts-expect-error: no such key
  translate("common:actions.cancelled", {});
  // @ts-expect-error: it asks for a name
  translate("show:crewAdjust.title", {});
  // @ts-expect-error: its shot is to be pressed
  translate("episode:watch.mouth", { n: 1, name: "" });
});
