/*
 * Lets the creator pick a crew and sends it as the show's new one. The pick is kept in state, but
 * `chosen` is what gets shown and sent, since a picked crew can vanish from `own` while the panel
 * is open. The parent learns of a success through `onDone`, along with the inverse if there is
 * one.
 */
import { useEffect, useId, useRef, useState } from "react";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { crewHash, crewReadOf } from "../../shared/crews/hashes.ts";
import { isOwnCrew, type OwnCrewFile } from "../../shared/crews/ownFile.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { Show } from "../../shared/records.ts";
import { seasonLength } from "../../shared/show/season.ts";
import { useAttempt } from "../app/attempt.ts";
import { change } from "../app/changeLine.ts";
import { useWords } from "../app/words.ts";
import { draftStreaming } from "../ui/crews.ts";
import { Press } from "../ui/Press.tsx";
import type { AdjustDone } from "./adjust/target.ts";
import { CrewPicker } from "./CrewPicker.tsx";
import { crewTitle } from "./rules/crewWords.ts";
import { refreshOwnCrews } from "./state/ownCrews.ts";
import "./CrewChangePanel.css";

interface CrewChangePanelProps {
  project: ProjectView;
  show: Show;
  /** The creator's own crews of the show's format. */
  own: readonly OwnCrewFile[];
  onClose(): void;
  onDone(done: AdjustDone): void;
}

/** Gives the episodes that are still to be written another crew. */
export function CrewChangePanel({ project, show, own, onClose, onDone }: CrewChangePanelProps) {
  const { format, crew, targetSec, resolution, models } = show;
  const t = useWords();
  const id = useId();
  const { attempt, busy } = useAttempt();
  const panel = useRef<HTMLElement>(null);
  // A show that holds no crew counts as having the one a new show of its format gets, so that the
  // picker has a selection from the start.
  const current = crew?.id ?? newShowCrew(format).id;
  const [picked, setPicked] = useState(current);
  // Only a crew of one's own can go missing like this, for instance after the refresh that follows
  // a failed change. The selection then falls back to the show's crew, without touching `picked`.
  const isGone = isOwnCrew(picked) && !own.some((one) => one.crew.id === picked);
  const chosen = isGone ? current : picked;
  const file = own.find((one) => one.crew.id === chosen);
  // Stays undefined for a crew that is not in `own`. Such a crew can be used only if its id
  // differs from the current one.
  const ownHash = file && crewHash(file.crew, format);
  // A crew of one's own may have been adjusted since the show took it.
  const isOther =
    chosen !== current || (ownHash !== undefined && crew && ownHash !== crewHash(crew, format));
  const isWriting = draftStreaming(project);
  // The show's own copy still knows the name of a crew that was deleted since.
  const name = crewTitle(t, crew?.id === chosen ? crew : { id: chosen }, format, own);

  // Runs once, when the panel opens: keyboard focus goes to the radio that is in the tab order.
  // Later picks don't move it.
  useEffect(() => {
    panel.current?.querySelector<HTMLElement>('[role="radio"][tabindex="0"]')?.focus();
  }, []);

  const use = () =>
    attempt(async () => {
      const done = await change({
        type: "setShowCrew",
        crew: chosen,
        ...crewReadOf(show, project.productions),
        ...(ownHash && { ownHash }),
      }).catch((error) => {
        // Main takes a crew only as it was shown here.
        if (ownHash) void refreshOwnCrews();
        // Thrown on so that `attempt` still gets the failure and `onDone` is not reached.
        throw error;
      });
      // Without a result nothing is reported, and the panel stays as it is.
      if (!done) return;
      const { inverse } = done;
      onDone({ text: t("show:page.crewChanged", { name }), ...(inverse && { inverse }) });
    });

  return (
    <section className="crewChangePanel" ref={panel} aria-labelledby={id}>
      <p id={id}>{t("show:page.crewChangeBody")}</p>
      <CrewPicker
        format={format}
        targetSec={targetSec}
        resolution={resolution}
        models={models}
        own={own}
        value={chosen}
        onChange={setPicked}
        labelledBy={id}
        season={seasonLength(show)}
      />
      <footer>
        <Press look="go" disabled={!isOther || isWriting} busy={busy} onClick={use}>
          {t("show:page.crewUse", { name })}
        </Press>
        <Press look="quiet" onClick={onClose}>
          {t("show:page.crewCancel")}
        </Press>
      </footer>
    </section>
  );
}
