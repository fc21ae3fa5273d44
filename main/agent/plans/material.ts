import type { Production, Show } from "../../../shared/records.ts";
import { asPlanned } from "../../../shared/show/scenes.ts";
import type { TaskContext } from "../types.ts";

/** What the writer reads of the folder's records. */

/** The show as the task writes it. */
export function showOf({ file }: TaskContext): Show {
  if (!file.show) throw new Error("A writing task needs a show.");
  return file.show;
}

/** How the show is made is no matter of the writer's. */
const UNTOLD = {
  crew: undefined,
  models: undefined,
  look: undefined,
  resolution: undefined,
  planAcceptedAt: undefined,
  originality: undefined,
} satisfies { [Member in keyof Show]?: undefined };

export function material(context: TaskContext): { show: object; cast: object[] } {
  const show = showOf(context);
  const places = show.places.map(({ id, name, look }) => ({ id, name, look }));
  const cast = context.characters
    .filter(({ status }) => status !== "retired")
    .map(({ id, name, look, role, personality }) => ({ id, name, look, role, personality }));
  return { show: { ...show, ...UNTOLD, places }, cast };
}

/** An episode or a film as it is written, its scenes as they were planned. */
export function writerProduction({ crew: _, ...production }: Production): Omit<Production, "crew"> {
  const { sequences } = production;
  return sequences.some(({ split }) => split)
    ? { ...production, sequences: asPlanned(sequences) }
    : production;
}
