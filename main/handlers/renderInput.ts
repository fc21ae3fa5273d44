import { join, relative } from "node:path";
import { showFor } from "../../shared/crews/copies.ts";
import { cardOf } from "../../shared/cut/crew.ts";
import { type CutForm, cutFilePath } from "../../shared/cut/movieFile.ts";
import type { Production, Shot, Take } from "../../shared/records.ts";
import { playedFiles, type RenderSpec } from "../../shared/renderSpec.ts";
import { takeOf } from "../../shared/takes/landed.ts";
import { filmCard } from "../cut/card.ts";
import type { Measure } from "../cut/measure.ts";
import { showPath } from "../cut/showPath.ts";
import { type RenderInput, renderSpec } from "../cut/timeline.ts";
import type { ProjectStore } from "../store/store.ts";
import { tm } from "../strings/lookup.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { productionOf } from "./productionOf.ts";

/** Gathers what an episode's movie is made from, as its folder holds it now. */

export type ReadInput = (
  store: ProjectStore,
  productionId: string,
  which: CutForm,
  options?: { card?: boolean },
) => Promise<RenderInput>;

const filesOfShot = (
  { picture, read, selectedTake, attached }: Shot,
  takes: readonly Take[],
): string[] =>
  [
    ...[picture, read, selectedTake].map((id) => takeOf(takes, id)?.output?.path),
    attached?.path,
  ].flatMap((path) => path || []);

/** The files that an episode may play, as the folder names them. */
const mediaOf = ({ sequences, sound }: Production, takes: readonly Take[]): string[] => [
  ...sequences.flatMap(({ shots }) => shots.flatMap((shot) => filesOfShot(shot, takes))),
  ...(sound?.music ? [sound.music] : []),
];

export function createReadInput(
  { catalog }: Pick<ShowHandlerDeps, "catalog">,
  measure: Measure,
): ReadInput {
  return async (store, productionId, which, { card = true } = {}) => {
    const { state, production, show: ofFolder } = productionOf(store, productionId);
    const { root } = store;
    const { generations, characters } = state;
    const show = showFor(ofFolder, production);
    const closing = card && which === "cut" ? cardOf(show) : undefined;
    const made = { show, production, generations };
    return {
      ...made,
      characters,
      root,
      durations: await measure(root, mediaOf(production, generations)),
      out: join(root, cutFilePath(productionId, which)),
      ...(closing && {
        card: filmCard(
          { ...made, drafts: store.drafts(), catalog: catalog() },
          closing.durationSec,
        ),
      }),
    };
  };
}

/** Which of a movie's files must be there. */
export type NeededFiles = (spec: RenderSpec) => ReadonlySet<string>;

/**
 * Fails, in the creator's words, where a file that the movie would play gives no length. The movie would be made
 * without it: a shot without its clip, a line that nobody says.
 */
function requireMedia(input: RenderInput, which: CutForm, neededFiles: NeededFiles): void {
  const { root, production, generations, durations } = input;
  const lost = mediaOf(production, generations).filter((path) => !Object.hasOwn(durations, path));
  if (lost.length === 0) return;
  const found = { ...durations, ...Object.fromEntries(lost.map((path) => [path, 1])) };
  const needed = neededFiles(renderSpec({ ...input, durations: found }, which));
  const file = lost.find((path) => needed.has(join(root, path)));
  if (file === undefined) return;
  const shots = production.sequences.flatMap((sequence) => sequence.shots);
  const n = 1 + shots.findIndex((shot) => filesOfShot(shot, generations).includes(file));
  throw new Error(
    n > 0 ? tm("show.shotFileGone", { n, file }) : tm("show.musicFileGone", { file }),
  );
}

/** What the cut renderer is given. Fails where a file that it names leads out of the folder, or is needed and missing. */
export function specOf(
  input: RenderInput,
  which: CutForm,
  neededFiles: NeededFiles = playedFiles,
): RenderSpec {
  const spec = renderSpec(input, which);
  for (const file of playedFiles(spec)) showPath(input.root, relative(input.root, file), true);
  requireMedia(input, which, neededFiles);
  return spec;
}
