import { useEffect, useMemo } from "react";
import type { Lengths } from "../../../shared/cut/sound.ts";
import type { Production, Take } from "../../../shared/records.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { createModuleStore } from "../../app/moduleStore.ts";
import { shotsOf } from "../../takes/slots.ts";

/** How long the media of an episode are, in seconds, as main measured them. */

/** What was measured since the window opened, by folder and path. */
const measured = createModuleStore<ReadonlyMap<string, number>>(new Map());

const placeOf = (root: string, path: string): string => `${root}\n${path}`;

const isLength = (sec: number | undefined): sec is number =>
  sec !== undefined && Number.isFinite(sec) && sec > 0;

/** The files whose lengths an episode rests on. */
export function episodeMediaPaths(takes: readonly Take[], production: Production): string[] {
  const made = takes.flatMap(({ kind, status, output, links }) => {
    const isHeard = kind !== "image" && status === "succeeded";
    return isHeard && output && links?.productionId === production.id ? output.path : [];
  });
  const attached = shotsOf(production).flatMap(({ attached }) =>
    attached?.kind === "video" ? attached.path : [],
  );
  return [...made, ...(production.sound?.music ? [production.sound.music] : []), ...attached];
}

/** What can't be measured is left out, and asked for again once the paths are others. */
export function useMediaLengths(root: string, paths: readonly string[]): Lengths {
  const known = measured.use();
  const list = JSON.stringify([...new Set(paths)].sort());

  useEffect(() => {
    const missing = parsed(list).filter((path) => !measured.get().has(placeOf(root, path)));
    if (missing.length > 0) void measure(root, missing);
  }, [root, list]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: what was measured since is among the known.
  return useMemo(() => knownLengths(root, parsed(list)), [root, list, known]);
}

const parsed = (list: string): string[] => JSON.parse(list);

async function measure(root: string, paths: string[]): Promise<void> {
  const read = await mivo.measure(paths).catch(() => ({}));
  // Main measures in the folder that is open.
  if (currentFolderSnapshot()?.root !== root) return;
  const lengths = Object.entries<number>(read).filter(([, sec]) => isLength(sec));
  if (lengths.length === 0) return;
  const news = lengths.map(([path, sec]) => [placeOf(root, path), sec] as const);
  measured.set(new Map([...measured.get(), ...news]));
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
