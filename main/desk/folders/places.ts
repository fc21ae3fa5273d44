import { existsSync, realpathSync } from "node:fs";
import { join } from "node:path";
import type { Paths } from "../../shell/types.ts";
import { below } from "../../store/within.ts";

/** Where shows lie when the creator names no place, and which places a desk may open. */
export interface Places {
  /** New shows and the copies of samples go there. */
  mivoHome: string;
  /** Where file dialogs start. */
  sheetPath(): string;
  /** Whether a show that lies there is one that this desk may open. */
  allows(root: string): boolean;
}

export function createPlaces(paths: Paths, standIn: boolean): Places {
  const mivoHome = join(standIn ? paths.userData : paths.home, "Mivo");
  const sheetPath = () => (existsSync(mivoHome) ? mivoHome : paths.home);
  return {
    mivoHome,
    sheetPath,
    // What stand-in services charge must never stand among a show's real costs.
    allows: (root) =>
      !standIn ||
      [paths.userData, paths.temp].some((place) => below(realpathSync(root), realpathSync(place))),
  };
}
