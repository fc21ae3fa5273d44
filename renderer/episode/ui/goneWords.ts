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
  { catalog, showRecord, production }: Pick<EpisodeData, "catalog" | "showRecord" | "production">,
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
  // A film has its show's crew, and so have the designs.
  const isEpisodes = links?.shotId !== undefined && production.crew && showRecord.format !== "film";
  return isEpisodes
    ? t("episode:money.goneEpisode", { model, press: t("episode:crew.use") })
    : t("episode:money.goneShow", { model });
}
