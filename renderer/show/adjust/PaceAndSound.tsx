/*
 * Draws the rows for pace, clip sound and, in a film, music. It holds no state: the values come
 * from the adjustment, the marks from what adjust found to differ, and each control reports a
 * patch with its one member for the dialog to merge. A film gets a sentence in place of the pace
 * chips, and only a film gets the music row.
 */
import type { Catalog } from "../../../shared/catalog/types.ts";
import type { CrewAdjustment } from "../../../shared/intents.ts";
import type { MusicPlan } from "../../../shared/records.ts";
import type { Patch } from "../../../shared/values.ts";
import { useWords } from "../../app/words.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { AdjustRow } from "./AdjustRow.tsx";
import { AdjustSection } from "./AdjustSection.tsx";
import type { Adjusted, Reading } from "./adjusting.ts";
import { ChoiceChips } from "./ChoiceChips.tsx";
import { PaceChoice } from "./PaceChoice.tsx";
import { SoundNotes } from "./SoundNotes.tsx";
import { YoursMark } from "./YoursMark.tsx";

const MUSIC: readonly MusicPlan[] = ["under", "spotted"];

/** How long shots hold, whether clips keep their sound, and how a film's music is laid. */
export function PaceAndSound({
  reading: { format, base, crew, context },
  adjustment,
  adjusted: { yours, kept },
  catalog,
  crewName,
  onChange,
}: {
  reading: Reading;
  /**
   * What the creator has set so far, in contrast to the crew inside the reading, which stays as it
   * was before.
   */
  adjustment: CrewAdjustment;
  adjusted: Adjusted;
  catalog: Catalog | undefined;
  crewName: string;
  /**
   * Carries the changed member alone, so a press here can't undo what another row has set.
   */
  onChange(patch: Patch<CrewAdjustment>): void;
}) {
  const t = useWords();
  // A crew that names no music is shown as "spotted", without writing that into the adjustment.
  const { pace, sound, music = "spotted" } = adjustment;
  // Kept without the default, to be able to return to exactly this. With no music named, "under"
  // sends "under", and "spotted" afterwards sends undefined again. Sending "spotted" would make
  // the crew count as changed.
  const { music: musicBefore } = crew;
  return (
    <AdjustSection title={t("show:crewAdjust.pace.section")}>
      <AdjustRow
        label={t("show:crewAdjust.pace.title")}
        hint={t("show:crewAdjust.pace.hint")}
        wide
        mark={yours.has("pace") && <YoursMark />}
      >
        {format === "film" ? (
          t("show:crewAdjust.pace.film")
        ) : (
          <PaceChoice
            format={format}
            base={base}
            crewName={crewName}
            value={pace}
            current={crew}
            targetSec={context.targetSec}
            onChange={(next) => onChange({ pace: next })}
          />
        )}
      </AdjustRow>
      <AdjustRow
        label={t("show:crewAdjust.sound.title")}
        hint={t("show:crewAdjust.sound.hint")}
        wide
        mark={yours.has("sound") && <YoursMark />}
      >
        <CheckBox checked={sound} onChange={(on) => onChange({ sound: on })}>
          {sound ? t("show:crewAdjust.sound.on") : t("show:crewAdjust.sound.off")}
        </CheckBox>
        <SoundNotes catalog={catalog} adjustment={adjustment} kept={kept} />
      </AdjustRow>
      {format === "film" && (
        <AdjustRow
          label={t("show:crewAdjust.music.title")}
          wide
          mark={yours.has("music") && <YoursMark />}
        >
          <ChoiceChips
            label={t("show:crewAdjust.music.title")}
            options={MUSIC.map((plan) => ({
              value: plan,
              word: t(`show:crewAdjust.music.${plan}`),
            }))}
            value={music}
            onChange={(next) =>
              // Back where it started, the crew counts as unchanged, also where it names no music.
              onChange({ music: next === (musicBefore ?? "spotted") ? musicBefore : next })
            }
          />
        </AdjustRow>
      )}
    </AdjustSection>
  );
}
