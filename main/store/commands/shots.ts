import type { Production, Sequence, Shot } from "../../../shared/records.ts";
import {
  isEarlierPrint,
  pictureCurrent,
  pictureFingerprint,
} from "../../../shared/shots/freshness.ts";
import { FORMATS } from "../../../shared/show/formats.ts";
import { withoutEmptySplits } from "../../../shared/show/scenes.ts";
import { patched } from "../../../shared/values.ts";
import { changed } from "./changed.ts";
import {
  type CommandContext,
  type CommandResult,
  type CommandState,
  type Commands,
  refuse,
} from "./command.ts";
import { locate, requireProduction, requireShow } from "./lookUps.ts";
import { putProduction, replaceShot } from "./putRecords.ts";

/** The creator's edits of an episode's shots. */

const changeSequences = (
  state: CommandState,
  production: Production,
  sequences: Sequence[],
  context: CommandContext,
  created?: Record<string, string>,
): CommandResult => changed(state, [putProduction({ ...production, sequences }, context)], created);

export const SHOT_EDITS: Commands<
  "editShowShot" | "addShowShot" | "removeShowShot" | "moveShowShot"
> = {
  editShowShot(state, { productionId, shotId, patch }, context) {
    const production = requireProduction(state, productionId);
    const { sequences } = replaceShot(production, shotId, (shot, sequence) => {
      const edited = patched(withPresentPrint(state, shot, sequence), patch);
      // The requests are made from the words that the creator reads in the script.
      if (patch.description !== undefined) edited.prompt = patch.description;
      return [edited];
    });
    return changeSequences(state, production, sequences, context);
  },

  addShowShot(state, { productionId, afterShotId }, context) {
    const production = requireProduction(state, productionId);
    const shot: Shot = {
      id: context.newId("shot"),
      description: "",
      prompt: "",
      durationSec: FORMATS[requireShow(state).format].shotSec.min,
      camera: "",
      characters: [],
      takes: [],
      status: "planned",
    };
    const sequences =
      afterShotId === undefined
        ? putLast(production, shot, context)
        : replaceShot(production, afterShotId, (before) => [before, shot]).sequences;
    return changeSequences(state, production, sequences, context, { shotId: shot.id });
  },

  removeShowShot(state, { productionId, shotId }, context) {
    const production = requireProduction(state, productionId);
    const without = withoutShot(production, shotId);
    return changeSequences(state, production, withoutEmptySplits(without), context);
  },

  moveShowShot(state, { productionId, shotId, toIndex }, context) {
    const production = requireProduction(state, productionId);
    if (!Number.isFinite(toIndex)) refuse({ code: "unknown_shot" });
    const { shot } = locate(production, shotId);
    const moved = putAt(withoutShot(production, shotId), shot, Math.max(0, Math.trunc(toIndex)));
    return changeSequences(state, production, withoutEmptySplits(moved), context);
  },
};

/** A print of the older form that still holds is taken anew, so that the edit is judged by the present one. */
function withPresentPrint(state: CommandState, shot: Shot, sequence: Sequence): Shot {
  if (!shot.pictureOf || !isEarlierPrint(shot.pictureOf)) return shot;
  const show = requireShow(state);
  const characters = state.characters();
  return pictureCurrent(shot, show, characters, sequence)
    ? { ...shot, pictureOf: pictureFingerprint(shot, show, characters, sequence) }
    : shot;
}

/** At the end of the last sequence, or in a first one where there is none. */
function putLast(
  { sequences, title, logline }: Production,
  shot: Shot,
  { newId }: CommandContext,
): Sequence[] {
  const last = sequences.at(-1);
  return last
    ? [...sequences.slice(0, -1), { ...last, shots: [...last.shots, shot] }]
    : [{ id: newId("seq"), title, summary: logline, shots: [shot] }];
}

const withoutShot = (production: Production, shotId: string): Sequence[] =>
  replaceShot(production, shotId, () => []).sequences;

/** At a flat index over all sequences; one at a boundary ends the earlier sequence. */
function putAt(sequences: Sequence[], shot: Shot, toIndex: number): Sequence[] {
  let index = toIndex;
  const last = sequences.length - 1;
  const at = sequences.findIndex(({ shots }, i) => {
    if (index <= shots.length || i === last) return true;
    index -= shots.length;
    return false;
  });
  return sequences.map((sequence, i) =>
    i === at ? { ...sequence, shots: sequence.shots.toSpliced(index, 0, shot) } : sequence,
  );
}
