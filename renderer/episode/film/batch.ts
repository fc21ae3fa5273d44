/*
 * Sends clips to be filmed and gives an episode its first ceiling. A press takes the episode's
 * key, hands sendTakes the canFilm rule and the step that sets the ceiling, and lets the key go
 * when the send has ended. The hook at the end wraps this for components, and adds the words of
 * the creator for a single shot. A new voice for a clip goes to the take sender directly, past
 * both the key and the ceiling step.
 */
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { Shot } from "../../../shared/records.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { change, finishChanges } from "../../app/changeLine.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { useStore } from "../../app/store.tsx";
import type { WorkItem } from "../../takes/plan.ts";
import { requestsUsd, retakesUsd } from "../../takes/prices.ts";
import { withChangeNote, withDirection } from "../../takes/requests/notes.ts";
import { productionIn } from "../../takes/slots.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { canFilm } from "../rules/filmHead.ts";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { episodeSpent } from "../rules/spent.ts";
import { autoCeiling, itemShotId } from "../rules/steps.ts";
import type { EpisodeData } from "../state/data.ts";
import type { EpisodeKey } from "../state/episodeStore.ts";
import { markClipWatched } from "../state/freshClips.ts";
import { type SenderDesk, type SendOptions, sendTakes, useTakeSender } from "../state/sender.ts";

/** Sends clips to be filmed: one batch at a time, whichever screen its press stood on, and none without a ceiling. */

const sending = new Set<EpisodeKey>();

/** Whether anything was sent. */
export async function sendFilmBatch(
  data: EpisodeData,
  items: readonly WorkItem[],
  options: SendOptions,
  desk: SenderDesk,
): Promise<boolean> {
  const { key, catalog } = data;
  // Nothing is awaited between this check and the add, so two presses in a row cannot both pass.
  // Without a catalog there are no prices, and nothing is sent.
  if (!catalog || sending.has(key)) return false;
  sending.add(key);
  try {
    const before = () => setFirstCeiling(data, items, catalog, desk);
    // The rule and the step come after the caller's options, which therefore cannot replace them.
    return await sendTakes(data, items, { ...options, only: canFilm, before }, desk);
  } finally {
    // Let go after a throw too; a key left here would block the episode's later batches.
    sending.delete(key);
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
  // Without a price there is nothing to work a ceiling out from, so none is set and the step
  // answers true.
  if (usd === null) return true;
  // Changes under way are finished first, and the folder is then read anew, since the data of the
  // press may be old by now. Another root means that another project is open.
  if (!(await finishChanges())) return false;
  const view = currentFolderSnapshot();
  if (view?.root !== state.root) return false;
  if (productionIn(view, id)?.brief.budgetUsd !== undefined) return true;

  const film = work?.film ?? [];
  const sent = new Set(items.map((item) => item.key));
  // What is sent is counted once, even if it is done already. With three shots to film and one of
  // them pressed, items holds one, others two, and the ceiling covers three.
  const others = film.filter((item) => !item.done && !sent.has(item.key));
  // If the whole has no price, the price of this batch alone is used.
  const restUsd = priceOf([...items, ...others], catalog) ?? usd;
  const clips = film.map(({ request }) => request);
  const budgetUsd = autoCeiling(
    episodeSpent(view.spend, id),
    restUsd,
    retakesUsd(clips, catalog) ?? 0,
  );
  try {
    const set = await change({
      type: "editBrief",
      productionId: id,
      patch: { budgetUsd },
      expect: { budgetUsd: null },
    });
    return set !== null;
  } catch (error) {
    toast(bridgeErrorText(error), "error");
    return false;
  }
}

/* The presses that send */

export interface FilmSender {
  send(items: readonly WorkItem[], options?: SendOptions): Promise<boolean>;
  /** One shot, with what the creator says to the take. */
  film(facts: FilmShotFacts, words: string): Promise<void>;
  /** The words of a clip in another voice, in place of the shot's read. */
  revoice(shot: Shot, request: TakeRequest): Promise<boolean>;
  busy: boolean;
}

export function useFilmSender(data: EpisodeData, catalog: Catalog): FilmSender {
  const { toast, providers, info } = useStore();
  const takes = useTakeSender(data);
  const send: FilmSender["send"] = (items, options = {}) =>
    sendFilmBatch(data, items, options, { toast, catalog, providers, info });
  return {
    send,
    busy: takes.busy,
    async film({ item, chosen }, words) {
      // With a chosen take the words are a note on what to change in it; without one they direct
      // the first take.
      const ask = (request: TakeRequest) =>
        chosen ? withChangeNote({ catalog }, request, words) : withDirection(request, words);
      const isSent = item && (await send([item], { replace: item.done, ask }));
      // The earlier clip counts as watched only once its retake has been sent.
      if (isSent && chosen) markClipWatched(data.key, chosen.id);
    },
    async revoice(shot, request) {
      // Without a read item for the shot the answer is false, and nothing is sent.
      const read = data.work?.reads.find((item) => itemShotId(item) === shot.id);
      return read !== undefined && takes.send([read], { replace: true, ask: () => request });
    },
  };
}
