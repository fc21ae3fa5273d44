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
  Take,
} from "../../../shared/records.ts";
import type { characterFile, PROJECT_FILE, productionFile } from "../paths.ts";

/** What a command is given and what it answers. A command writes nothing. */

/** The open folder's records. A reader of one record throws `UnreadableRecord` for one that does not read. */
export interface CommandState {
  file(): ProjectFile;
  character(id: string): Character | null;
  production(id: string): Production | null;
  generation(id: string): Take | null;
  characters(): Character[];
  productions(): Production[];
  generations(): Take[];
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
interface RecordChange {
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
