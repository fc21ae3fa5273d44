/*
 * Works out which models made an episode and what to call them. It follows the shots to the takes
 * they use, then counts the takes by provider and model, so a model ranks by its uses rather than
 * by all it ever made. Names are a separate step: the keys given out here go back in together with
 * the catalog and the takes.
 */
import type { Catalog } from "../../shared/catalog/types.ts";
import { textModelOf } from "../../shared/crews/copies.ts";
import type { Draft, Production, Show, Take, TaskName } from "../../shared/records.ts";
import { lineText, saidInClip } from "../../shared/shots/freshness.ts";
import { landedTake } from "../../shared/takes/landed.ts";
import { isOwnPicture } from "../../shared/takes/ownPictures.ts";

/** The models that made an episode, by key, the busiest of each list first. */
export interface FilmMakers {
  /** Left out where the creator pasted the script. */
  written?: string[];
  drawn: string[];
  filmed: string[];
  /**
   * May hold video models too, where a line is spoken in the clip itself.
   */
  voiced: string[];
  /** Left out where no model made the episode's music. */
  music?: string[];
}

/** The writer's tasks that count as writing. */
const WRITING: readonly TaskName[] = ["show", "episode", "rewrite"];

export function filmMakers(
  show: Show,
  production: Production,
  generations: readonly Take[],
  drafts: readonly Draft[] = [],
): FilmMakers {
  const shots = production.sequences.flatMap((sequence) => sequence.shots);
  // An id without a landed take becomes an empty list, which flatMap drops.
  const landed = (id: string | undefined) => landedTake(generations, id) ?? [];
  const pictures = shots.flatMap((shot) => landed(shot.picture));
  // A shot shown as a still does not play its selected take, so that take earns no credit.
  const clips = shots.flatMap((shot) => (shot.still ? [] : landed(shot.selectedTake)));
  const voices = shots
    .filter((shot) => lineText(shot) !== "")
    .flatMap((shot) => landed(saidInClip(shot, generations) ? shot.selectedTake : shot.read));
  const kept = drafts.filter(
    ({ task, settled }) => WRITING.includes(task) && settled?.as === "kept",
  );
  // The file is tested first in the search below; otherwise an episode without music would match a
  // take without output, undefined being equal to undefined.
  const file = production.sound?.music;
  const music = generations.find(
    ({ status, output }) => file && status === "succeeded" && output?.path === file,
  );
  return {
    ...(!show.pasted && { written: kept.length > 0 ? ranked(kept) : [textModelOf(show)] }),
    drawn: ranked(pictures.filter((take) => !isOwnPicture(take))),
    filmed: ranked(clips.filter(({ kind }) => kind === "video")),
    voiced: ranked(voices),
    ...(music && { music: ranked([music]) }),
  };
}

/**
 * Without a provider or a model there is no key, and the take is left out of the count.
 */
const keyOf = ({ provider, model }: Pick<Take, "provider" | "model">) =>
  provider && model ? `${provider}:${model}` : undefined;

function ranked(made: readonly Pick<Take, "provider" | "model">[]): string[] {
  const counts = new Map<string, number>();
  for (const key of made.flatMap((one) => keyOf(one) ?? [])) {
    counts.set(key, (counts.get(key) ?? 0) + 1);
  }
  // The sort is stable and a Map keeps its order of insertion, so models with equal counts stay in
  // the order of their first use.
  return [...counts].sort(([, a], [, b]) => b - a).map(([key]) => key);
}

/** The name under which a model is credited: its maker's, unless its label has that already. */
export function creditName(
  key: string,
  catalog: Catalog | undefined,
  generations: readonly Take[],
): string {
  const listed = catalog
    ? [...catalog.image, ...catalog.video, ...catalog.voice, ...catalog.music, ...catalog.text]
    : [];
  // The catalog's label wins. A model no longer listed falls back on the label kept in a take,
  // then on the key after its first colon: "ollama:model:7b" gives "model:7b".
  const model = listed.find((entry) => entry.key === key);
  const label =
    model?.label ??
    generations.find((take) => keyOf(take) === key)?.modelLabel ??
    key.slice(key.indexOf(":") + 1);
  const vendor = model?.vendor ?? "";
  // Compared without regard to case, so "BEA Camera" by "Bea" is not given the name twice.
  const named = label.toLowerCase().startsWith(vendor.toLowerCase());
  return vendor && !named ? `${vendor} ${label}` : label;
}
