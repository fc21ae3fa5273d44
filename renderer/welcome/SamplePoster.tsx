/*
 * Draws a sample's picture and, where there is an episode, a button that asks the caller to play
 * it. A picture that can't load is taken away, but the button stays, so the episode can still be
 * started.
 */
import { useState } from "react";
import { sampleMediaUrl } from "../../shared/mediaAddress.ts";
import type { SampleShow } from "../../shared/show/sampleShow.ts";
import { useWords } from "../app/words.ts";
import { PlayIcon } from "../ui/icons.ts";

/** A sample's picture, and on it the press that plays one of its episodes. */
export function SamplePoster({
  sample,
  episode,
  onPlay,
}: {
  sample: SampleShow;
  episode: SampleShow["episodes"][number] | undefined;
  onPlay: () => void;
}) {
  const t = useWords();
  // It is not set back, so the picture stays away until the component is mounted anew.
  const [failed, setFailed] = useState(false);
  return (
    <>
      {!failed && (
        <img
          src={sampleMediaUrl(sample.id, sample.poster)}
          alt=""
          draggable={false}
          onError={() => setFailed(true)}
        />
      )}
      {episode && (
        <button
          type="button"
          aria-label={t("show:welcome.sample.play", { title: sample.title, n: episode.n })}
          onClick={onPlay}
        >
          <PlayIcon />
        </button>
      )}
    </>
  );
}
