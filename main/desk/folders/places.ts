import { existsSync, realpathSync } from "node:fs";
import { join } from "node:path";
import type { Paths } from "../../shell/types.ts";
import { below } from "../../store/within.ts";

/** Where shows lie when the creator names no place, and which places a desk may open. */
export interface Places {
  home: string;
  /** New shows and the copies of samples go there. */
  mivoHome: string;
  /** Where file dialogs start. */
  sheetPath(): string;
  /** A path as the creator reads it. */
  shown(path: string): string;
  /** Whether this desk may open a show that lies there. */
  allows(root: string): boolean;
}

export function createPlaces(paths: Paths, standIn: boolean): Places {
  const { home, userData, temp } = paths;
  const mivoHome = join(standIn ? userData : home, "Mivo");
  return {
    home,
    mivoHome,
    sheetPath: () => (existsSync(mivoHome) ? mivoHome : home),
    shown: (path) => (path === home || below(path, home) ? `~${path.slice(home.length)}` : path),
    // What stand-in services charge must never stand among a show's real costs.
    allows: (root) =>
      !standIn || [userData, temp].some((place) => below(realpathSync(root), realpathSync(place))),
  };
}
