import { DEFAULT_TEXT_MODEL } from "../catalog/entries.ts";
import type { Crew, FormatId, Production, Show } from "../records.ts";
import type { AgentTask } from "../task.ts";
import { copy } from "../values.ts";
import { FORMAT_CREWS } from "./crews.ts";
import { crewHash, makesHash } from "./hashes.ts";

/** The crew copies of shows and episodes, and which one a task is written with. */

/** A show's copy of a release, which remembers where it came from. */
export const releasedCopy = (release: Crew, format: FormatId): Crew => ({
  ...copy(release),
  origin: {
    release: { id: release.id, version: release.version, hash: crewHash(release, format) },
  },
});

const offered = (format: FormatId, id: string | undefined): Crew | undefined =>
  FORMAT_CREWS[format].find((crew) => crew.id === id);

export const offersCrew = (format: FormatId, id: string): boolean =>
  offered(format, id) !== undefined;

export const newShowCrew = (format: FormatId, id?: string): Crew =>
  releasedCopy(offered(format, id) ?? FORMAT_CREWS[format][0], format);

/** The show as one production is written and made: an episode keeps its own crew, a film follows its show's. */
export const showFor = (show: Show, production: Production | undefined): Show =>
  production?.crew && show.format !== "film" ? { ...show, crew: production.crew } : show;

export function writingShow(show: Show, productions: readonly Production[], task: AgentTask): Show {
  switch (task.task) {
    case "episode":
      return showFor(
        show,
        productions.find(({ episode }) => episode === task.n),
      );
    case "rewrite":
    case "recap":
      return showFor(
        show,
        productions.find(({ id }) => id === task.productionId),
      );
    default:
      return show;
  }
}

/** What a quoted price of the writer rests on: its model, and what its crew makes. */
export function writingBasis(
  show: Show | undefined,
  productions: readonly Production[],
  task: AgentTask,
): string {
  const writing = show && writingShow(show, productions, task);
  const makes = writing?.crew ? makesHash(writing.crew, writing.format) : "";
  return `${textModelOf(writing)}·${makes}`;
}

export const textModelOf = (show: Pick<Show, "models" | "crew"> | undefined): string =>
  show?.models?.text || show?.crew?.models?.text || DEFAULT_TEXT_MODEL;

/** The writer of a new show before any folder exists. */
export const defaultTextModel = (format?: FormatId, crewId?: string): string =>
  format ? textModelOf({ crew: newShowCrew(format, crewId) }) : DEFAULT_TEXT_MODEL;
