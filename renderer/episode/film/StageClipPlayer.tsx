import { type ReactNode, useEffect } from "react";
import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import type { FormatId } from "../../../shared/records.ts";
import { useProject } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { PlayIcon } from "../../ui/icons.ts";
import { FrameBox } from "../ui/FrameBox.tsx";
import { useMediaPlayer } from "../ui/mediaPlayer.ts";
import { PlayerControls } from "../ui/PlayerControls.tsx";
import "./StageClipPlayer.css";

/** A shot's clip, which a press anywhere on it plays. Each clip has a player of its own, by its key. */
export function StageClipPlayer({
  path,
  poster,
  n,
  format,
  playAt,
  onAutoplayed,
  onEnded,
  children,
}: {
  path: string;
  /** Stands there until the clip is loaded. */
  poster: string | undefined;
  n: number;
  format: FormatId;
  /** When the creator asked for it to play; each request is followed once. */
  playAt: number | undefined;
  onAutoplayed(): void;
  onEnded(): void;
  /** Over the clip. */
  children: ReactNode;
}) {
  const t = useWords();
  const { away } = useProject();
  const { player, rate, isStill, isBroken, isUnseen } = useMediaPlayer(path);
  const { bind, playing, videoRef, toggle } = player;

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new request plays it.
  useEffect(() => {
    if (playAt === undefined) return;
    if (!isStill) videoRef.current?.play().catch(() => {});
    onAutoplayed();
  }, [playAt]);

  return (
    <figure className="stageClipPlayer" aria-label={t("episode:film.clipOf", { n })}>
      <FrameBox format={format}>
        <video
          {...bind}
          ref={videoRef}
          poster={projectMediaUrl(poster)}
          playsInline
          preload="metadata"
          onEnded={(event) => {
            bind.onEnded?.(event);
            onEnded();
          }}
        />
        {isBroken || isUnseen ? (
          <p className="stageClipPlayer-broken">
            {isUnseen
              ? t("episode:film.clipUnseen")
              : t(away ? "episode:film.fileAway" : "episode:film.clipBroken")}
          </p>
        ) : (
          <button
            type="button"
            aria-label={playing ? t("episode:player.pause") : t("episode:film.play", { n })}
            onClick={toggle}
          >
            {!playing && (
              <i>
                <PlayIcon />
              </i>
            )}
          </button>
        )}
        {children}
      </FrameBox>
      <PlayerControls player={player} rate={rate} />
    </figure>
  );
}
