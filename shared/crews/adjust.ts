import type { Catalog } from "../catalog/types.ts";
import type { CrewAdjustment, CrewGroup, IntentOf, RefusalRecord } from "../intents.ts";
import type { Crew, CrewModels, CrewRole, FormatId, Show, ShowModels } from "../records.ts";
import { patched, same } from "../values.ts";
import { CREW_ROLES, type CrewReleases } from "./crews.ts";
import { baseOf } from "./groups.ts";
import { paceIn, paceValues } from "./pace.ts";
import { crewModels, readable } from "./reading.ts";
import { effectiveRoutes, OWN_ROLES, offersRole, type RoleShow, type UnfitModel } from "./roles.ts";
import { cleanRules, rulesOver } from "./writerRules.ts";

/** What the creator may change in a crew: its models, its pace or music, its sound and the writer's rules. */

/* Whether an adjustment may be made */

export type UnfitAdjustment = UnfitModel | Extract<RefusalRecord, { code: "rules_too_long" }>;

export interface AdjustmentCheck {
  catalog: Catalog | undefined;
  show: RoleShow & Pick<Show, "models">;
  copy: Crew;
  adjustment: CrewAdjustment;
  /** The show's own model choices that are taken back with it. */
  clear: IntentOf<"adjustShowCrew">["clear"];
}

/** The show's own model choices without those that an adjustment takes back. */
export function keptChoices(
  { models }: Pick<Show, "models">,
  clear: AdjustmentCheck["clear"],
): ShowModels {
  const kept = { ...models };
  for (const kind of clear) delete kept[kind];
  return kept;
}

/** A role whose model stays passes, also when the catalog no longer offers that model. */
export function checkAdjustment(check: AdjustmentCheck): UnfitAdjustment | null {
  const { catalog, show, copy: crew, adjustment, clear } = check;
  const { models, sound, rules } = adjustment;
  const emptied = OWN_ROLES.find((role) => !models[role]);
  if (emptied) return { code: "model_unfit", role: emptied };

  const before = readable(crew).models;
  const kept = keptChoices(show, clear);
  const comparisons = [
    { now: effectiveRoutes(before, show.models), next: effectiveRoutes(models, kept) },
    { now: effectiveRoutes(before), next: effectiveRoutes(models) },
  ];
  for (const { now, next } of comparisons) {
    const role = CREW_ROLES.find(
      (one) => next[one] !== now[one] && !offersRole(catalog, one, show, sound, next[one]),
    );
    if (role) return { code: "model_unfit", role };
  }
  const cap = rulesOver(rules);
  return cap && { code: "rules_too_long", cap };
}

/* The adjusted copy */

interface CrewCopy {
  copy: Crew;
  format: FormatId;
  releases?: CrewReleases;
}

/** The crew that the creator's changes to each group count from. */
export const baselines =
  ({ copy: crew, format, releases }: CrewCopy) =>
  (group: CrewGroup): Crew =>
    crew.origin ? baseOf(crew, crew.origin, group, format, releases) : crew;

function adjustedModels(crew: Crew, chosen: CrewAdjustment["models"]): CrewModels {
  const models = crewModels({ crew });
  return patched(models, {
    text: chosen.text || models.text,
    image: chosen.image || models.image,
    references: chosen.references || undefined,
    video: chosen.video || models.video,
    lines: chosen.lines || undefined,
    wides: chosen.wides || undefined,
  });
}

export function adjustedCopy(adjusted: CrewCopy & { adjustment: CrewAdjustment }): Crew {
  const { copy: crew, format, adjustment } = adjusted;
  const { models, pace, sound, music, rules } = adjustment;
  const base = baselines(adjusted)("writing");
  return patched(crew, {
    models: adjustedModels(crew, models),
    sound,
    rules: cleanRules(rules),
    ...(format !== "film" && pace && paceValues(pace, format, base)),
    // A release that names no music is spotted: choosing that again is no change of the creator's.
    ...(format === "film" &&
      music && { music: music === (base.music ?? "spotted") ? base.music : music }),
  });
}

/** The adjustment that would make the copy as it is. */
export function adjustmentOf(adjusted: CrewCopy): CrewAdjustment {
  const { copy: crew, format } = adjusted;
  const { models, rules } = readable(crew);
  const pace = format === "film" ? null : paceIn(crew, format, baselines(adjusted)("writing"));
  return {
    models: {
      text: models.text ?? "",
      image: models.image ?? "",
      references: models.references ?? null,
      video: models.video ?? "",
      lines: models.lines ?? null,
      wides: models.wides ?? null,
    },
    ...(pace && { pace }),
    sound: crew.sound,
    ...(format === "film" && crew.music && { music: crew.music }),
    rules: [...rules],
  };
}

/* What the creator changed */

export type ChangedGroup = CrewRole | "pace" | "sound" | "music" | "rules";

/** The groups in which the copy differs from the crew it counts from. */
export function changedGroups(adjusted: CrewCopy): ChangedGroup[] {
  const { format } = adjusted;
  const crew = readable(adjusted.copy);
  const baseline = (group: CrewGroup) => readable(baselines(adjusted)(group));
  const writing = baseline("writing");
  const film = format === "film";
  const samePace =
    crew.averageShotSec === writing.averageShotSec && crew.shotLengths === writing.shotLengths;
  const groups: [ChangedGroup, changed: boolean][] = [
    ...CREW_ROLES.map((role): [CrewRole, boolean] => [
      role,
      crew.models[role] !== baseline(role).models[role],
    ]),
    ["pace", !film && !samePace],
    ["sound", crew.sound !== baseline("sound").sound],
    ["music", film && crew.music !== writing.music],
    ["rules", !same(cleanRules(crew.rules), cleanRules(writing.rules))],
  ];
  return groups.filter(([, changed]) => changed).map(([group]) => group);
}
