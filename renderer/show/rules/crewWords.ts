import { modelWords } from "../../../shared/catalog/names.ts";
import type { Catalog } from "../../../shared/catalog/types.ts";
import { changedGroups } from "../../../shared/crews/adjust.ts";
import {
  CREW_RELEASES,
  CREWS,
  type CrewReleases,
  releasesOf,
} from "../../../shared/crews/crews.ts";
import type { CrewUpdateResult } from "../../../shared/crews/merge.ts";
import { resolutionOf } from "../../../shared/crews/newOwn.ts";
import type { OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import type { CrewGroup } from "../../../shared/intents.ts";
import type { Crew, FormatId } from "../../../shared/records.ts";
import { isWordKey, type Translate } from "../../app/words.ts";
import { crewDisplayName } from "../../ui/crews.ts";

/** What the creator reads of crews: their names, their models, and what an update asks. */

/* Crews of the creator's own */

/** By id. Of several with one name in a format, the oldest has it alone, and the others a number. */
export function ownCrewTitles(files: readonly OwnCrewFile[]): ReadonlyMap<string, string> {
  const titles = new Map<string, string>();
  const named = new Map<string, number>();
  const oldestFirst = files.toSorted((a, b) => a.savedAt.localeCompare(b.savedAt, "en"));
  for (const { format, crew } of oldestFirst) {
    const name = crew.name || crew.id;
    const count = (named.get(`${format} ${name}`) ?? 0) + 1;
    named.set(`${format} ${name}`, count);
    titles.set(crew.id, count === 1 ? name : `${name} ${count}`);
  }
  return titles;
}

/** What a crew is called that a show may be given: one of the creator's own, or of Mivo's. */
export const crewTitle = (
  t: Translate,
  crew: Pick<Crew, "id" | "name">,
  format: FormatId,
  own: readonly OwnCrewFile[],
): string => ownCrewTitles(own).get(crew.id) ?? crewDisplayName(t, crew, format);

/** Which crew of Mivo's it is based on, and how far it went from it. A show's resolution takes the place of its own. */
export function ownCrewBlurb(
  t: Translate,
  { format, crew }: OwnCrewFile,
  resolution = crew.starts?.resolution,
): string {
  const id = crew.origin?.release.id ?? "";
  const name = crewDisplayName(t, { id }, format);
  const count = changedGroups({ copy: crew, format }).length;
  const changes = t("show:yourCrews.changes", { count });
  const released = CREWS.find((one) => one.id === id);
  if (!resolution || (released && resolutionOf(released) === resolution)) {
    return count === 0
      ? t("show:new.crewOwnSame", { name })
      : t("show:new.crewOwnBlurb", { name, changes });
  }
  return count === 0
    ? t("show:new.crewOwnSameAt", { name, resolution })
    : t("show:new.crewOwnBlurbAt", { name, resolution, changes });
}

/* Updates */

/** What a group of a crew is set to. Writing has no words. */
export function groupValueWords(
  t: Translate,
  catalog: Catalog | undefined,
  group: CrewGroup,
  value: string,
): string {
  if (group === "sound") return t(`show:page.crewUpdate.${value === "on" ? "on" : "off"}`);
  if (value) return modelWords(value, catalog);
  const inherits = `show:page.crewUpdate.inherits.${group}` as const;
  return isWordKey(inherits) ? t(inherits) : "";
}

/** One answer to a question about what both the creator and the release changed. */
export function crewChoiceWords(
  t: Translate,
  catalog: Catalog | undefined,
  ask: CrewUpdateResult["asks"][number],
  side: "yours" | "theirs",
  name: string,
): string {
  const isYours = side === "yours";
  if (ask.group === "writing") {
    return isYours
      ? t("show:page.crewUpdate.keepYoursWriting")
      : t("show:page.crewUpdate.useTheirsWriting", { name });
  }
  const model = groupValueWords(t, catalog, ask.group, ask[side]);
  return isYours
    ? t("show:page.crewUpdate.keepYours", { model })
    : t("show:page.crewUpdate.useTheirs", { name, model });
}

/** What is new in a release. Only those that a development desk adds have notes so far. */
export function releaseNotesText(t: Translate, release: Crew, releases: CrewReleases): string {
  const isReleased = releasesOf(CREW_RELEASES, release.id)?.includes(release);
  return releases === CREW_RELEASES || isReleased ? "" : t("show:page.crewUpdate.test");
}
