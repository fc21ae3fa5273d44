import { createModuleStore, type ModuleStore } from "./moduleStore.ts";
import { pageStore } from "./pageStore.ts";

/**
 * What the creator has written and not yet saved or sent. The page's own store has it at once, for a page that crashes
 * or is loaded again; main has it soon after, for every other end.
 */

/** What a power cut may take. */
const KEPT_WITHIN_MS = 1000;

/** By its name, what main may not hold yet. */
const unkept = new Map<string, string>();
/** What main was told last. A text that is left within the second never goes out. */
const told = new Map<string, string>();
let timer: ReturnType<typeof setTimeout> | undefined;

function keepSoon(name: string, words: string): void {
  unkept.set(name, words);
  timer ??= setTimeout(keepNow, KEPT_WITHIN_MS);
}

/**
 * Until main holds all of it. What main could not write goes out again with the next words: then the answer tells why it
 * could not.
 */
export async function keepNow(): Promise<unknown> {
  clearTimeout(timer);
  timer = undefined;
  const news = [...unkept].filter(([name, words]) => told.get(name) !== words);
  unkept.clear();
  const failures: unknown[] = [];
  const keep = async ([name, words]: (typeof news)[number]): Promise<void> => {
    told.set(name, words);
    try {
      await mivo.keepWords(name, words);
    } catch (error) {
      failures.push(error);
      if (told.get(name) !== words) return;
      told.delete(name);
      if (!unkept.has(name)) unkept.set(name, words);
    }
  };
  await Promise.all(news.map(keep));
  return failures[0];
}

/** A store of plain JSON that outlives the page and the desk. Another version of the window may have written it. */
export function createKeptStore<T>(name: string, start: T): ModuleStore<T> {
  const key = `mivo.${name}`;
  const store = createModuleStore(start);
  try {
    const words = pageStore()?.getItem(key) ?? mivo.boot.words[name];
    if (words !== undefined) {
      store.set(JSON.parse(words));
      // The page before this one may have ended before it could tell main.
      keepSoon(name, words);
    }
    told.set(name, mivo.boot.words[name] ?? JSON.stringify(start));
  } catch {
    // Then there is nothing to go on from.
  }
  store.subscribe((value) => {
    const words = JSON.stringify(value);
    keepSoon(name, words);
    try {
      pageStore()?.setItem(key, words);
    } catch {
      // There is no room for it. What stands there is older than what main has.
      pageStore()?.removeItem(key);
    }
  });
  return store;
}
