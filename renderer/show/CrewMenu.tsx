/*
 * Offers the ways to change a show's crew, and two buttons beside the menu that act at once. The
 * menu items only tell the parent which place to open; going back to the released crew and undoing
 * the last change are sent from here. Both pass through `run`, which shares one busy state and one
 * way to treat a stale refusal. The undo itself is held by the parent, which gets a new one, or
 * null, through `onUndo`.
 */
import { FORMAT_CREWS } from "../../shared/crews/crews.ts";
import { crewReadOf } from "../../shared/crews/hashes.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { Show } from "../../shared/records.ts";
import { useAttempt } from "../app/attempt.ts";
import { change } from "../app/changeLine.ts";
import { isStaleRefusal } from "../app/folder.ts";
import { useToast } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { crewDisplayName, draftStreaming } from "../ui/crews.ts";
import { MenuItem } from "../ui/MenuItem.tsx";
import { MenuPress } from "../ui/MenuPress.tsx";
import { MenuSeparator } from "../ui/MenuSeparator.tsx";
import { Press } from "../ui/Press.tsx";
import { type CrewChanges, releasedCrewOf } from "./rules/crewChanges.ts";
import { type CrewUndo, undoCrewChange } from "./state/crewUndo.ts";

/** Where the creator changes a crew. */
export type CrewPlace = "adjust" | "change" | "yours";

interface CrewMenuProps {
  project: ProjectView;
  show: Show;
  changes: CrewChanges;
  undo: CrewUndo | null;
  onUndo(undo: CrewUndo | null): void;
  onNews(words: string): void;
  onOpen(place: CrewPlace): void;
}

/** Changes the crew of a show, and takes the last change back. */
export function CrewMenu({ project, show, changes, undo, onUndo, onNews, onOpen }: CrewMenuProps) {
  const { format } = show;
  const t = useWords();
  const toast = useToast();
  const { attempt, busy } = useAttempt();
  const isWriting = draftStreaming(project);
  // Names the released crew, not one of the creator's own, because the texts below speak of going
  // back to it or updating it. Where `releasedCrewOf` finds none, the first crew of the format
  // stands in.
  const name = crewDisplayName(
    t,
    { id: releasedCrewOf(show) ?? FORMAT_CREWS[format][0].id },
    format,
  );

  // A stale refusal ends here as a cautionary toast. Other errors are thrown on to `attempt`, so
  // they are not mistaken for a show that has moved on.
  const run = (action: () => Promise<void>) =>
    attempt(async () => {
      try {
        await action();
      } catch (error) {
        if (!isStaleRefusal(error)) throw error;
        toast(t("show:crewAdjust.done.stale"), "caution");
      }
    });

  const goBack = () =>
    run(async () => {
      const done = await change({
        type: "resetShowCrew",
        ...crewReadOf(show, project.productions),
      });
      if (!done) return;
      // Going back can itself be undone, so its inverse replaces the undo held until now. If the
      // change brings no inverse, the older undo is dropped too, since it belonged to the crew
      // before this step.
      onUndo(done.inverse && { inverse: done.inverse });
      onNews(t("show:crewMenu.backDone", { name }));
    });

  // `undoCrewChange` is handed the means to clear the undo and decides when to call it. Without
  // words from it, no news is given.
  const takeBack = (last: CrewUndo) =>
    run(async () => {
      const words = await undoCrewChange(last, () => onUndo(null));
      if (words) onNews(words);
    });

  const adjustHint =
    format === "film" ? "show:crewMenu.adjustHintFilm" : "show:crewMenu.adjustHint";
  // Tells whether any item stands above "yours". It also decides on the separator, so a menu with
  // "yours" alone doesn't begin with a line.
  const changesShow = changes.adjust || changes.updateFirst || changes.change;
  return (
    <>
      {(changesShow || changes.yours) && (
        <MenuPress
          look="quiet"
          small
          disabled={busy}
          menu={t("show:crewMenu.label")}
          items={(close) => {
            // Makes the handler for one item: the menu closes first, then the place opens.
            const open = (place: CrewPlace) => () => {
              close();
              onOpen(place);
            };
            // With `updateFirst` but not `adjust`, the first item is still listed but disabled,
            // and its small text tells of the update in place of the usual hint.
            return (
              <>
                {(changes.adjust || changes.updateFirst) && (
                  <MenuItem disabled={!changes.adjust || isWriting} onSelect={open("adjust")}>
                    {t("show:crewMenu.adjust")}
                    <small>
                      {changes.updateFirst ? t("show:crewMenu.update", { name }) : t(adjustHint)}
                    </small>
                  </MenuItem>
                )}
                {changes.change && (
                  <MenuItem disabled={isWriting} onSelect={open("change")}>
                    {t("show:crewMenu.change")}
                    <small>{t("show:crewMenu.changeHint")}</small>
                  </MenuItem>
                )}
                {changes.yours && (
                  <>
                    {changesShow && <MenuSeparator />}
                    <MenuItem onSelect={open("yours")}>
                      {t("show:crewMenu.yours")}
                      <small>{t("show:crewMenu.yoursHint")}</small>
                    </MenuItem>
                  </>
                )}
              </>
            );
          }}
        >
          {t("show:crewMenu.button")}
        </MenuPress>
      )}
      {changes.back && (
        <Press look="quiet" small disabled={busy || isWriting} onClick={goBack}>
          {t("show:crewMenu.back", { name })}
        </Press>
      )}
      {undo && (
        <Press look="quiet" small disabled={busy || isWriting} onClick={() => takeBack(undo)}>
          {t("show:crewMenu.undo")}
        </Press>
      )}
    </>
  );
}
