import { useEffect, useMemo } from "react";
import type { Lengths } from "../../../shared/cut/sound.ts";
import type { Production, Take } from "../../../shared/records.ts";
import { own } from "../../../shared/values.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { createModuleStore } from "../../app/moduleStore.ts";
import { shotsOf } from "../../takes/slots.ts";

/** How long the media of an episode are, in seconds, as main measured them. */

/** What main has told since the window opened, by folder and path: nothing of what it can't measure. */
const measured = createModuleStore<ReadonlyMap<string, number | undefined>>(new Map());

const placeOf = (root: string, path: string): string => `${root}\n${path}`;

const isLength = (sec: number | undefined): sec is number =>
  sec !== undefined && Number.isFinite(sec) && sec > 0;

/** The files whose lengths an episode rests on. */
export function episodeMediaPaths(takes: readonly Take[], production: Production): string[] {
  const shots = shotsOf(production);
  const chosen = new Set(shots.flatMap(({ read, selectedTake }) => [read, selectedTake]));
  const made = takes.flatMap(({ id, kind, status, output, links }) => {
    const isHeard = kind !== "image" && status === "succeeded";
    const isPlayed = links?.productionId === production.id || chosen.has(id);
    return isHeard && output && isPlayed ? output.path : [];
  });
  const attached = shots.flatMap(({ attached }) =>
    attached?.kind === "video" ? attached.path : [],
  );
  return [...made, ...(production.sound?.music ? [production.sound.music] : []), ...attached];
}

/** Where main could not look, as in a folder that is away, it is asked again after this. */
const AGAIN_MS = 3000;

/** What can't be measured is left out, and asked for again once the paths are others. */
export function useMediaLengths(root: string, paths: readonly string[]): Lengths {
  const known = measured.use();
  const list = JSON.stringify([...new Set(paths)].sort());

  useEffect(() => {
    const missing = parsed(list).filter((path) => !measured.get().get(placeOf(root, path)));
    if (missing.length === 0) return;
    let again: ReturnType<typeof setTimeout> | undefined;
    let isLeft = false;
    async function look(): Promise<void> {
      const isTold = await measure(root, missing);
      if (!isTold && !isLeft) again = setTimeout(look, AGAIN_MS);
    }
    void look();
    return () => {
      isLeft = true;
      clearTimeout(again);
    };
  }, [root, list]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: what was measured since is among the known.
  return useMemo(() => knownLengths(root, parsed(list)), [root, list, known]);
}

const parsed = (list: string): string[] => JSON.parse(list);

/** Whether main has answered, also for files that it can't measure: nothing waits for those. */
async function measure(root: string, paths: string[]): Promise<boolean> {
  const read = await mivo.measure(paths).catch(() => undefined);
  // Main measures in the folder that is open.
  if (!read || currentFolderSnapshot()?.root !== root) return false;
  const news = paths.map((path) => {
    const sec = own(read, path);
    return [placeOf(root, path), isLength(sec) ? sec : undefined] as const;
  });
  measured.set(new Map([...measured.get(), ...news]));
  return true;
}

/** Whether main has told all that it can of these lengths. */
export function useAreMeasured(root: string, paths: readonly string[]): boolean {
  const known = measured.use();
  return paths.every((path) => known.has(placeOf(root, path)));
}

/** As the file is now. */
export async function measureOne(path: string): Promise<number | undefined> {
  const read: Record<string, number> = await mivo.measure([path]).catch(() => ({}));
  return isLength(read[path]) ? read[path] : undefined;
}

/** The lengths that are known, for code outside the components. */
export const knownLengths = (root: string, paths: readonly string[]): Lengths =>
  Object.fromEntries(
    paths.flatMap((path) => {
      const sec = measured.get().get(placeOf(root, path));
      return sec === undefined ? [] : [[path, sec]];
    }),
  );
