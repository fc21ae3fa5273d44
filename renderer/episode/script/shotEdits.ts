import type { Shot, SpokenLine } from "../../../shared/records.ts";
import type { Patch } from "../../../shared/values.ts";
import { productionIn, shotsOf } from "../../takes/slots.ts";
import type { EditableTextProps } from "../../ui/EditableText.tsx";
import type { EpisodeEdits } from "../state/changes.ts";
import { lineWith, type ShotPatch, shotChange, shotText, spokenText } from "./texts.ts";

type TextField = Pick<EditableTextProps, "text" | "line" | "saysKeep">;

/** How the fields of one shot change it: each at its turn, from the shot as it is by then. */
export interface ShotEdits {
  /** For a press. A failure is told in a toast. */
  change(made: (shot: Shot) => ShotPatch): Promise<unknown>;
  changeLine(made: (line: SpokenLine, shot: Shot) => Patch<SpokenLine>): Promise<unknown>;
  /** For an `EditableText`. */
  text(key: "description" | "camera" | "sound"): TextField;
  lineText(key: "text" | "delivery"): TextField;
  /** Past its neighbour. */
  move(step: 1 | -1): Promise<unknown>;
}

/** What each field of a shot is given, with the shot's number. */
export interface ShotField {
  shot: Shot;
  n: number;
  writable: boolean;
  edits: ShotEdits;
}

export function shotEdits(
  { act, change }: Pick<EpisodeEdits, "act" | "change">,
  productionId: string,
  shotId: string,
): ShotEdits {
  const edit = (made: (shot: Shot) => ShotPatch) => act(shotChange(productionId, shotId, made));
  return {
    change: edit,
    changeLine: (made) => edit(lineWith(made)),
    text: (key) => ({ text: shotText(productionId, shotId, key), line: change, saysKeep: true }),
    lineText: (key) => ({
      text: spokenText(productionId, shotId, key),
      line: change,
      saysKeep: true,
    }),
    move: (step) =>
      act((view) => {
        const shots = shotsOf(productionIn(view, productionId));
        const toIndex = Math.max(0, shots.findIndex(({ id }) => id === shotId) + step);
        return { type: "moveShowShot", productionId, shotId, toIndex };
      }),
  };
}
