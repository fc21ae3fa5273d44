import type { Emits, Preventable } from "./types.ts";

type Listener<Args extends unknown[]> = (...args: Args) => void;

/** The listeners of one object's events, told in the order in which they came. */
export class Emitter<Events extends { [E in keyof Events]: unknown[] }> implements Emits<Events> {
  readonly #listeners: { [E in keyof Events]?: Set<Listener<Events[E]>> } = {};

  on<E extends keyof Events>(event: E, listener: Listener<Events[E]>): () => void {
    // A listener given twice is told twice, and removed once for each.
    const own: Listener<Events[E]> = (...args) => listener(...args);
    const listeners = this.#listeners[event] ?? new Set<Listener<Events[E]>>();
    this.#listeners[event] = listeners.add(own);
    return () => void listeners.delete(own);
  }

  emit<E extends keyof Events>(event: E, ...args: Events[E]): void {
    for (const listener of [...(this.#listeners[event] ?? [])]) listener(...args);
  }
}

/** Tells a preventable event; true when no listener prevented it. */
export function goesOn(tell: (event: Preventable) => void): boolean {
  let prevented = false;
  tell({
    prevent: () => {
      prevented = true;
    },
  });
  return !prevented;
}
