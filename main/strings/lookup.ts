/** The words that the main process itself shows or writes, in the desk's language. */
import type { Language } from "../../shared/bridge.ts";
import { type Filled, type KeyOf, type ValuesOf, wordsIn } from "../../shared/lookup.ts";
import { enMain } from "./en.ts";
import { frMain } from "./fr.ts";

const TABLES = { en: enMain, fr: frMain };

let language: Language = "en";

/** The language that `tm` words things in. */
export const mainLanguage = () => language;

/** Switches to the language of the settings, or of the system where they leave it to it. */
export function applyLanguage(preference: string | undefined, systemLocale: string): Language {
  language = resolveLanguage(preference, systemLocale);
  return language;
}

export function resolveLanguage(preference: string | undefined, systemLocale: string): Language {
  const wanted =
    preference === undefined || preference === "system"
      ? systemLocale.toLowerCase().split(/[-_]/)[0]
      : preference;
  return wanted === "fr" ? "fr" : "en";
}

type Key = KeyOf<typeof enMain>;
type Options<K extends Key> = Filled<ValuesOf<typeof enMain, K> & { lng?: Language }>;

/**
 * The text of a key with its placeholders filled. Callers look it up each time they word something,
 * so that a change of language shows at once.
 */
export function tm<K extends Key>(key: K, ...options: Options<K>): string;
export function tm(
  key: string,
  options: { lng?: Language; count?: number; [name: string]: string | number | undefined } = {},
): string {
  const { lng = language } = options;
  return wordsIn(TABLES[lng], lng, key, options);
}

export type Translate = typeof tm;
