import type { Bridge } from "../../shared/bridge.ts";

declare global {
  /** Everything the window knows of the world outside it; there before the first script. */
  const mivo: Bridge<File>;
}
