/*
 * Draws the head of a show around its crew: the line that names it, the menu, the offer of an
 * update and the undo of an answer. One state says which place is open. A change or an update
 * takes the room of the children below the title, while adjusting and the creator's own crews open
 * as dialogs. What was done comes back through `done` or `onAnswered`, which close the place,
 * replace the last news and keep what is needed to undo it.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from "react";
import type { ProjectView } from "../../shared/folder.ts";
import type { WindowIntent } from "../../shared/intents.ts";
import type { Show } from "../../shared/records.ts";
import { useAttempt } from "../app/attempt.ts";
import { useToast } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { crewDisplayName, draftStreaming, useCrewReleases } from "../ui/crews.ts";
import { focusablesIn, isFocusLost, keepFocus } from "../ui/focus.ts";
import { Press } from "../ui/Press.tsx";
import { CrewAdjustDialog } from "./adjust/CrewAdjustDialog.tsx";
import type { AdjustDone } from "./adjust/target.ts";
import { CrewChangePanel } from "./CrewChangePanel.tsx";
import { CrewMenu, type CrewPlace } from "./CrewMenu.tsx";
import { CrewUpdatePanel, type OfferAnswered } from "./CrewUpdatePanel.tsx";
import { crewChangesOf, NO_CREW_CHANGES } from "./rules/crewChanges.ts";
import { offerOf } from "./rules/crewUpdate.ts";
import { type CrewUndo, isUndoable, undoCrewChange } from "./state/crewUndo.ts";
import { readableOwnCrewsOf, useOwnCrews } from "./state/ownCrews.ts";
import { YourCrewsDialog } from "./YourCrewsDialog.tsx";
import "./ShowCrew.css";

interface ShowCrewProps {
  project: ProjectView;
  show: Show;
  edits: boolean;
  /** The line in which the crew is named. */
  facts: ReactNode;
  title: ReactNode;
  /** What stands below the title, where a change of the crew is decided meanwhile. */
  children: ReactNode;
}

/** The head of a show, with the presses that change its crew. */
export function ShowCrew({ project, show, edits, facts, title, children }: ShowCrewProps) {
  const { productions } = project;
  const t = useWords();
  const toast = useToast();
  const releases = useCrewReleases();
  const listed = useOwnCrews();
  const line = useRef<HTMLDivElement>(null);
  useEffect(() => keepFocus(line.current), []);
  // A single state for all the places, so that two of them can't be open at once.
  const [place, setPlace] = useState<CrewPlace | "update" | null>(null);
  // Kept apart from `answered`: this one is undone from the menu, an answer to an offer by a press
  // of its own.
  const [undo, setUndo] = useState<CrewUndo | null>(null);
  const [answered, setAnswered] = useState<OfferAnswered | null>(null);

  // Only the readable crews of the show's format can be chosen. Until the list has come it counts
  // as empty.
  const own = useMemo(() => readableOwnCrewsOf(listed ?? [], show.format), [listed, show.format]);
  const changes = useMemo(
    () => (edits ? crewChangesOf(show, productions, releases, listed ?? []) : NO_CREW_CHANGES),
    [edits, show, productions, releases, listed],
  );
  // Without `edits` there is no offer, so neither its line nor its panel can appear.
  const offer = useMemo(
    () => (edits ? offerOf(show, releases) : undefined),
    [edits, show, releases],
  );

  /** What was last done to the crew. It goes with what is done next: it would say the opposite of an Undo. */
  const news = useRef<() => void>(undefined);
  // `toast` gives back the function that takes its message away. It is called before the next
  // message, so one news at most is left from here.
  function tell(words: string): void {
    news.current?.();
    news.current = toast(words);
  }

  // The offer can go while its panel is open. `place` then still says "update", but this turns
  // false and the children come back.
  const isReviewing = place === "update" && offer !== undefined;

  // Looked up at the time of the call and not kept, since the presses in the line come and go.
  const firstPress = () => line.current && focusablesIn(line.current)[0];
  function close(): void {
    // The focus is checked a frame later, once the closed panel has left the page. It is moved
    // only if it was lost, so a creator who is already elsewhere isn't pulled back.
    setPlace(null);
    // The press that had the focus may have gone.
    requestAnimationFrame(() => isFocusLost() && firstPress()?.focus());
  }
  function done({ text, ...back }: AdjustDone): void {
    close();
    tell(text);
    // A result that has nothing to take back leaves the earlier undo in place. Whether that one
    // still fits is asked of the show at each drawing.
    if (back.inverse || back.saved) setUndo(back);
  }

  // False when neither panel is open, and then the children are drawn in its place.
  const panel =
    place === "change" ? (
      <CrewChangePanel project={project} show={show} own={own} onClose={close} onDone={done} />
    ) : (
      isReviewing && (
        <CrewUpdatePanel
          project={project}
          show={show}
          offer={offer}
          releases={releases}
          onAnswered={(answer) => {
            // Closing ends the review, and only then can the press that undoes this answer appear,
            // as it is hidden during one.
            close();
            tell(answer.text);
            setAnswered(answer);
          }}
        />
      )
    );
  // The line has a tabIndex of -1: it can be given the focus by code, but Tab passes over it. An
  // undo reaches the menu only while it still fits the show's crew.
  return (
    <>
      <div className="showCrew" ref={line} tabIndex={-1}>
        {facts}
        <CrewMenu
          project={project}
          show={show}
          changes={changes}
          undo={isUndoable(undo?.inverse, show) ? undo : null}
          onUndo={setUndo}
          onNews={tell}
          onOpen={setPlace}
        />
        {offer && (
          <span className="showCrew-offer">
            {t("show:page.crewUpdate.offer", {
              name: crewDisplayName(t, offer.release, show.format),
            })}{" "}
            <Press
              look="text"
              aria-expanded={isReviewing}
              onClick={() => (isReviewing ? close() : setPlace("update"))}
            >
              {t(isReviewing ? "show:page.crewUpdate.close" : "show:page.crewUpdate.review")}
            </Press>
          </span>
        )}
        {answered?.inverse && isUndoable(answered.inverse, show) && !isReviewing && (
          <UndoAnswer
            {...answered}
            inverse={answered.inverse}
            disabled={draftStreaming(project)}
            onUndone={() => {
              // The news tells of an answer that no longer holds, so it goes together with the
              // press.
              news.current?.();
              setAnswered(null);
            }}
          />
        )}
      </div>
      {title}
      {panel || children}
      {place === "adjust" && (
        <CrewAdjustDialog
          target={{ kind: "show", project, show }}
          restore={firstPress}
          onClose={close}
          onDone={done}
        />
      )}
      {place === "yours" && <YourCrewsDialog restore={firstPress} onClose={close} />}
    </>
  );
}

/** Takes back how an offer was answered. */
function UndoAnswer({
  answer,
  inverse,
  disabled,
  onUndone,
}: Pick<OfferAnswered, "answer"> & {
  inverse: WindowIntent;
  disabled: boolean;
  onUndone: () => void;
}) {
  const t = useWords();
  const { attempt, busy } = useAttempt();
  // `void` drops the result of the undo, so `attempt` is given a promise of nothing. What follows
  // an undo is left to `onUndone`.
  const undo = () => attempt(async () => void (await undoCrewChange({ inverse }, onUndone)));
  return (
    <Press look="quiet" small disabled={disabled || busy} onClick={undo}>
      {t(answer === "update" ? "show:page.crewUpdate.undo" : "show:page.crewUpdate.undoNotNow")}
    </Press>
  );
}
