/** Shows that the window's drawings have, as folders on the disk. */
import { join } from "node:path";
import { writeFolder } from "../main/store/desk.fixture.ts";
import {
  characterFile,
  generationFile,
  PROJECT_FILE,
  productionFile,
} from "../main/store/paths.ts";
import { recordText } from "../main/store/recordFiles.ts";
import { lastBoatHome } from "../renderer/takes/lastBoatHome/show.fixture.ts";
import type { ProjectView } from "../shared/folder.ts";

/** A view's records as their files, which `writeFolder` puts on the disk. */
export const filesOf = ({ file, characters, productions, generations }: ProjectView) =>
  new Map(
    [
      [PROJECT_FILE, file] as const,
      ...characters.map((one) => [characterFile(one.id), one] as const),
      ...productions.map((one) => [productionFile(one.id), one] as const),
      ...generations.map((one) => [generationFile(one.id), one] as const),
    ].map(([path, record]) => [path, recordText(record)]),
  );

/** Without the takes that are still on their way: the desk would ask about them when it quits. */
export function writeLastBoatHome(folder: string): string {
  const root = join(folder, "Last Boat Home");
  const generations = lastBoatHome.generations.filter(({ output }) => output);
  writeFolder(root, { files: filesOf({ ...lastBoatHome, generations }) });
  return root;
}
