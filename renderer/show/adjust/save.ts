/*
 * Writes an adjusted crew through the bridge and words the outcome for whoever opened the dialog.
 * `saveCrewAdjustment` cleans the rules once, then branches by target: an own crew is edited and
 * perhaps renamed, a new one is created, and a show gets an intent or, when it is closed, just a
 * saved copy. Refused answers of the own-crew calls become thrown errors by way of `accepted`. The
 * list of own crews is read again at the end, also after a failure, wherever one may have been
 * written.
 */
import { crewReadOf } from "../../../shared/crews/hashes.ts";
import type { OwnCrewResult } from "../../../shared/crews/ownAsks.ts";
import { cleanName, type OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import { cleanRules } from "../../../shared/crews/writerRules.ts";
import type { CrewAdjustment, IntentOf } from "../../../shared/intents.ts";
import { inLine } from "../../app/changeLine.ts";
import { applyAdjustCrew } from "../../app/folder.ts";
import type { Translate } from "../../app/words.ts";
import { refreshOwnCrews } from "../state/ownCrews.ts";
import type { Edits, Reading } from "./adjusting.ts";
import type { AdjustDone, AdjustTarget } from "./target.ts";
import { adjustedName, whenWords } from "./words.ts";

/** Has main keep what was adjusted. A failure is in main's words. */

export interface Save {
  /**
   * Its target decides which of the three ways of saving is taken.
   */
  reading: Reading;
  /**
   * The adjustment goes with each way of saving, but `clear` only with a show's intent.
   */
  edits: Edits;
  /** Of the crew of the creator's own, as it is typed. */
  name: string;
  /** Whether a show's crew is also kept as one of the creator's own. */
  saves: boolean;
  /** An own crew stays as it is, and another one is made of what was adjusted. */
  asNew: boolean;
  /** An own crew was written, and has yet to be renamed. */
  onWritten(file: OwnCrewFile): void;
}

/**
 * Narrows the union by its kind, so that each way of saving can take apart just the members its
 * target has.
 */
type Target<Kind extends AdjustTarget["kind"]> = Extract<AdjustTarget, { kind: Kind }>;

/** Null, where the show was left meanwhile. */
export async function saveCrewAdjustment(t: Translate, save: Save): Promise<AdjustDone | null> {
  const { target } = save.reading;
  const { adjustment } = save.edits;
  const clean = { ...adjustment, rules: cleanRules(adjustment.rules) };
  try {
    switch (target.kind) {
      case "own":
        // The await matters: without it, the `finally` below would refresh the list before the
        // crew is written.
        return await saveOwn(t, save, target, clean);
      case "new":
        return await saveNew(t, save, target, clean);
      case "show":
        return await saveOfShow(t, save, target, clean);
    }
  } finally {
    // Needed after a failure too, because an edit may have been kept before its rename was
    // refused. A show's crew that is not also saved leaves the own ones as they were.
    if (target.kind !== "show" || save.saves) await refreshOwnCrews();
  }
}

/**
 * Throws the answer's own message, so that callers go on with a success only.
 */
function accepted<Done extends object>(answer: OwnCrewResult<Done>): Done {
  if (!answer.ok) throw new Error(answer.message);
  return answer;
}

/**
 * The name in the written file wins. The typed one, cleaned, stands in where the file has none.
 */
const nameOf = ({ crew }: OwnCrewFile, typed: string): string => crew.name ?? cleanName(typed);

const savedAs = (file: OwnCrewFile, typed: string) => ({
  saved: { id: file.crew.id, rev: file.rev, name: nameOf(file, typed) },
});

async function saveOwn(
  t: Translate,
  { name, asNew, onWritten }: Save,
  { file }: Target<"own">,
  adjustment: CrewAdjustment,
): Promise<AdjustDone> {
  const { id } = file.crew;
  // The revision tells which state of the crew was edited. When `asNew` is false, the spread adds
  // no member at all.
  const ask = { id, rev: file.rev, adjustment, ...(asNew && { asNew: { name } }) };
  const written = accepted(await mivo.editOwnCrew(ask)).file;
  const typed = name.trim();
  // No rename is needed when a new crew took the name along, when the field is blank, or when the
  // name is unchanged: "Night " typed over "Night" is trimmed and ends here.
  if (asNew || !typed || typed === file.crew.name) {
    return { text: t("show:crewAdjust.done.edited", { name: nameOf(written, name) }) };
  }
  // Told before the rename is tried, so that the caller has the new revision even if the rename
  // then throws.
  onWritten(written);
  // Goes by the revision that the edit gave back, not by the one the dialog opened with.
  const renamed = accepted(await mivo.renameOwnCrew({ id, rev: written.rev, name })).file;
  return { text: t("show:crewAdjust.done.edited", { name: nameOf(renamed, name) }) };
}

async function saveNew(
  t: Translate,
  { name }: Save,
  { format, crew: base, starts }: Target<"new">,
  adjustment: CrewAdjustment,
): Promise<AdjustDone> {
  const { file } = accepted(await mivo.createOwnCrew({ format, base, adjustment, name, starts }));
  const made = { name: nameOf(file, name) };
  const text =
    format === "film"
      ? t("show:crewAdjust.done.created", made)
      : t("show:crewAdjust.done.createdSeason", made);
  return { text, ...savedAs(file, name) };
}

async function saveOfShow(
  t: Translate,
  { reading, edits, name, saves }: Save,
  { show, project }: Target<"show">,
  adjustment: CrewAdjustment,
): Promise<AdjustDone | null> {
  const { written } = reading;
  const read = crewReadOf(show, project.productions);
  // A closed show keeps its crew, so the adjustment is written as an own crew only. Nothing
  // changed in the show, and hence there is no inverse.
  if (written.isClosed) {
    const { file } = accepted(await mivo.saveCrew({ ...read, adjustment, name }));
    const text = t("show:crewAdjust.done.savedOnly", { name: nameOf(file, name) });
    return { text, ...savedAs(file, name) };
  }

  // Joins what was read of the show's crew with the adjusted members and the edits' `clear`. Both
  // ways below send this same intent.
  const intent: IntentOf<"adjustShowCrew"> = {
    type: "adjustShowCrew",
    ...read,
    ...adjustment,
    clear: edits.clear,
  };
  const when = whenWords(t, reading);
  if (!saves) {
    const done = await inLine((apply) => apply(intent));
    const text = t("show:crewAdjust.done.adjusted", { name: adjustedName(t, reading), when });
    // A null from `inLine` is passed on as it is, and becomes the null that `saveCrewAdjustment`
    // describes.
    return done && { text, ...(done.inverse && { inverse: done.inverse }) };
  }
  const done = await inLine(() => applyAdjustCrew(intent, name));
  // The name is cleaned here since it is told from what was typed, not from a file that came back.
  const made = cleanName(name);
  return (
    done && {
      text: t("show:crewAdjust.done.saved", { name: made, when }),
      ...(done.inverse && { inverse: done.inverse }),
      saved: { ...done.saved, name: made },
    }
  );
}
