import { isGone } from "../../../shared/catalog/gone.ts";
import { modelWords } from "../../../shared/catalog/names.ts";
import { CREW_SCHEMA } from "../../../shared/crews/crews.ts";
import { crewOf } from "../../../shared/crews/reading.ts";
import type { Translate } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import type { EpisodeData } from "../state/data.ts";

/** Which model is not offered now, so that the items have no price, and where another one is chosen. */
export function goneWords(
  t: Translate,
  { catalog, showRecord, show }: Pick<EpisodeData, "catalog" | "showRecord" | "show">,
  items: readonly WorkItem[],
): string | undefined {
  const gone = items.find(
    ({ request: { kind, modelKey } }) => catalog && isGone(catalog[kind], modelKey),
  );
  if (!gone) return undefined;
  const { kind, modelKey, links } = gone.request;
  const model = modelWords(modelKey, catalog);
  if (kind === "voice") return t("episode:money.goneVoice", { model });
  if (kind === "music") return t("episode:money.goneMusic", { model });
  // A show from before crews has none to choose another one in.
  if (crewOf(showRecord).schema < CREW_SCHEMA) return t("episode:money.gone", { model });
  // The designs have the show's crew, whoever's the episode has.
  const isEpisodes = links?.shotId !== undefined && show.crew !== showRecord.crew;
  return isEpisodes
    ? t("episode:money.goneEpisode", { model, press: t("episode:crew.use") })
    : t("episode:money.goneShow", { model });
}
