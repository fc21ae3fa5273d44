import { goesOn } from "../emitter.ts";
import type { Preventable } from "../types.ts";

/** Tells what Electron is about to do. A listener that fails prevents it too: work may depend on its answer. */
export function tellPreventable(
  event: { preventDefault(): void },
  tell: (own: Preventable) => void,
): void {
  let passes = false;
  try {
    passes = goesOn(tell);
  } finally {
    if (!passes) event.preventDefault();
  }
}
