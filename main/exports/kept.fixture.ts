import type { Take } from "../../shared/records.ts";
import { type Folder, series, take } from "../store/commands/commands.fixture.ts";
import { generationFile, PROJECT_FILE } from "../store/paths.ts";

/** A folder of an earlier Mivo: an episode, no show, and the takes that the creator kept. */
export function earlierFolder(...kept: Partial<Take>[]): Folder {
  const folder = series();
  const { show: _none, ...file } = folder.file();
  folder.put(PROJECT_FILE, file);
  kept.forEach((members, i) => {
    const one = take(`gen_kept${i + 1}`, { verdict: "kept", ...members });
    folder.put(generationFile(one.id), one);
  });
  return folder;
}
