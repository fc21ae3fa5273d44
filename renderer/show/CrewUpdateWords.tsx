/*
 * Puts the outcome of a crew update into words, and holds no state. `CrewMoves` lists what changes
 * without a question, while `CrewReach` tells of what the release leaves alone: models the show
 * sets itself, and work already written.
 */
import { modelWords } from "../../shared/catalog/names.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { CrewUpdateResult } from "../../shared/crews/merge.ts";
import type { Show } from "../../shared/records.ts";
import { useWords } from "../app/words.ts";
import { groupValueWords } from "./rules/crewWords.ts";

interface Described {
  show: Show;
  update: CrewUpdateResult;
  /** The release's. */
  name: string;
  catalog: Catalog | undefined;
}

/** What a release changes by itself. */
export function CrewMoves({ update, name, catalog }: Omit<Described, "show">) {
  const t = useWords();
  const { release, moves, asks, writingOffered } = update;
  // Asks count too, although the list below leaves their groups out. With no moves and one ask the
  // sum is 1, so "none" isn't said above a question that is still open. An offer of new writing
  // prevents it likewise.
  if (moves.length + asks.length === 0 && !writingOffered) {
    return <p>{t("show:page.crewUpdate.none")}</p>;
  }
  return (
    <ul>
      {moves
        .filter(({ group }) => !asks.some((ask) => ask.group === group))
        .map(({ group, from, to }) => (
          <li key={group}>
            {group === "writing"
              ? t("show:page.crewUpdate.writingMoves", { name, version: release.version })
              : t("show:page.crewUpdate.move", {
                  group: t(`show:page.crewUpdate.group.${group}`),
                  from: groupValueWords(t, catalog, group, from),
                  to: groupValueWords(t, catalog, group, to),
                })}
          </li>
        ))}
    </ul>
  );
}

/**
 * Pairs each kind of model with its sentence; the paragraphs follow this order.
 */
const OVERRIDES = [
  ["video", "show:page.crewUpdate.overrideVideo"],
  ["image", "show:page.crewUpdate.overrideImage"],
  ["text", "show:page.crewUpdate.overrideText"],
] as const;

/** Where the show's own models stand before the crew's, and which episodes the release reaches. */
export function CrewReach({
  show: { format, models },
  written,
  catalog,
}: Pick<Described, "show" | "catalog"> & { written: boolean }) {
  const t = useWords();
  return (
    <>
      {OVERRIDES.map(([kind, words]) => {
        // A show without models, or without one of this kind, gives undefined here, which renders
        // nothing.
        const model = models?.[kind];
        return model && <p key={kind}>{t(words, { model: modelWords(model, catalog) })}</p>;
      })}
      {written && (
        <p>{t(format === "film" ? "show:page.crewUpdate.film" : "show:page.crewUpdate.kept")}</p>
      )}
    </>
  );
}
