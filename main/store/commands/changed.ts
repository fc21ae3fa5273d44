/*
 * Builds the answer of a command together with the inverse that undoes it, and carries that
 * inverse out. The state still holds the old records while a patch is made, so those become what
 * an Undo puts back and the new ones what it expects to find. On the way back each record is
 * compared with the expected one, and the restore is refused when a change since then is more than
 * an arrival. A restore answers through `changed` as well, so it can be undone in turn.
 */
import type { RestoredRecords, RestoreIntent } from "../../../shared/intents.ts";
import type { Production } from "../../../shared/records.ts";
import { isRecordId } from "../../../shared/rules.ts";
import { isOwnPicture } from "../../../shared/takes/ownPictures.ts";
import { same } from "../../../shared/values.ts";
import { heldForCheck } from "../../../shared/writer/originality.ts";
import { characterFile, PROJECT_FILE, productionFile } from "../paths.ts";
import { UnreadableRecord } from "../recordFiles.ts";
import { wholeShow } from "../wholeRecords.ts";
import { type Arrivals, onlyArrived, toCharacter, toProduction, toShow } from "./arrived.ts";
import {
  type Command,
  type CommandResult,
  type CommandState,
  refuse,
  type ShowChange,
} from "./command.ts";
import { withLists } from "./handEdited.ts";
import { putShow } from "./putRecords.ts";

/** Every change answers with the Undo that puts back the records as they were, and never over later work. */

type CharacterChange = Extract<ShowChange, { file: `characters/${string}` }>;

const ofShow = (change: ShowChange): change is Extract<ShowChange, { file: typeof PROJECT_FILE }> =>
  change.file === PROJECT_FILE;
/**
 * `changed` takes whatever is neither this nor the project file for a production, so a new kind of
 * record needs its own branch there.
 */
const ofCharacter = (change: ShowChange): change is CharacterChange =>
  change.file.startsWith("characters/");

/**
 * Takes what stands between the slash and the ending: `characters/char_tom.json` gives `char_tom`.
 */
const idOf = ({ file }: ShowChange): string => file.slice(file.indexOf("/") + 1, -".json".length);

/** The answer of a command that makes these changes. */
export function changed(
  state: CommandState,
  changes: ShowChange[],
  created?: Record<string, string>,
): CommandResult {
  const records: RestoredRecords = {};
  const expect: RestoredRecords = {};
  for (const change of changes) {
    const id = idOf(change);
    if (ofShow(change)) {
      // A folder without a show is noted as null, because undefined tells `allPutBack` that the
      // show was no part of the change.
      records.show = state.file().show ?? null;
      expect.show = change.next.show ?? null;
    } else if (ofCharacter(change)) {
      // Null here means that the change creates the character, so its Undo removes the file.
      records.characters = [...(records.characters ?? []), { id, record: state.character(id) }];
      expect.characters = [...(expect.characters ?? []), { id, record: change.next }];
    } else {
      records.productions = [...(records.productions ?? []), { id, record: state.production(id) }];
      expect.productions = [...(expect.productions ?? []), { id, record: change.next }];
    }
  }
  return {
    patch: { changes },
    inverse: changes.length > 0 ? { type: "restoreShowRecords", records, expect } : null,
    ...(created && { created }),
  };
}

interface Restored<T> {
  id: string;
  record: T | null;
}

/**
 * The id becomes part of a file path and the record is written under it, so both have to agree
 * before anything is looked up.
 */
function safeRestoreId({ id, record }: Restored<{ id: string }>): string {
  if (!isRecordId(id) || (record !== null && record.id !== id)) {
    refuse({ code: "unknown_record", file: id });
  }
  return id;
}

/** A record as an Undo puts it back, with what arrived since: that is nobody's work that it could take back. */
interface PutBack<T> {
  record: T | null;
  /** Nobody else has worked on it since the change that is undone. */
  stands: boolean;
}

function putBack<T>(
  arrivals: Arrivals<T>,
  record: T | null,
  left: T | null | undefined,
  now: T | null,
): PutBack<T> {
  // Undefined means that the intent names no expectation for this record, while null expects the
  // file to be gone.
  if (left !== undefined && same(now, left)) return { record, stands: true };
  // Arrivals can be merged only into three existing records. One that was created by the change
  // and edited since, for example, has no `record` and does not stand.
  if (!record || !left || !now) return { record, stands: false };
  const stands = onlyArrived(arrivals, left, now) && !arrivals.loses?.(record, left, now);
  // The merged record is given even when it does not stand, so callers look at `stands` before
  // using it.
  return { record: arrivals.added(record, left, now), stands };
}

function allPutBack({ records, expect }: RestoreIntent, state: CommandState) {
  const each = <T extends { id: string }>(
    arrivals: Arrivals<T>,
    restored: readonly Restored<T>[] = [],
    expected: readonly Restored<T>[] = [],
    now: (id: string) => T | null,
  ) =>
    restored.map((entry) => {
      const id = safeRestoreId(entry);
      const left = expected.find((one) => one.id === id)?.record;
      return { id, ...putBack(arrivals, entry.record, left, now(id)) };
    });
  const { show, characters, productions } = records;
  return {
    show:
      show === undefined
        ? undefined
        : putBack(toShow, show, expect.show, state.file().show ?? null),
    characters: each(toCharacter, characters, expect.characters, (id) => state.character(id)),
    productions: each(toProduction, productions, expect.productions, (id) => state.production(id)),
  };
}

/** Whether the folder still holds every record as the change that is undone left it. */
export function restoreUnchanged(intent: RestoreIntent, state: CommandState): boolean {
  const { show, characters, productions } = allPutBack(intent, state);
  // An intent without records counts as unchanged, since `every` holds for an empty list.
  return [...(show ? [show] : []), ...characters, ...productions].every(({ stands }) => stands);
}

function isCreatorsOwn(state: CommandState, takeId: string): boolean {
  try {
    const take = isRecordId(takeId) ? state.generation(takeId) : null;
    return take !== null && isOwnPicture(take);
  } catch (error) {
    // A take that does not read is not counted as the creator's own, so its picture still needs
    // the check.
    if (error instanceof UnreadableRecord) return false;
    throw error;
  }
}

/** Whether the restored production puts a picture on a shot that the shot does not hold now. The creator's own are free. */
function givesStill(
  state: CommandState,
  current: Production | null,
  restored: Production,
): boolean {
  const shotsOf = (production: Production) =>
    withLists(production).sequences.flatMap(({ shots }) => shots);
  // Shots are matched by id across the whole production, so moving one to another sequence gives
  // it no picture. Without a current production every restored picture counts as held by nobody.
  const held = new Map((current ? shotsOf(current) : []).map(({ id, picture }) => [id, picture]));
  return shotsOf(restored).some(
    ({ id, picture }) => picture && picture !== held.get(id) && !isCreatorsOwn(state, picture),
  );
}

/** Puts back the records of a change. Its own inverse is the Redo. */
export const restoreShowRecords: Command<RestoreIntent> = (state, intent) => {
  if (!restoreUnchanged(intent, state)) refuse({ code: "moved_since" });
  const { show, characters, productions } = allPutBack(intent, state);

  // Compares with the character as it is now: a restore that would drop its `realPerson` mark is
  // refused whole.
  const takesBackRealPerson = characters.some(
    ({ id, record }) => record && !record.realPerson && state.character(id)?.realPerson,
  );
  if (takesBackRealPerson) refuse({ code: "moved_since" });

  const showThen = show ? show.record : state.file().show;
  // The cast as it will be after the restore: restored characters replace those of the same id,
  // and null ones drop out.
  const castThen = [
    ...state.characters().filter(({ id }) => !characters.some((entry) => entry.id === id)),
    ...characters.flatMap(({ record }) => record ?? []),
  ];
  // Judges the show and cast that the restore would leave, not those of now, because the restore
  // itself can bring back a state that is held.
  if (showThen && heldForCheck(wholeShow(showThen), castThen)) {
    const draws = productions.some(
      ({ id, record }) => record && givesStill(state, state.production(id), record),
    );
    if (draws) refuse({ code: "check_first" });
  }

  return changed(state, [
    ...(show ? [putShow(state, show.record)] : []),
    ...characters.map(({ id, record }) => ({ file: characterFile(id), next: record })),
    ...productions.map(({ id, record }) => ({ file: productionFile(id), next: record })),
  ]);
};
