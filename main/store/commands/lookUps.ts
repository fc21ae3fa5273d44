import type {
  Character,
  Production,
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
import { isText } from "../recordChecks.ts";
import { type CommandState, refuse } from "./command.ts";
import { listOf, numbered, withLists } from "./handEdited.ts";

/** What a command finds in the folder, or refuses to go on without. */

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
    plan: numbered(listOf(PROJECT_FILE, show.plan, isRecord)),
    places: listOf(PROJECT_FILE, show.places, isRecord),
  };
}

export const requireProduction = (state: CommandState, id: string): Production =>
  withLists(required(id, productionFile(id), (one) => state.production(one)));

/** Not what a sync tool left beside an episode: that bears no id for its name. */
const EPISODE_FILE = /^productions\/[a-z]+_[a-z0-9]+\.json$/i;

/** For changes that rest on every episode: one that does not read may be the one that counts. */
export function refuseUnreadableEpisodes(state: CommandState): void {
  const file = state.unreadable().find((one) => EPISODE_FILE.test(one));
  if (file !== undefined) refuse({ code: "unreadable", file });
}

export function requireCharacter(state: CommandState, id: string): Character {
  const file = characterFile(id);
  const character = required(id, file, (one) => state.character(one));
  return { ...character, images: listOf(file, character.images, isText) };
}

const requireTake = (state: CommandState, id: string): Take =>
  required(id, generationFile(id), (one) => state.generation(one));

interface ShotPlace {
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

type LandedTake = Take & { output: TakeOutput };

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
