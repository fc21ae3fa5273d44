/*
 * Picks the phrases for the adjust dialog: its title, the release behind the crew, whom a change
 * reaches, the confirming press, the toast and the price line. The functions read what the dialog
 * has gathered and change nothing. Most turn on the kind of target, the format and how many
 * episodes are written, and they return at the first case that fits, so the order of their checks
 * carries meaning. Where an episode number is told, it is the next one: the count of written
 * episodes plus one.
 */
import { modelWords } from "../../../shared/catalog/names.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { CREW_ROLES } from "../../../shared/crews/crews.ts";
import { readable } from "../../../shared/crews/reading.ts";
import { effectiveRoutes } from "../../../shared/crews/roles.ts";
import type { Translate } from "../../app/words.ts";
import type { TypicalCosts } from "../../takes/typical.ts";
import { crewDisplayName } from "../../ui/crews.ts";
import { formatUsd } from "../../ui/money.ts";
import { lengthWords } from "../../ui/wording/shows.ts";
import type { Adjusted, Edits, Reading } from "./adjusting.ts";
import { isGoneFromRole, overrideOfRole, roleLabel } from "./roles.ts";

/** What the adjust dialog says of its crew, of whom a change reaches, and of what its presses do. */

/** The crew of Mivo's that it goes back to. */
export const releaseName = (t: Translate, { release, crew, format }: Reading): string =>
  crewDisplayName(t, release ?? crew, format);

/**
 * An empty name counts as none, hence `||`, and the release's name is told instead.
 */
export const adjustedName = (t: Translate, reading: Reading): string =>
  reading.crew.name || releaseName(t, reading);

export function titleWords(t: Translate, reading: Reading): string {
  const { target, crew, format } = reading;
  const name = crewDisplayName(t, crew, format);
  // The creator's own crew has a title of its own; shows and new crews share the other.
  return target.kind === "own"
    ? t("show:crewAdjust.titleOwn", { name })
    : t("show:crewAdjust.title", { name });
}

export function releaseWords(t: Translate, reading: Reading): string {
  const { target, release, crew, format } = reading;
  // Without a known release there is nothing to tell, and the line is empty.
  if (!release) return "";
  const values = {
    name: releaseName(t, reading),
    version: release.version,
    format: t(`show:format.${format}.name`),
  };
  // A show's crew that bears a name is worded like an own one: based on the release, not being it.
  const isOwn = target.kind === "own" || crew.name;
  return isOwn ? t("show:crewAdjust.basedOn", values) : t("show:crewAdjust.release", values);
}

export function scopeWords(t: Translate, { target, format, written }: Reading): string {
  const film = format === "film";
  if (target.kind === "own") return t("show:crewAdjust.scope.own");
  if (target.kind === "new") {
    return film ? t("show:crewAdjust.scope.newFilm") : t("show:crewAdjust.scope.newSeason");
  }
  // Has to come before `isAll`, because a closed show is also fully written and would get the
  // wrong words there.
  if (written.isClosed) return t("show:crewAdjust.scope.none");
  if (written.isAll) {
    return t("show:crewAdjust.scope.written", { press: t("episode:crew.use") });
  }
  if (film) return t("show:crewAdjust.scope.film");
  // With 3 episodes written, the words get 3 as the count and the last, and 4 as the next. None
  // and two have sentences of their own.
  const last = written.episodes;
  if (last === 0) return t("show:crewAdjust.scope.all");
  if (last === 2) return t("show:crewAdjust.scope.nextTwo");
  return t("show:crewAdjust.scope.next", { count: last, n: last + 1, last });
}

/** Whether the cast and the places will be drawn by another model than so far. */
export function changesDesign(
  { crew, context }: Reading,
  { adjustment }: Edits,
  { kept }: Adjusted,
): boolean {
  // Both sides are resolved with their overrides, the show's present ones before and the kept ones
  // after. Letting go of an override can therefore change the design while the crew's own models
  // stay the same.
  const before = effectiveRoutes(readable(crew).models, context.models);
  return effectiveRoutes(adjustment.models, kept).references !== before.references;
}

/** The confirming press. `saves` is whether the crew is also kept as one of the creator's own. */
export function confirmWords(
  t: Translate,
  { target, format, written }: Reading,
  { isChanged, saves }: { isChanged: boolean; saves: boolean },
): string {
  const film = format === "film";
  // An own crew has the same words whether or not something changed, so it is settled before
  // `isChanged` is asked.
  if (target.kind === "own") return t("show:crewAdjust.foot.saveChanges");
  // An unchanged crew of a show still has something to confirm when it is also to be saved as an
  // own one.
  if (!isChanged && (target.kind === "new" || !saves)) return t("show:crewAdjust.foot.none");
  if (target.kind === "new") {
    return film ? t("show:crewAdjust.foot.saveUseFilm") : t("show:crewAdjust.foot.saveUseShow");
  }
  if (written.isClosed) return t("show:crewAdjust.foot.save");
  // Begins the key, and the ending says from when: saving for a film gives "saveUseFilm", and not
  // saving with 2 episodes written gives "use" with n = 3.
  const use = saves ? "saveUse" : "use";
  if (film) return t(`show:crewAdjust.foot.${use}Film`);
  if (written.isAll) return t(`show:crewAdjust.foot.${use}Show`);
  if (written.episodes === 0) return t(`show:crewAdjust.foot.${use}All`);
  return t(`show:crewAdjust.foot.${use}`, { n: written.episodes + 1 });
}

/** From when on the show is made with it. */
export function whenWords(t: Translate, { format, written }: Reading): string {
  // Goes through the same cases as the confirming press, so that the toast and the press name the
  // same start. With 2 episodes written, n is 3.
  if (format === "film") return t("show:crewAdjust.done.whenFilm");
  if (written.isAll) return t("show:crewAdjust.done.whenShow");
  if (written.episodes === 0) return t("show:crewAdjust.done.whenAll");
  return t("show:crewAdjust.done.when", { n: written.episodes + 1 });
}

/** Which model is not offered now, and what takes its place: another one, or the crew's own. */
export function goneWords(
  t: Translate,
  { adjustment }: Edits,
  { unavailable, kept }: Adjusted,
  catalog: Catalog | undefined,
): string | undefined {
  // A model in the adjustment itself comes first, since it has to be replaced. An override is only
  // let go, after which the crew's own model counts.
  if (unavailable) {
    const model = modelWords(adjustment.models[unavailable] ?? "", catalog);
    return t("show:crewAdjust.foot.replace", { model, role: roleLabel(t, unavailable) });
  }
  // Roles of one kind share an override, so a gone image model turns up for "image" and
  // "references" alike. `find` stops at the first, and one sentence is told.
  const overrides = CREW_ROLES.map((role) => ({ role, key: overrideOfRole(role, kept) }));
  const gone = overrides.find(({ role, key }) => key && isGoneFromRole(catalog, role, key));
  return (
    gone?.key &&
    t("show:crewAdjust.foot.letGo", {
      model: modelWords(gone.key, catalog),
      press: t("show:crewAdjust.roles.useCrew"),
    })
  );
}

type Costs = TypicalCosts | null;

/** The line beside the confirming press, with its amounts in order. */
export function footPriceWords(
  t: Translate,
  { context }: Reading,
  { now, adjusted, isChanged }: { now: Costs; adjusted: Costs; isChanged: boolean },
): { text: string; amounts: string[] } {
  // The loose comparison covers missing costs as well as an episode without a price. A price of 0
  // is still told as an amount.
  const worded = (costs: Costs): string =>
    costs?.episode == null ? t("show:crewAdjust.roles.unavailable") : formatUsd(costs.episode, 0);
  const [before, after] = [worded(now), worded(adjusted)];
  if (isChanged) {
    // The amounts stand in the order in which they are handed to the sentence, the present one
    // first.
    return {
      text: t("show:crewAdjust.foot.priceMoved", { now: before, after }),
      amounts: [before, after],
    };
  }
  // When nothing changed, `adjusted` is left unused, and the price is told with the length it
  // holds for.
  const length = lengthWords(context.targetSec);
  return { text: t("show:crewAdjust.foot.price", { length, now: before }), amounts: [before] };
}
