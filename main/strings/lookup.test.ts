/*
 * Checks how `tm` fills and pluralises texts and how the language is chosen from a preference and
 * a system locale. The chosen language is state of lookup.ts that the tests share.
 */
import { afterEach, describe, expect, it } from "vitest";
import { applyLanguage, mainLanguage, resolveLanguage, tm } from "./lookup.ts";

// Without this reset, the French set by one test would carry over into the next.
afterEach(() => {
  applyLanguage("en", "en");
});

describe("tm", () => {
  it("inserts a value as it is, whatever signs it holds", () => {
    // "$&" and "$$" have a meaning in a replacement string, and "{{name}}" would be filled again
    // by a second pass.
    for (const name of ["$1.00", "$&", "$$", "<b>&", "{{name}}"]) {
      expect(tm("show.exportMessage", { name })).toBe(
        `A new folder named “${name}” will be made here.`,
      );
    }
  });

  // Zero is plural in English and singular in French, which also groups thousands with a narrow
  // no-break space.
  it.each([
    ["en", 0, "0 kept takes"],
    ["en", 1, "1 kept take"],
    ["fr", 0, "0 prise gardée"],
    ["fr", 1, "1 prise gardée"],
    ["fr", 2, "2 prises gardées"],
    ["fr", 1_000_000, "1\u202f000\u202f000 prises gardées"],
  ] as const)("takes the plural form of the language: %s, %d", (lng, count, text) => {
    expect(tm("export.kept.count", { count, lng })).toBe(text);
  });

  it("fills the count of a text that has one form only", () => {
    expect(tm("show.crewImportTooMany", { count: 1 })).toMatch(/^Mivo imports 1 crews/);
  });

  it("follows a change of language at once, and one lookup may ask for another", () => {
    expect(applyLanguage("fr", "en-GB")).toBe("fr");
    expect(mainLanguage()).toBe("fr");
    expect(tm("menu.file")).toBe("Fichier");
    expect(tm("menu.file", { lng: "en" })).toBe("File");
  });
});

// Only the part before "-" or "_" counts, in either case; an unsupported preference gives English
// even on a French system.
it.each([
  ["system", "fr-CA", "fr"],
  [undefined, "fr_FR", "fr"],
  ["system", "FR", "fr"],
  ["system", "EN_us", "en"],
  ["system", "pt-BR", "en"],
  ["en", "fr-FR", "en"],
  ["fr", "en-GB", "fr"],
  ["es", "fr-FR", "en"],
])(
  "with the preference %s on a system in %s the language is %s",
  (preference, locale, language) => {
    expect(resolveLanguage(preference, locale)).toBe(language);
  },
);
