/*
 * Shows one sample in a frame that holds either its poster or a playing video, with a press for
 * each episode below. The parent decides whether this sample plays, while the chosen episode and a
 * failed video are remembered here. The poster and the episode presses share one path, which picks
 * the episode, forgets the failure and then tells the parent.
 */
import { useState } from "react";
import { sampleMediaUrl } from "../../shared/mediaAddress.ts";
import { isUpright } from "../../shared/show/formats.ts";
import { useWords } from "../app/words.ts";
import { joinClasses } from "../ui/classes.ts";
import { tidyDots } from "../ui/dots.ts";
import { Press } from "../ui/Press.tsx";
import { SamplePoster } from "./SamplePoster.tsx";
import { type SampleProps, SampleWords } from "./SampleWords.tsx";
import "./samples.css";

/** The keyboard goes on where the press was that started it. */
const takeFocus = (video: HTMLVideoElement | null) => video?.focus();

/** The large sample, which plays in its own frame. */
export function FeaturedSample({
  sample,
  busy,
  playing,
  onPlay,
  onOpen,
}: SampleProps & { playing: boolean }) {
  const t = useWords();
  // An index into the episodes from 0, not the number an episode bears. It starts over when the
  // parent gives the component another key.
  const [place, setPlace] = useState(0);
  const [failed, setFailed] = useState(false);
  const { id, title, format, poster, episodes } = sample;
  // Undefined for a sample without episodes: then there is neither a video nor a button to play
  // one.
  const episode = episodes[place];

  // A failed video has been taken out for the poster, so clearing the failure mounts a new one,
  // even for the same episode. Another episode gets a new element too, since the video is keyed by
  // its cut.
  const play = (at: number) => {
    setPlace(at);
    setFailed(false);
    onPlay();
  };

  return (
    <article
      className={joinClasses("sample sample-featured", isUpright(format) && "sample-upright")}
      aria-label={title}
    >
      <div className="sample-picture">
        {playing && !failed && episode ? (
          // biome-ignore lint/a11y/useMediaCaption: a cut has its captions in the picture.
          <video
            key={episode.cut}
            ref={takeFocus}
            src={sampleMediaUrl(id, episode.cut)}
            poster={sampleMediaUrl(id, poster)}
            aria-label={t("show:welcome.sample.player", { title, n: episode.n })}
            controls
            controlsList="nodownload"
            autoPlay
            playsInline
            preload="metadata"
            onError={() => setFailed(true)}
          />
        ) : (
          <SamplePoster sample={sample} episode={episode} onPlay={() => play(place)} />
        )}
        {failed && <p role="alert">{t("show:welcome.sample.unavailable")}</p>}
      </div>
      <SampleWords sample={sample} busy={busy} onOpen={onOpen} />
      <fieldset aria-label={t("show:welcome.sample.episodes", { title })}>
        {episodes.map((one, at) => (
          <Press key={one.n} small aria-pressed={at === place} onClick={() => play(at)}>
            {tidyDots(t("show:welcome.sample.episode", { n: one.n, title: one.title }))}
          </Press>
        ))}
      </fieldset>
    </article>
  );
}
