/*
 * Lets a creator change a crew and confirms it in one press. The target is read into a reading,
 * the controls change only the edits, and adjust combines both into what is drawn, priced and
 * judged. Reading and edits belong together: if the target moves on meanwhile, confirming stops
 * until it is read again. Unsaved edits are kept outside the component while they differ from the
 * start, and are forgotten on saving or discarding.
 */
import { useDeferredValue, useEffect, useId, useMemo, useRef, useState } from "react";
import { CREW_ROLES } from "../../../shared/crews/crews.ts";
import { cleanName } from "../../../shared/crews/ownFile.ts";
import type { CrewAdjustment } from "../../../shared/intents.ts";
import { type Patch, patched } from "../../../shared/values.ts";
import { isStaleRefusal } from "../../app/folder.ts";
import { useStore } from "../../app/store.tsx";
import { AboutFilm, type Translate, useWords } from "../../app/words.ts";
import type { TypicalCosts } from "../../takes/typical.ts";
import { crewDisplayName, useCrewReleases } from "../../ui/crews.ts";
import { Dialog, type DialogProps } from "../../ui/Dialog.tsx";
import { IconButton } from "../../ui/IconButton.tsx";
import { CloseIcon } from "../../ui/icons.ts";
import { formatUsd } from "../../ui/money.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { showTitleText } from "../../ui/wording/shows.ts";
import { ConfirmFoot, DiscardFoot, MovedFoot } from "./AdjustFoot.tsx";
import { AdjustSection } from "./AdjustSection.tsx";
import { adjust, backToRelease, type Edits, readTarget, startOf } from "./adjusting.ts";
import { costWith, useCosts } from "./costs.ts";
import { PaceAndSound } from "./PaceAndSound.tsx";
import { RoleRow } from "./RoleRow.tsx";
import { overrideOfRole, roleCost, roleLabel } from "./roles.ts";
import { CrewNameField, SaveAsOwnCrew } from "./SaveAsOwnCrew.tsx";
import { ShowOverrides } from "./ShowOverrides.tsx";
import { saveCrewAdjustment } from "./save.ts";
import { type AdjustDone, type AdjustTarget, adjustTargetKey, formatOf } from "./target.ts";
import { forgetAdjustment, keepAdjustment, unsavedAdjustment } from "./unsavedAdjustment.ts";
import { WritingRulesEditor } from "./WritingRulesEditor.tsx";
import {
  changesDesign,
  confirmWords,
  footPriceWords,
  goneWords,
  releaseName,
  releaseWords,
  scopeWords,
  titleWords,
} from "./words.ts";
import "./CrewAdjustDialog.css";

/**
 * The name that the field starts with: a crew of one's own keeps its name as it is, while the
 * other kinds get a proposal, cleaned because it is built from a crew's name or a show's title.
 */
function startName(t: Translate, target: AdjustTarget): string {
  switch (target.kind) {
    case "own":
      return target.file.crew.name ?? "";
    case "new": {
      const name = crewDisplayName(t, { id: target.crew }, target.format);
      return cleanName(t("show:crewAdjust.save.defaultNew", { name }));
    }
    case "show":
      return cleanName(t("show:crewAdjust.save.default", { title: showTitleText(target.show) }));
  }
}

interface CrewAdjustDialogProps {
  /** As it is now: a show may change while the dialog is open. */
  target: AdjustTarget;
  /**
   * Called when the dialog is to go without a result: nothing is left to ask, or the creator chose
   * to discard.
   */
  onClose(): void;
  /**
   * Called after a save went through. The parent takes the dialog away here, as onClose isn't
   * called as well.
   */
  onDone(done: AdjustDone): void;
  restore?: DialogProps["restore"];
}

/** Changes a crew role by role, with what an episode costs then. Nothing is kept before its confirming press. */
export const CrewAdjustDialog = (props: CrewAdjustDialogProps) => (
  <AboutFilm value={formatOf(props.target) === "film"}>
    <AdjustDialog {...props} />
  </AboutFilm>
);

/**
 * Separate from CrewAdjustDialog so that its hooks run below AboutFilm: a component can't read a
 * context value that it provides itself.
 */
function AdjustDialog({ target, onClose, onDone, restore }: CrewAdjustDialogProps) {
  const { toast, catalog: known } = useStore();
  const catalog = known ?? undefined;
  const t = useWords();
  const titleId = useId();
  const releases = useCrewReleases();
  // Looked up once, on the first render. The effect below writes to the same place, so a later
  // look would find this dialog's own edits.
  const [unsaved] = useState(() => unsavedAdjustment(target));
  // What the edits were made against. It stays put when the target prop changes, and moves only
  // through readAgain.
  const [readAs, setReadAs] = useState(target);
  const reading = useMemo(() => readTarget(readAs, releases, catalog), [readAs, releases, catalog]);
  // The key kept with unsaved edits wins over the key of the present target. Edits restored onto a
  // show that has changed since are therefore seen as moved from the first render.
  const [readKey, setReadKey] = useState(unsaved?.key ?? adjustTargetKey(target));
  const [edits, setEdits] = useState(() => unsaved?.edits ?? startOf(reading));
  const [isKept, setKept] = useState(unsaved?.isKept ?? false);
  const [name, setName] = useState(() => unsaved?.name ?? startName(t, target));
  // Opens the rules when edits are restored, as a change among them would otherwise be out of
  // sight.
  const [areRulesOpen, setRulesOpen] = useState(unsaved !== undefined);
  const [asksToDiscard, setAsksToDiscard] = useState(false);
  const [busy, setBusy] = useState(false);
  /** Where the creator was when the dialog asked whether to discard. */
  const asked = useRef<Element | null>(null);

  const { context, format, base, release, written } = reading;
  const { adjustment, clear } = edits;
  const { models, rules } = adjustment;
  // Memoized so that the deferred value below changes only when its inputs do. A new object on
  // each render would set off another deferred render each time.
  const adjusted = useMemo(() => adjust(reading, edits, catalog), [reading, edits, catalog]);
  // What is typed is drawn before it is priced.
  const costs = useCosts(reading, useDeferredValue(adjusted), catalog);
  const { isChanged, yours, kept, refusal, unavailable } = adjusted;
  const crewName = releaseName(t, reading);

  // What this dialog saves is told before it is answered, and is no news here.
  const isMoved = !busy && adjustTargetKey(target) !== readKey;
  // Whether the confirming press also saves a crew of one's own. It does so for a show alone, by
  // choice, or of necessity once the season is closed and no episode is left to use the change.
  const saves = reading.target.kind === "show" && (written.isClosed || isKept);
  // Spaces around the name are no renaming: " Harbour nights " equals "Harbour nights".
  const isRenamed =
    reading.target.kind === "own" && name.trim() !== (reading.target.file.crew.name ?? "");
  // An empty name stands in the way only where a name is used. A show that is adjusted without
  // saving its crew needs none.
  const hasName = name.trim() !== "" || (reading.target.kind === "show" && !saves);
  // One reason to press is enough, but every obstacle has to be gone. In a closed show, saves is
  // such a reason even with nothing changed. A role without a cost yields undefined, which differs
  // from null and passes; a role whose cost has a null usd blocks the press.
  const canConfirm =
    !isMoved &&
    (isChanged || saves || isRenamed) &&
    !refusal &&
    !unavailable &&
    // The voices and the music are not the crew's: one that has no price keeps nobody from adjusting it.
    costs.adjusted !== null &&
    CREW_ROLES.every((role) => roleCost(costs.adjusted, role)?.usd !== null) &&
    hasName;

  // Builds on the edits as they are when the update runs, so two changes before the next render
  // both count. What is cleared of the show's own models stays as it was.
  const change = (patch: Patch<CrewAdjustment>) =>
    setEdits((before) => ({ ...before, adjustment: patched(before.adjustment, patch) }));

  // Moves the reading and its key together; one without the other would show the target as moved,
  // or hide that it was. Without changes handed over, the edits start afresh from the next target,
  // read here directly because the memoized reading catches up only on the next render.
  function readAgain(next: AdjustTarget, changes?: Edits): void {
    setReadAs(next);
    setReadKey(adjustTargetKey(next));
    setEdits(changes ?? startOf(readTarget(next, releases, catalog)));
  }

  // In a closed season, saves is set by the show and not by the creator, so alone it is nothing to
  // lose.
  const isUnsaved = isChanged || (saves && !written.isClosed) || isRenamed;
  // Runs after each change, so a page that ends midway loses nothing. Taking every change back
  // forgets the entry too, and the next dialog then starts from the target.
  useEffect(() => {
    if (isUnsaved) keepAdjustment(reading.target, { edits, isKept, name, key: readKey });
    else forgetAdjustment(reading.target);
  }, [isUnsaved, reading, edits, isKept, name, readKey]);

  function discard(): void {
    forgetAdjustment(reading.target);
    onClose();
  }

  // While a save is under way it closes without asking: the save is already sent, and the question
  // could not call it back.
  function askToClose(): void {
    if (!isUnsaved || busy) {
      onClose();
      return;
    }
    // Closing a second time while the question stands must not overwrite this, or the focus would
    // return to a button of the question, which is gone by then.
    if (!asksToDiscard) asked.current = document.activeElement;
    setAsksToDiscard(true);
  }

  function keepEditing(): void {
    setAsksToDiscard(false);
    // The active element can be null or something that isn't HTML; then the focus is left where it
    // is.
    if (asked.current instanceof HTMLElement) asked.current.focus();
  }

  async function save(asNew: boolean): Promise<void> {
    // Besides disabling the press, this keeps isMoved false, so the changed show that the save
    // itself brings about isn't taken for a change by someone else.
    setBusy(true);
    try {
      const done = await saveCrewAdjustment(t, {
        reading,
        edits,
        name,
        saves,
        asNew,
        // The content can be written and the renaming still fail. The dialog then goes on from the
        // written file with the same edits, so the next try sends its revision: 4 after a first
        // save from 3.
        onWritten: (file) => readAgain({ kind: "own", file }, edits),
      });
      forgetAdjustment(reading.target);
      if (done) onDone(done);
    } catch (error) {
      // Only a failure ends the busy state. The edits are all still there for another try.
      setBusy(false);
      // A stale refusal means that the target changed before the save arrived, which calls for a
      // caution and not for an error.
      if (isStaleRefusal(error)) toast(t("show:crewAdjust.done.stale"), "caution");
      else toast(bridgeErrorText(error), "error");
    }
  }

  function foot() {
    // The question comes first, even when the show has moved, because it answers the creator's own
    // press. The confirming foot comes last, as it makes sense only for a reading that still
    // holds.
    if (asksToDiscard) {
      return <DiscardFoot onKeep={keepEditing} onDiscard={discard} />;
    }
    if (isMoved) return <MovedFoot onReadAgain={() => readAgain(target)} />;
    // Going back needs a release to go back to and something that differs from it. A crew of one's
    // own gets no such press.
    const hasBack = release && yours.size > 0 && target.kind !== "own";
    return (
      <ConfirmFoot
        back={hasBack ? crewName : undefined}
        onBack={() => setEdits(backToRelease(reading))}
        gone={goneWords(t, edits, adjusted, catalog)}
        price={footPriceWords(t, reading, { ...costs, isChanged })}
        words={confirmWords(t, reading, { isChanged, saves })}
        enabled={canConfirm}
        busy={busy}
        onConfirm={() => save(false)}
        onSaveAsNew={target.kind === "own" ? () => save(true) : undefined}
      />
    );
  }

  return (
    <Dialog className="crewAdjust" labelledBy={titleId} onCancel={askToClose} restore={restore}>
      <header>
        <div>
          <h2 id={titleId}>{titleWords(t, reading)}</h2>
          <p>{releaseWords(t, reading)}</p>
        </div>
        <IconButton label={t("show:crewAdjust.close")} onClick={askToClose}>
          <CloseIcon />
        </IconButton>
      </header>
      <div>
        <p>{scopeWords(t, reading)}</p>
        {target.kind === "show" && changesDesign(reading, edits, adjusted) && (
          <p>{t("show:crewAdjust.scope.references")}</p>
        )}
        <PaceAndSound
          reading={reading}
          adjustment={adjustment}
          adjusted={adjusted}
          catalog={catalog}
          crewName={crewName}
          onChange={change}
        />
        <AdjustSection
          title={t("show:crewAdjust.roles.title")}
          aside={t("show:crewAdjust.roles.cost")}
        >
          {CREW_ROLES.map((role) => (
            <RoleRow
              key={role}
              role={role}
              format={format}
              adjustment={adjustment}
              release={release}
              catalog={catalog}
              crewName={crewName}
              show={context}
              cost={roleCost(costs.adjusted, role)}
              yours={yours.has(role)}
              hidden={overrideOfRole(role, kept)}
              onChange={(model) => change({ models: { ...models, [role]: model } })}
              price={(model) => costWith(reading, edits, catalog, role, model)}
            />
          ))}
          <ShowOverrides
            models={context.models}
            clear={clear}
            catalog={catalog}
            onClear={(next) => setEdits({ ...edits, clear: next })}
          />
          {costs.adjusted && <AlsoPaid costs={costs.adjusted} />}
          {refusal?.code === "model_unfit" && (
            <p role="status" className="crewAdjust-unfit">
              {t("show:crewAdjust.roles.unfit", { role: roleLabel(t, refusal.role) })}
            </p>
          )}
        </AdjustSection>
        <AdjustSection title={t("show:crewAdjust.writing.title")}>
          <WritingRulesEditor
            open={areRulesOpen}
            onToggle={() => setRulesOpen(!areRulesOpen)}
            rules={rules}
            base={base.rules}
            crewName={crewName}
            yours={yours.has("rules")}
            onChange={(next) => change({ rules: next })}
          />
        </AdjustSection>
        {reading.target.kind === "show" ? (
          <AdjustSection>
            <SaveAsOwnCrew
              on={saves}
              forced={written.isClosed}
              onToggle={setKept}
              name={name}
              onName={setName}
              show={reading.target.show}
            />
          </AdjustSection>
        ) : (
          <AdjustSection title={t("show:crewAdjust.save.name")}>
            <CrewNameField name={name} onName={setName} />
          </AdjustSection>
        )}
      </div>
      {foot()}
    </Dialog>
  );
}

/** What no role of the crew's stands for. */
function AlsoPaid({ costs: { voicesAndMusic, retakes, prep } }: { costs: TypicalCosts }) {
  // Takes these costs from the adjusted episode, so they follow the edits like the costs of the
  // roles.
  const t = useWords();
  // Compares with null and not for falsiness: an amount of 0 is a price and is written as one,
  // while null says that there is none.
  const about = (usd: number | null): string =>
    usd === null
      ? t("show:crewAdjust.roles.unpriced")
      : t("show:crewAdjust.roles.about", { amount: formatUsd(usd) });
  return (
    <p className="crewAdjust-also">
      {t("show:crewAdjust.roles.also", {
        voices: about(voicesAndMusic),
        retakes: about(retakes),
        prep: about(prep),
      })}
    </p>
  );
}
