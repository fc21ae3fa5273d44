import type { Catalog } from "../../../shared/catalog/types.ts";
import { change, finishChanges } from "../../app/changeLine.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { requestsUsd, retakesUsd } from "../../takes/prices.ts";
import { productionIn } from "../../takes/slots.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { canFilm } from "../rules/filmHead.ts";
import { episodeSpent } from "../rules/spent.ts";
import { autoCeiling } from "../rules/steps.ts";
import type { EpisodeData } from "../state/data.ts";
import { createEpisodeStore } from "../state/episodeStore.ts";
import { checkReach, type SenderDesk, type SendOptions, sendTakes } from "../state/sender.ts";

/** Sends clips to be filmed: one batch at a time, whichever screen its press stood on, and none without a ceiling. */

const sending = createEpisodeStore(false);

export const useBatchUnderWay = sending.use;

/** Whether anything was sent. */
export async function sendFilmBatch(
  data: EpisodeData,
  items: readonly WorkItem[],
  options: SendOptions,
  desk: SenderDesk,
): Promise<boolean> {
  const { key, catalog } = data;
  if (!catalog || sending.get(key) || !checkReach(items, desk)) return false;
  sending.set(key, true);
  try {
    const only = (item: WorkItem) => canFilm(item, catalog);
    return (
      (await setFirstCeiling(data, items, catalog, desk)) &&
      (await sendTakes(data, items, { ...options, only }, desk))
    );
  } finally {
    sending.set(key, false);
  }
}

const priceOf = (items: readonly WorkItem[], catalog: Catalog): number | null =>
  requestsUsd(
    items.map(({ request }) => request),
    catalog,
  ).usd;

/** Under the first ceiling of an episode fits all that it has to film, with some retakes. False where it was refused. */
async function setFirstCeiling(
  { state, production: { id }, work }: EpisodeData,
  items: readonly WorkItem[],
  catalog: Catalog,
  { toast }: Pick<SenderDesk, "toast">,
): Promise<boolean> {
  const usd = priceOf(items, catalog);
  if (usd === null) return true;
  if (!(await finishChanges())) return false;
  const view = currentFolderSnapshot();
  if (view?.root !== state.root) return false;
  if (productionIn(view, id)?.brief.budgetUsd !== undefined) return true;

  const film = work?.film ?? [];
  const sent = new Set(items.map((item) => item.key));
  const others = film.filter((item) => !item.done && !sent.has(item.key));
  const restUsd = priceOf([...items, ...others], catalog) ?? usd;
  const clips = film.map(({ request }) => request);
  const budgetUsd = autoCeiling(
    episodeSpent(view.spend, id),
    restUsd,
    retakesUsd(clips, catalog) ?? 0,
  );
  try {
    const set = await change({
      ...{ type: "editBrief", productionId: id },
      ...{ patch: { budgetUsd }, expect: { budgetUsd: null } },
    });
    return set !== null;
  } catch (error) {
    toast(bridgeErrorText(error), "error");
    return false;
  }
}
