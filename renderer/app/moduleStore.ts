import { useSyncExternalStore } from "react";

/** A value that outlives the components which show it, and that code outside of them reads and changes too. */
export interface ModuleStore<T> {
  get(): T;
  set(value: T): void;
  /** Tells every value that is set from here on, until the function that it answers is called. */
  subscribe(listener: (value: T) => void): () => void;
  /** For components: another value draws them again. */
  use(): T;
}

export function createModuleStore<T>(start: T): ModuleStore<T> {
  let value = start;
  const listeners = new Set<(value: T) => void>();

  const get = (): T => value;
  function subscribe(listener: (value: T) => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  }
  return {
    get,
    set(next) {
      value = next;
      // Over a copy, since a listener may leave while it is told.
      for (const listener of [...listeners]) listener(next);
    },
    subscribe,
    use: () => useSyncExternalStore(subscribe, get),
  };
}
