import { currentFolderSnapshot } from "../../app/folder.ts";
import { shotIn } from "../../takes/requests/pieces.ts";
import { productionIn } from "../../takes/slots.ts";
import { splitLineAtMiddle } from "../rules/splitLine.ts";
import type { EpisodeEdits } from "../state/changes.ts";

/**
 * Gives the second half of a shot's line to a new shot behind it. The first one keeps its whole line until the new one
 * has its half: wherever it is refused, no word is lost. Its read says more than its half, and goes.
 */
export const splitShotLine = (
  { change }: Pick<EpisodeEdits, "change">,
  productionId: string,
  shotId: string,
  /** The line as the press showed it: once it is another, nothing is split. */
  shown: string,
): Promise<unknown> =>
  change(async (apply) => {
    const view = currentFolderSnapshot();
    const production = view && productionIn(view, productionId);
    const shot = production && shotIn(production, shotId);
    const halves = splitLineAtMiddle(shown);
    if (shot?.line?.text !== shown || !halves) return;

    const { line, description, camera, sound, characters, place, durationSec } = shot;
    const { lips, still, model } = shot;
    const [first, second] = halves;
    const { created } = await apply({ type: "addShowShot", productionId, afterShotId: shotId });
    if (!created?.shotId) return;
    await apply({
      type: "editShowShot",
      productionId,
      shotId: created.shotId,
      patch: {
        description,
        camera,
        sound,
        characters,
        place,
        durationSec,
        lips,
        still,
        model,
        line: { ...line, text: second },
      },
    });
    await apply({
      type: "editShowShot",
      productionId,
      shotId,
      patch: { line: { ...line, text: first } },
    });
    await apply({ type: "pickForShot", productionId, shotId, slot: "read", takeId: null });
  });
