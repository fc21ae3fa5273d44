import { lstatSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { isMediaFile } from "../../store/paths.ts";
import type { ProjectStore } from "../../store/store.ts";

/**
 * What was made while its show's folder was renamed, and not opened by its new name, lies where that was. Brought into
 * the folder, it lands from there.
 */
export function bringOutputs(store: ProjectStore, formerRoot: string): void {
  const { generations } = store.state();
  const lacking = generations.filter(({ output, status }) => !output && status !== "failed");
  const ids = new Set(lacking.map(({ id }) => id));
  const lab = join(formerRoot, "media", "lab");
  const isOutput = (name: string): boolean =>
    ids.has(name.slice(0, name.indexOf("."))) && isMediaFile(name);
  for (const name of ids.size > 0 ? filesIn(lab).filter(isOutput) : []) {
    if (!store.hasMedia(`media/lab/${name}`)) {
      store.writeMedia("lab", name, readFileSync(join(lab, name)));
    }
  }
}

/** Another show may have the name by now, and hold whatever its sender put there. */
function filesIn(folder: string): string[] {
  try {
    return readdirSync(folder).filter((name) => lstatSync(join(folder, name)).isFile());
  } catch {
    return [];
  }
}
