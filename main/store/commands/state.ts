import type { Catalog } from "../../../shared/catalog/types.ts";
import type { CrewReleases } from "../../../shared/crews/crews.ts";
import type {
  IntentOf,
  IntentType,
  RefusalRecord,
  RestoreIntent,
  ShowIntent,
} from "../../../shared/intents.ts";
import type {
  Character,
  Crew,
  CrewStarts,
  FormatId,
  Production,
  ProjectFile,
  Sequence,
  Shot,
  Show,
  Take,
  TakeOutput,
} from "../../../shared/records.ts";
import { isRecordId } from "../../../shared/rules.ts";
import { FORMAT_IDS } from "../../../shared/show/formats.ts";
import { isRecord } from "../../../shared/values.ts";
import { characterFile, generationFile, PROJECT_FILE, productionFile } from "../paths.ts";

/** What a command is given, what it answers, and the steps that all commands share. A command writes nothing. */

/** The open folder's records. A reader of one record throws `UnreadableRecord` for one that does not read. */
export interface CommandState {
  file(): ProjectFile;
  character(id: string): Character | null;
  production(id: string): Production | null;
  generation(id: string): Take | null;
  characters(): Character[];
  productions(): Production[];
  /** The folder paths of the records that do not read. */
  unreadable(): string[];
}

export interface CommandContext {
  /** The time of the change: every record of one change gets the same. */
  now: string;
  newId(prefix: string): string;
  releases: CrewReleases;
  catalog: Catalog | undefined;
  /** A crew of one's own as a show's copy. */
  ownCrew(id: string, format: FormatId): Crew | undefined;
  /** The crew of one's own that is being saved together with the change. */
  ownAs?: { id: string; name: string; starts?: CrewStarts };
}

/** The whole record that a file is to hold after the change; null removes the file. */
export interface RecordChange {
  file: string;
  next: object | null;
}
export interface RecordPatch {
  changes: RecordChange[];
}

/** A change of the records that an Undo puts back. */
export type ShowChange =
  | { file: typeof PROJECT_FILE; next: ProjectFile }
  | { file: ReturnType<typeof characterFile>; next: Character | null }
  | { file: ReturnType<typeof productionFile>; next: Production | null };

export interface CommandResult {
  patch: RecordPatch;
  inverse: RestoreIntent | IntentOf<"editBrief"> | null;
  created?: Record<string, string>;
}

export type Command<T extends ShowIntent = ShowIntent> = (
  state: CommandState,
  intent: T,
  context: CommandContext,
) => CommandResult;
export type Commands<T extends IntentType> = { [K in T]: Command<IntentOf<K>> };

/** A command that may not be carried out. Its message is the refusal's code. */
export class Refused extends Error {
  override readonly name = "Refused";
  readonly refusal: RefusalRecord;

  constructor(refusal: RefusalRecord) {
    super(refusal.code);
    this.refusal = refusal;
  }
}

export function refuse(refusal: RefusalRecord): never {
  throw new Refused(refusal);
}

/** Refuses with the code that a test of a scene gave, when it gave one. */
export function refuseScene(
  code: "no_scenes" | "unknown_shot" | "scene_starts_here" | "scene_planned" | undefined,
): void {
  if (code !== undefined) refuse({ code });
}

/**
 * A list of a record that may have been edited by hand: one that is missing is empty, and one that holds something
 * else makes the record unreadable, for a change would lose it.
 */
function listOf<T>(file: string, list: T[] | null | undefined, fits: (item: T) => boolean): T[] {
  const found = list ?? [];
  return Array.isArray(found) && found.every(fits) ? found : refuse({ code: "unreadable", file });
}

const isText = (value: unknown): boolean => typeof value === "string";
/** What is read of a shot wherever one is judged: that it is one, and the words of its line. */
const isShot = (shot: Shot): boolean =>
  isRecord(shot) && (shot.line?.text === undefined || isText(shot.line.text));

export function withLists(production: Production): Production {
  const file = productionFile(production.id);
  const { watch } = production;
  return {
    ...production,
    ...(watch && { watch: { ...watch, shots: listOf(file, watch.shots, isRecord) } }),
    sequences: listOf(file, production.sequences, isRecord).map((sequence) => ({
      ...sequence,
      shots: listOf(file, sequence.shots, isShot).map((shot) => ({
        ...shot,
        characters: listOf(file, shot.characters, isText),
        takes: listOf(file, shot.takes, isText),
      })),
    })),
  };
}

function required<T extends { id: string }>(
  id: string,
  file: string,
  read: (id: string) => T | null,
): T {
  const record = isRecordId(id) ? read(id) : null;
  if (record === null) return refuse({ code: "unknown_record", file });
  // A copy made by hand still carries the id of its original, over which the change would be written.
  return record.id === id ? record : refuse({ code: "unreadable", file });
}

export function requireShow(state: CommandState): Show {
  const show = state.file().show ?? refuse({ code: "unknown_record", file: PROJECT_FILE });
  if (!FORMAT_IDS.includes(show.format)) refuse({ code: "unreadable", file: PROJECT_FILE });
  return {
    ...show,
    plan: listOf(PROJECT_FILE, show.plan, isRecord),
    places: listOf(PROJECT_FILE, show.places, isRecord),
  };
}
export const requireProduction = (state: CommandState, id: string): Production =>
  withLists(required(id, productionFile(id), (one) => state.production(one)));
export function requireCharacter(state: CommandState, id: string): Character {
  const file = characterFile(id);
  const character = required(id, file, (one) => state.character(one));
  return { ...character, images: listOf(file, character.images, isText) };
}
export const requireTake = (state: CommandState, id: string): Take =>
  required(id, generationFile(id), (one) => state.generation(one));

/* Changed records */

export function putShow(state: CommandState, show: Show | null): ShowChange {
  const file = state.file();
  const { show: _removed, ...without } = file;
  return { file: PROJECT_FILE, next: show === null ? without : { ...file, show } };
}

export const putProduction = (production: Production, context: CommandContext): ShowChange => ({
  file: productionFile(production.id),
  next: { ...production, updatedAt: context.now },
});

export const putCharacter = (character: Character): ShowChange => ({
  file: characterFile(character.id),
  next: character,
});

export interface ShotPlace {
  sequence: Sequence;
  index: number;
  shot: Shot;
}

export function locate(production: Production, shotId: string): ShotPlace {
  for (const sequence of production.sequences) {
    const index = sequence.shots.findIndex((shot) => shot.id === shotId);
    const shot = sequence.shots[index];
    if (shot !== undefined) return { sequence, index, shot };
  }
  return refuse({ code: "unknown_shot" });
}

/** The production with other shots in the place of one. */
export function replaceShot(
  production: Production,
  shotId: string,
  by: (shot: Shot, sequence: Sequence) => Shot[],
): Production {
  const { sequence, index, shot } = locate(production, shotId);
  const shots = sequence.shots.toSpliced(index, 1, ...by(shot, sequence));
  return {
    ...production,
    sequences: production.sequences.map((one) => (one === sequence ? { ...one, shots } : one)),
  };
}

export type LandedTake = Take & { output: TakeOutput };

export function landed(state: CommandState, takeId: string): LandedTake {
  const take = requireTake(state, takeId);
  if (take.status !== "succeeded" || !take.output?.path) return refuse({ code: "not_landed" });
  return { ...take, output: take.output };
}

/** The path of the picture that a slot is to hold; nothing clears the slot. */
export function picturePath(state: CommandState, takeId: string | null): string | undefined {
  if (takeId === null) return undefined;
  const take = landed(state, takeId);
  return take.kind === "image" ? take.output.path : refuse({ code: "not_a_picture" });
}
