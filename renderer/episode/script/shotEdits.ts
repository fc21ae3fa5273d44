import type { ProjectView } from "../../../shared/folder.ts";
import type { ShotFields, WindowIntent } from "../../../shared/intents.ts";
import type { Shot, SpokenLine } from "../../../shared/records.ts";
import { type Patch, patched } from "../../../shared/values.ts";
import { productionIn, shotsOf } from "../../takes/slots.ts";
import type { EditableTextProps } from "../../ui/EditableText.tsx";
import type { EpisodeEdits } from "../state/changes.ts";

type ShotPatch = Patch<ShotFields>;
type TextField = Pick<EditableTextProps, "text" | "line" | "saysKeep">;

/** How the fields of one shot change it: each at its turn, from the shot as it is by then. */
export interface ShotEdits {
  /** For a press. A failure is told in a toast. */
  change(made: (shot: Shot) => ShotPatch): Promise<void>;
  changeLine(made: (line: SpokenLine) => Patch<SpokenLine>): Promise<void>;
  /** For an `EditableText`. */
  text(key: "description" | "camera" | "sound"): TextField;
  lineText(key: "text" | "delivery"): TextField;
  /** Past its neighbour. */
  move(step: 1 | -1): Promise<void>;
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
  const shotsIn = (view: ProjectView): Shot[] => shotsOf(productionIn(view, productionId));
  const isShot = ({ id }: Shot): boolean => id === shotId;
  const find = (view: ProjectView): Shot | undefined => shotsIn(view).find(isShot);

  const edit =
    (made: (shot: Shot) => ShotPatch) =>
    (view: ProjectView): WindowIntent => {
      const shot = find(view);
      return { type: "editShowShot", productionId, shotId, patch: shot ? made(shot) : {} };
    };

  /** A line goes out whole. */
  const lineWith =
    (made: (line: SpokenLine) => Patch<SpokenLine>) =>
    ({ line = { text: "" } }: Shot): ShotPatch => ({ line: patched(line, made(line)) });

  return {
    change: (made) => act(edit(made)),
    changeLine: (made) => act(edit(lineWith(made))),
    text: (key) => ({
      text: {
        read(view) {
          const shot = find(view);
          return shot && (shot[key] ?? "");
        },
        write: (view, text) => edit(() => ({ [key]: text }))(view),
      },
      line: change,
      saysKeep: true,
    }),
    lineText: (key) => ({
      text: {
        read(view) {
          const line = find(view)?.line;
          return line && (line[key] ?? "");
        },
        write: (view, text) =>
          edit(lineWith(() => (key === "text" ? { text } : { delivery: text || undefined })))(view),
      },
      line: change,
      saysKeep: true,
    }),
    move: (step) =>
      act((view) => {
        const toIndex = Math.max(0, shotsIn(view).findIndex(isShot) + step);
        return { type: "moveShowShot", productionId, shotId, toIndex };
      }),
  };
}
