/*
 * Stacks the inspector's cards from the narrowest subject to the widest. Without a selected shot
 * the first two are missing, while beats, cast and places remain. A card with nothing to show
 * draws nothing itself, so no checks for that are needed here.
 */
import type { Shot } from "../../../shared/records.ts";
import type { StepProps } from "../stepProps.ts";
import { BeatCard } from "./BeatCard.tsx";
import { CastCard, PlacesCard } from "./DesignCards.tsx";
import { SceneCard } from "./SceneCard.tsx";
import { ShotInHand } from "./ShotInHand.tsx";

/** Beside the script: the selected shot and its scene, then what the episode rests on. */
export const ScriptInspector = ({
  data,
  edits,
  shot,
  n,
  onRewrite,
  onLetGo,
}: StepProps & {
  shot: Shot | undefined;
  n: number;
  onRewrite(): void;
  onLetGo(): void;
}) => (
  <>
    {shot && <ShotInHand data={data} shot={shot} n={n} onRewrite={onRewrite} onLetGo={onLetGo} />}
    {shot && <SceneCard data={data} shot={shot} edits={edits} />}
    <BeatCard data={data} />
    <CastCard data={data} shot={shot} />
    <PlacesCard data={data} />
  </>
);
