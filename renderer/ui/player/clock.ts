import { createModuleStore, type ModuleStore } from "../../app/moduleStore.ts";

/** A film's present time in seconds. Only what shows the time is drawn again as it runs. */
export type Clock = ModuleStore<number>;

export function createClockStore(): Clock {
  const store = createModuleStore(0);
  return {
    ...store,
    set(sec) {
      if (sec !== store.get()) store.set(sec);
    },
  };
}
