import type { OwnPictureAsk } from "../../../shared/bridge.ts";
import type { StoreValue } from "../../app/store.tsx";
import { clearReplacement, replacementsKey } from "../../takes/replacements.ts";
import { slotKeyOf } from "../../takes/slots.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { episodeKey } from "./episodeStore.ts";
import type { EpisodeRecords } from "./records.ts";
import { pushUndo } from "./undo.ts";

/**
 * Has the creator choose a picture of their own for a shot: to be filmed, or for its clip to end on. Whether one was
 * brought. Where it was refused, they were told why.
 */
export async function bringOwnPicture(
  ask: OwnPictureAsk,
  toast: StoreValue["toast"],
  folder: Pick<EpisodeRecords, "root" | "file">,
): Promise<boolean> {
  const { productionId, shotId, use } = ask;
  try {
    const answer = await mivo.ownPicture(ask);
    if (answer?.ok) {
      // A redraw that was sent earlier does not take its place when it lands.
      const slot = slotKeyOf({ kind: "picture", productionId, shotId });
      if (use === "picture") clearReplacement(replacementsKey(folder.file.id, productionId), slot);
      pushUndo(episodeKey(folder, productionId), answer.inverse);
      return true;
    }
    if (answer) toast(answer.message, "error");
  } catch (error) {
    toast(bridgeErrorText(error), "error");
  }
  return false;
}
