import type { Character, Production, Sequence, Shot, Show } from "../../../shared/records.ts";
import { characterFile, PROJECT_FILE, productionFile } from "../paths.ts";
import type { CommandContext, CommandState, ShowChange } from "./command.ts";
import { locate } from "./lookUps.ts";

/** The records that a command changes, whole. */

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
