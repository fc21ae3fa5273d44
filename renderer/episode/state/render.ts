import { useCallback, useEffect, useMemo } from "react";
import { type CutForm, cutFilePath } from "../../../shared/cut/movieFile.ts";
import type { Production, Show } from "../../../shared/records.ts";
import { finishChanges } from "../../app/changeLine.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { productionIn } from "../../takes/slots.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { moviePrint } from "../rules/renderPrint.ts";
import { createEpisodeStore, type EpisodeKey, episodeKey } from "./episodeStore.ts";
import { measureOne } from "./lengths.ts";

/** The movies that this Mac puts together of an episode: its board, and its cut. */

export interface RenderEntry {
  running: boolean;
  /** The newest movie, within the folder. It stays when a later render fails. */
  path?: string;
  durationSec?: number;
  /** Another one for each new file of the same name. */
  version: number;
  /** What the movie was made of. */
  print?: string;
  /** Why the last render failed, in the creator's words. */
  error?: string;
}

export interface RenderState extends RenderEntry {
  /** How far it is, from 0 to 1. Only what shows that is drawn again while it moves. */
  done: Progress;
  /** The movie shows the episode as it is now. Also where there is none: it counts only with a path. */
  current: boolean;
  /** Whether there is a movie has been looked up. */
  known: boolean;
  start(onError: (words: string) => void): Promise<void>;
}

export interface Progress {
  /** For components. */
  use(): number;
}

/** `EpisodeData` is one. */
export interface RenderedEpisode {
  key: EpisodeKey;
  show: Show;
  production: Production;
}

/** Of a movie that main does not vouch for. No fingerprint reads so. */
const UNKNOWN = "unknown";

const NONE: RenderEntry = { running: false, version: 0 };
const renders = { board: createEpisodeStore(NONE), cut: createEpisodeStore(NONE) };
const progress = { board: createEpisodeStore(0), cut: createEpisodeStore(0) };

export const renderNow = (episode: EpisodeKey, form: CutForm): RenderEntry =>
  renders[form].get(episode);
export const progressNow = (episode: EpisodeKey, form: CutForm): number =>
  progress[form].get(episode);

/** What a movie made now would show, by the folder's records; none where another folder is open. */
function printNow({ key, production: { id } }: RenderedEpisode, form: CutForm): string | undefined {
  const view = currentFolderSnapshot();
  const production = view && episodeKey(view, id) === key ? productionIn(view, id) : undefined;
  return production && view?.file.show && moviePrint(view.file.show, production, form);
}

/* Finding what is there already */

let search: Promise<unknown> = Promise.resolve();
const searched = new Set<string>();
const known = { board: createEpisodeStore(false), cut: createEpisodeStore(false) };

/** One after the other: main reads whole files to tell whether a movie is current, and a show page asks for many. */
function find(episode: RenderedEpisode, form: CutForm): void {
  const movie = `${episode.key}\n${form}`;
  if (renders[form].has(episode.key) || searched.has(movie)) return;
  searched.add(movie);
  search = search
    .then(() => findMovie(episode, form))
    .catch(() => {})
    .finally(() => {
      searched.delete(movie);
      known[form].set(episode.key, true);
    });
}

async function findMovie(episode: RenderedEpisode, form: CutForm): Promise<void> {
  const { id } = episode.production;
  const print = printNow(episode, form);
  if (print === undefined) return;
  const path = cutFilePath(id, form);
  const durationSec = await measureOne(path);
  if (durationSec === undefined || printNow(episode, form) === undefined) return;
  const isCurrent = await mivo.renderCurrent(id, form).catch(() => false);
  const entry = renders[form].get(episode.key);
  if (entry.path !== undefined || printNow(episode, form) === undefined) return;
  renders[form].set(episode.key, {
    ...entry,
    path,
    durationSec,
    version: Date.now(),
    print: isCurrent ? print : UNKNOWN,
  });
}

/* Rendering */

/** Once at a time. */
export async function render(
  episode: RenderedEpisode,
  form: CutForm,
  onError: (words: string) => void,
): Promise<void> {
  const { key, production } = episode;
  const store = renders[form];
  const { running, error: _, ...before } = store.get(key);
  if (running) return;
  const change = (members: Partial<RenderEntry>): void =>
    store.set(key, { ...store.get(key), ...members });

  progress[form].set(key, 0);
  store.set(key, { ...before, running: true });
  // Whatever is changed from here on is not in the movie.
  const print = (await finishChanges()) ? printNow(episode, form) : undefined;
  if (print === undefined) return change({ running: false });
  const stopFollowing = mivo.onCut(({ root, productionId, which, done }) => {
    if (episodeKey({ root }, productionId) !== key || which !== form) return;
    progress[form].set(key, Math.max(0, Math.min(done, 1)));
  });
  try {
    const { path, durationSec } = await mivo.renderCut(production.id, form);
    change({ running: false, path, durationSec, version: Date.now(), print });
  } catch (failure) {
    const error = bridgeErrorText(failure);
    change({ running: false, error });
    onError(error);
  } finally {
    stopFollowing();
  }
}

export function useRender({ key, show, production }: RenderedEpisode, form: CutForm): RenderState {
  const entry = renders[form].use(key);
  const isLookedUp = known[form].use(key);
  const print = useMemo(() => moviePrint(show, production, form), [show, production, form]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is looked for once, whatever changes in the episode.
  useEffect(() => find({ key, show, production }, form), [key, form]);
  const done = useMemo(() => ({ use: () => progress[form].use(key) }), [key, form]);
  const start = useCallback(
    (onError: (words: string) => void) => render({ key, show, production }, form, onError),
    [key, show, production, form],
  );
  const current = entry.print === undefined || entry.print === print;
  return useMemo(
    () => ({ ...entry, current, start, done, known: isLookedUp || entry !== NONE }),
    [entry, current, start, done, isLookedUp],
  );
}
