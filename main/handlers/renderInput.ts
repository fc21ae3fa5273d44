import { relative } from "node:path";
import { showFor } from "../../shared/crews/copies.ts";
import { cardOf } from "../../shared/cut/crew.ts";
import { type CutForm, cutFilePath } from "../../shared/cut/movieFile.ts";
import type { Production, Take } from "../../shared/records.ts";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { filmCard } from "../cut/card.ts";
import type { Measure } from "../cut/measure.ts";
import { showPath } from "../cut/showPath.ts";
import { boardSpec, cutSpec, type RenderInput } from "../cut/timeline.ts";
import type { ProjectStore } from "../store/store.ts";
import type { ShowHandlerDeps } from "./deps.ts";
import { productionOf } from "./productionOf.ts";

/** Gathers what an episode's movie is made from, as its folder holds it now. */

export type ReadInput = (
  store: ProjectStore,
  productionId: string,
  which: CutForm,
  options?: { card?: boolean },
) => Promise<RenderInput>;

/** The files that an episode may play, as the folder names them. */
function mediaOf({ sequences, sound }: Production, takes: readonly Take[]): string[] {
  const shots = sequences.flatMap((sequence) => sequence.shots);
  const chosen = new Set(
    shots.flatMap(({ picture, read, selectedTake }) => [picture, read, selectedTake]),
  );
  return [
    ...takes.filter(({ id }) => chosen.has(id)).map(({ output }) => output?.path),
    ...shots.map(({ attached }) => attached?.path),
    sound?.music,
  ].flatMap((path) => path || []);
}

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
      out: showPath(root, cutFilePath(productionId, which), true),
      ...(closing && {
        card: filmCard(
          { ...made, drafts: store.drafts(), catalog: catalog() },
          closing.durationSec,
        ),
      }),
    };
  };
}

/** What the cut renderer is given. Fails where a file that it names leads out of the folder. */
export function specOf(input: RenderInput, which: CutForm): RenderSpec {
  const spec = which === "board" ? boardSpec(input) : cutSpec(input);
  for (const entry of [...spec.picture, ...spec.sound]) {
    // One that is missing is the renderer's to tell.
    if ("path" in entry) showPath(input.root, relative(input.root, entry.path), true);
  }
  return spec;
}
