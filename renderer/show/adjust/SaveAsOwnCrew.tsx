/*
 * Offers to keep an adjusted crew under a name and shows what shows made with it would start from.
 * The parent owns both the tick and the name; the components here only report changes. The start
 * values are read from the show and are display only, so nothing here edits them.
 */
import { CREW_NAME_MAX } from "../../../shared/crews/ownFile.ts";
import type { Show } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { CheckBox } from "../../ui/CheckBox.tsx";
import { joinWithDots, tidyDots } from "../../ui/dots.ts";
import { Field } from "../../ui/Field.tsx";
import { lengthWords } from "../../ui/wording/shows.ts";
import { AdjustRow } from "./AdjustRow.tsx";

/** Keeps the show's crew for the next shows too. */
export function SaveAsOwnCrew({
  on,
  forced,
  onToggle,
  name,
  onName,
  show,
}: {
  /**
   * Decides on the name and the start values only while `forced` is false. When forced, the
   * checkbox is gone and both rows show whatever this holds.
   */
  on: boolean;
  /** Nothing is left in the show that could be made with it. */
  forced: boolean;
  onToggle(on: boolean): void;
  name: string;
  onName(name: string): void;
  show: Show;
}) {
  const t = useWords();
  // A missing note and one of nothing but spaces both end up falsy, so neither adds a note to the
  // joined line below.
  const note = show.styleNote?.trim();
  const starts = t("show:crewAdjust.save.startsValue", {
    style: t(`show:style.${show.style}`),
    length: lengthWords(show.targetSec),
    resolution: show.resolution,
  });
  return (
    <>
      {!forced && (
        <CheckBox checked={on} hint={t("show:crewAdjust.save.hint")} onChange={onToggle}>
          {t("show:crewAdjust.save.toggle")}
        </CheckBox>
      )}
      {(on || forced) && (
        <>
          <AdjustRow label={t("show:crewAdjust.save.name")} wide>
            <CrewNameField name={name} onName={onName} />
          </AdjustRow>
          <AdjustRow label={t("show:crewAdjust.save.starts")} wide>
            {joinWithDots([tidyDots(starts), note && t("show:crewAdjust.save.note", { note })])}
          </AdjustRow>
        </>
      )}
    </>
  );
}

/**
 * Holds no state: each keystroke goes to `onName`, and the parent must pass the new name back for
 * it to show. `maxLength` limits what is typed, not a longer name that the parent passes in, and
 * the name is not trimmed here.
 */
export function CrewNameField({ name, onName }: { name: string; onName(name: string): void }) {
  const t = useWords();
  return (
    <Field
      aria-label={t("show:crewAdjust.save.name")}
      maxLength={CREW_NAME_MAX}
      value={name}
      onChange={(event) => onName(event.currentTarget.value)}
    />
  );
}
