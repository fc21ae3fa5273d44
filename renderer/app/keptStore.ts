import { createModuleStore, type ModuleStore } from "./moduleStore.ts";
import { pageStore } from "./pageStore.ts";

/** A store of plain JSON that outlives a reload of the page too, as after a crash. */
export function createKeptStore<T>(name: string, start: T): ModuleStore<T> {
  const key = `mivo.${name}`;
  const store = createModuleStore(kept<T>(key) ?? start);
  store.subscribe((value) => {
    try {
      pageStore()?.setItem(key, JSON.stringify(value));
    } catch {
      // Then it lasts as long as the page.
    }
  });
  return store;
}

/** Nobody else writes there, and no other version of the window reads it. */
function kept<T>(key: string): T | undefined {
  try {
    return JSON.parse(pageStore()?.getItem(key) ?? "");
  } catch {
    return undefined;
  }
}
