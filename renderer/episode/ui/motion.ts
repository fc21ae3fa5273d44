import { useSyncExternalStore } from "react";

/** Whether the creator's system asks for less motion. */

const preference = () => matchMedia("(prefers-reduced-motion: reduce)");

const reducedMotion = (): boolean => preference().matches;

function subscribe(listener: () => void): () => void {
  const query = preference();
  query.addEventListener("change", listener);
  return () => query.removeEventListener("change", listener);
}

export const useReducedMotion = (): boolean => useSyncExternalStore(subscribe, reducedMotion);

/** For whatever is scrolled into view. */
export const scrollMotion = (): ScrollBehavior => (reducedMotion() ? "auto" : "smooth");
