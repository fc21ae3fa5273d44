/*
 * Shows the crew choice of the new-show form, with one press that opens the chosen crew for
 * adjusting and one that opens the creator's own crews. The choice itself belongs to the caller's
 * form: an id goes up through `onChange`, whether it was picked or has just been saved in the
 * dialog. Only the open dialog is local state.
 */
import { useId, useState } from "react";
import type { OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import { useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { Press } from "../../ui/Press.tsx";
import { CrewAdjustDialog } from "../adjust/CrewAdjustDialog.tsx";
import type { AdjustTarget } from "../adjust/target.ts";
import { CrewPicker } from "../CrewPicker.tsx";
import { crewTitle } from "../rules/crewWords.ts";
import type { NewShowForm } from "../rules/newShow.ts";
import { YourCrewsDialog } from "../YourCrewsDialog.tsx";
import "./CrewSection.css";

interface CrewSectionProps {
  form: NewShowForm;
  /** The creator's own crews of the format. */
  own: readonly OwnCrewFile[];
  onChange(crew: string): void;
}

/** Who makes the show: one of Mivo's crews, or one that the creator made of it. */
export function CrewSection({ form, own, onChange }: CrewSectionProps) {
  const { format, crew, targetSec, style, season } = form;
  const t = useWords();
  const toast = useToast();
  const id = useId();
  // One value for both dialogs, so that they can't be open together.
  const [open, setOpen] = useState<"adjust" | "yours" | null>(null);
  const close = () => setOpen(null);
  // Undefined when the chosen id is not among the creator's own crews. That decides both the
  // dialog's target and whether the press speaks of editing or adjusting.
  const file = own.find((one) => one.crew.id === crew);
  const name = crewTitle(t, { id: crew }, format, own);
  const styleNote = form.note.trim();
  // An own crew is edited through its file; otherwise a new one starts from the form's length and
  // style. A note of " neon " adds `styleNote: "neon"`, while a blank one adds no member at all,
  // since spreading an empty string gives nothing.
  const target: AdjustTarget = file
    ? { kind: "own", file }
    : {
        kind: "new",
        format,
        crew,
        starts: { targetSec, style, ...(styleNote && { styleNote }) },
      };
  return (
    <>
      <div className="crewSection-head">
        <h3 id={id}>{t(format === "film" ? "show:new.crewTitle" : "show:new.crewTitleSeason")}</h3>
        <Press look="quiet" small onClick={() => setOpen("adjust")}>
          {t(file ? "show:new.crewEdit" : "show:new.crewAdjust", { name })}
        </Press>
        <Press look="quiet" small onClick={() => setOpen("yours")}>
          {t("show:new.crewYours")}
        </Press>
      </div>
      <CrewPicker
        format={format}
        targetSec={targetSec}
        season={season}
        own={own}
        onChange={onChange}
        value={crew}
        labelledBy={id}
      />
      {open === "adjust" && (
        <CrewAdjustDialog
          target={target}
          onClose={close}
          onDone={({ text, saved }) => {
            close();
            toast(text);
            // Makes the saved crew the form's choice. Without `saved` the choice stays as it was.
            if (saved) onChange(saved.id);
          }}
        />
      )}
      {open === "yours" && <YourCrewsDialog onClose={close} />}
    </>
  );
}
