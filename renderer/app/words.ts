/**
 * The window's words, in the language of the desk. English is there from the first frame on; French
 * is fetched when it is first asked for.
 */
import { createContext, useContext } from "react";
import type { Language } from "../../shared/bridge.ts";
import {
  type Filled,
  fill,
  type KeyOf,
  type Table,
  type Translation,
  textAt,
  type ValuesOf,
  wordsIn,
} from "../../shared/lookup.ts";
import { en, film } from "../locales/en.ts";
import { createModuleStore } from "./moduleStore.ts";

type Tables = typeof en;
type Watch = Tables["episode"]["watch"];

/** The texts that name a shot to go to, between tags. */
type ShotKey = {
  [Name in keyof Watch]: Watch[Name] extends `${string}<shot>${string}`
    ? `episode:watch.${Name}`
    : never;
}[keyof Watch];

type Qualified<Path> = Path extends `${infer Namespace}.${infer Rest}`
  ? `${Namespace}:${Rest}`
  : never;
type PathOf<Key> = Key extends `${infer Namespace}:${infer Rest}` ? `${Namespace}.${Rest}` : never;

/** `namespace:group.key` */
export type WordKey = Exclude<Qualified<KeyOf<Tables>>, ShotKey>;

/** Whether there is a text for a code that came from elsewhere. */
export const isWordKey = <Key extends string>(key: Key): key is Key & WordKey =>
  (textAt(en, key) ?? textAt(en, `${key}_other`)) !== undefined;

export type Translate = <Key extends WordKey>(
  key: Key,
  ...values: Filled<ValuesOf<Tables, PathOf<Key>>>
) => string;

interface Words {
  readonly language: Language;
  readonly tables: Translation<Tables>;
  readonly translate: Translate;
  readonly ofFilm: Translate;
}

/** The table with other texts in some places. */
const withTexts = (table: Table, others: Table): Table => ({
  ...table,
  ...Object.fromEntries(
    Object.entries(others).map(([name, other]) => {
      const group = table[name];
      const isGroup = typeof group === "object" && typeof other === "object";
      return [name, isGroup ? withTexts(group, other) : other];
    }),
  ),
});

function wordsOf(
  language: Language,
  tables: Translation<Tables>,
  inFilm: Translation<typeof film>,
): Words {
  const from =
    (table: Table): Translate =>
    (key, ...[values]) =>
      wordsIn(table, language, key, values);
  return { language, tables, translate: from(tables), ofFilm: from(withTexts(tables, inFilm)) };
}

const english = wordsOf("en", en, film);
let french: Words | undefined;
const words = createModuleStore(english);
let asked: Language = "en";

export const currentLanguage = (): Language => words.get().language;

/** Words something outside the page's drawing, in the language of this moment. */
export const translate: Translate = (key, ...values) => words.get().translate(key, ...values);

/** Whether what is drawn within is about a film, which would be called an episode otherwise. */
export const AboutFilm = createContext(false);

/** For what is drawn: another language draws it again. */
export function useWords(): Translate {
  const { translate, ofFilm } = words.use();
  return useContext(AboutFilm) ? ofFilm : translate;
}

/** For what shows amounts or dates, and no words. */
export const useLanguage = (): Language => words.use().language;

/** The window stays as it is until French is there, and in English where it can't be fetched. */
export async function applyWindowLanguage(language: Language): Promise<void> {
  asked = language;
  const next = await wordsFor(language);
  // Another choice may have been made meanwhile.
  if (asked !== language) return;
  if (typeof document !== "undefined") document.documentElement.lang = next.language;
  words.set(next);
}

async function wordsFor(language: Language): Promise<Words> {
  if (language === "en") return english;
  try {
    const { film, fr } = await import("../locales/fr.ts");
    french ??= wordsOf("fr", fr, film);
    return french;
  } catch {
    return english;
  }
}

/**
 * A text that names a shot, in three parts: before the shot, the shot, after it. It is split before
 * it is filled, so that a name that looks like a tag stays a name.
 */
export function partsAroundShot<Key extends ShotKey>(
  key: Key,
  values: ValuesOf<Tables, PathOf<Key>>,
): [before: string, shot: string, after: string] {
  const parts = (textAt(words.get().tables, key) ?? key).split(/<\/?shot>/);
  const [before = "", shot = "", after = ""] = parts.map((part) => fill(part, values));
  return [before, shot, after];
}
