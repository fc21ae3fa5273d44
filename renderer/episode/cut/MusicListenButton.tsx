/*
 * Plays and pauses one piece of music through an audio element without controls of its own. The
 * button only asks the element to play or pause; its words and icon follow the element's events,
 * so they stay right when a play is refused or the piece ends by itself.
 */
import { useRef, useState } from "react";
import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import { useWords } from "../../app/words.ts";
import { formatClock } from "../../ui/dates.ts";
import { PauseIcon, PlayIcon } from "../../ui/icons.ts";
import { Press } from "../../ui/Press.tsx";

/** Another piece takes another button. */
export function MusicListenButton({
  path,
  sec,
}: {
  /**
   * The element is told not to preload, so the length on the button comes from sec and not from
   * the file.
   */
  path: string;
  /** None until it was measured. */
  sec: number | undefined;
}) {
  const t = useWords();
  const audio = useRef<HTMLAudioElement>(null);
  const [playing, setPlaying] = useState(false);

  // The promise from play is caught because it rejects when the file can't be played. No playing
  // event comes then, and the button goes on offering to listen.
  function toggle(): void {
    if (playing) audio.current?.pause();
    // Some of what the cut can play, the window can't.
    else void audio.current?.play().catch(() => {});
  }
  return (
    <>
      <Press
        small
        aria-label={t(playing ? "episode:cut.listenPause" : "episode:cut.listenLabel")}
        onClick={toggle}
        price={sec !== undefined && <span className="price">{formatClock(sec)}</span>}
      >
        {playing ? <PauseIcon /> : <PlayIcon />}
        {t(playing ? "episode:cut.listenPause" : "episode:cut.listen")}
      </Press>
      {/* biome-ignore lint/a11y/useMediaCaption: it is music. */}
      <audio
        ref={audio}
        src={projectMediaUrl(path)}
        preload="none"
        onPlaying={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onEnded={() => setPlaying(false)}
      />
    </>
  );
}
