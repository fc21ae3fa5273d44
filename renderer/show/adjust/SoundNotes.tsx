/*
 * Warns where the sound setting and the clip models in use disagree. The models come from the
 * adjusted crew combined with the show's choices that stay, are looked up in the catalog, and give
 * at most one sentence each, joined into one paragraph.
 */
import { makerName } from "../../../shared/catalog/names.ts";
import { soundAlways } from "../../../shared/catalog/sound.ts";
import type { Catalog, MediaModel } from "../../../shared/catalog/types.ts";
import { effectiveRoutes, makesSound } from "../../../shared/crews/roles.ts";
import type { CrewAdjustment } from "../../../shared/intents.ts";
import type { ShowModels } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";

/** Where a clip model does not do what the crew's sound asks. */
export function SoundNotes({
  catalog,
  adjustment: { models, sound },
  kept,
}: {
  catalog: Catalog | undefined;
  adjustment: CrewAdjustment;
  /** The show's own choices of models that stay. */
  kept: ShowModels;
}) {
  const t = useWords();
  const { video, wides } = effectiveRoutes(models, kept);
  // Covers both directions: sound is off but the model makes it regardless, or sound is on and the
  // model makes none. Agreement gives an empty note, which the filter below drops.
  const noteOn = (entry: MediaModel): string => {
    const model = makerName(entry.label, entry);
    if (!sound && soundAlways(entry)) return t("show:crewAdjust.sound.always", { model });
    return sound && !makesSound(entry) ? t("show:crewAdjust.sound.silent", { model }) : "";
  };
  // The set keeps one model that serves both routes from being noted twice. A key the catalog
  // lacks, or a missing catalog, adds nothing.
  const notes = [...new Set([video, wides])]
    .flatMap((key) => catalog?.video.find((model) => model.key === key) ?? [])
    .map(noteOn)
    .filter(Boolean);
  return notes.length > 0 && <p>{notes.join(" ")}</p>;
}
