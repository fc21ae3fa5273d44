import { type ReactNode, useEffect, useState } from "react";
import { takeModelName } from "../../../shared/catalog/names.ts";
import type { Take } from "../../../shared/records.ts";
import { referencePath } from "../../takes/requests/pieces.ts";
import { type FinishedTake, takesOfSlot } from "../../takes/slots.ts";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { takesInOrder } from "../rules/takesInOrder.ts";
import type { EpisodeData } from "../state/data.ts";
import { FilmingAgainBanner } from "./FilmingAgainBanner.tsx";
import { FilmStageFrame } from "./FilmStageFrame.tsx";
import { FilmTakeChoice } from "./FilmTakeChoice.tsx";
import { StageClipPlayer } from "./StageClipPlayer.tsx";
import { StagePicture } from "./StagePicture.tsx";

/** The creator wants to see this clip at once. */
export interface PlayRequest {
  take: string;
  at: number;
}

/** It lasts until another clip is chosen, and does not come back when that is undone. */
interface Viewed {
  take: string;
  under: string | undefined;
}

/** The shot in hand: its clip or its picture, and its takes. Each shot has a stage of its own, by its key. */
export function FilmStageForShot({
  data,
  facts,
  decision,
  fresh,
  autoplay,
  onBoard,
  onChoose,
  onWatched,
  onAutoplayed,
  onNext,
}: {
  data: EpisodeData;
  facts: FilmShotFacts;
  /** What the next take is asked for with. */
  decision: ReactNode;
  /** The clips that nobody has watched yet. */
  fresh: ReadonlySet<string>;
  autoplay: PlayRequest | undefined;
  onBoard?: (() => void) | undefined;
  /** None in a folder that can't be written. */
  onChoose?: ((take: FinishedTake) => void) | undefined;
  onWatched(takeId: string): void;
  onAutoplayed(): void;
  /** Goes to the next shot that wants the creator, where there is one. */
  onNext?: (() => void) | undefined;
}) {
  const { shot, n, clips, chosen, picture, running } = facts;
  const { format } = data.show;
  const slot = { kind: "clip", productionId: data.production.id, shotId: shot.id } as const;
  const takes = takesInOrder(takesOfSlot(slot, data.state.generations));

  const [viewed, setViewed] = useState<Viewed>();
  const view = (take: string): void => setViewed({ take, under: chosen?.id });
  if (viewed && viewed.under !== chosen?.id) setViewed(undefined);
  const viewing = clips.find(({ id }) => id === viewed?.take);
  const clip = viewing ?? (shot.still ? undefined : chosen);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a request is followed once.
  useEffect(() => {
    if (autoplay) view(autoplay.take);
  }, [autoplay]);

  return (
    <FilmStageFrame
      format={format}
      decision={decision}
      takes={
        takes.length > 0 && (
          <FilmTakeChoice
            n={n}
            format={format}
            takes={takes}
            fresh={fresh}
            onChoose={onChoose}
            viewing={clip?.id}
            chosenId={chosen?.id}
            modelName={(take: Take) => takeModelName(take, data.catalog)}
            onView={(take) => (take === viewing?.id ? setViewed(undefined) : view(take))}
          />
        )
      }
    >
      {clip ? (
        <StageClipPlayer
          key={clip.id}
          n={n}
          format={format}
          onAutoplayed={onAutoplayed}
          path={clip.output.path}
          poster={referencePath(clip, "first_frame") ?? picture?.output.path}
          playAt={autoplay?.take === clip.id ? autoplay.at : undefined}
          onEnded={() => onWatched(clip.id)}
        >
          {running && <FilmingAgainBanner take={running} />}
        </StageClipPlayer>
      ) : (
        <StagePicture facts={facts} format={format} onBoard={onBoard} onNext={onNext} />
      )}
    </FilmStageFrame>
  );
}
