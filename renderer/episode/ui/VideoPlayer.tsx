import { type CSSProperties, type ReactNode, useEffect } from "react";
import type { FormatId } from "../../../shared/records.ts";
import { joinClasses } from "../../ui/classes.ts";
import type { FramePlayer } from "../../ui/player/useFramePlayer.ts";
import { frameRatio } from "./frameRatio.ts";
import { useMediaPlayer } from "./mediaPlayer.ts";
import { PlayerControls } from "./PlayerControls.tsx";
import "./VideoPlayer.css";

/** What a timeline drives the same player by. */
export type Transport = Pick<FramePlayer, "clock" | "seek" | "pause" | "toggle">;

/** A movie of the open folder, as large as its container lets it be, with what plays it under its frame. */
export function VideoPlayer({
  path,
  version,
  format,
  label,
  autoPlay = false,
  at,
  caption,
  onTransport,
}: {
  path: string;
  version: number;
  format: FormatId;
  label: string;
  autoPlay?: boolean;
  /** Where it stands, in seconds. */
  at?: number | undefined;
  /** Over its frame. */
  caption?: ReactNode;
  /** Has to stay the same from one drawing to the next. */
  onTransport?: (transport: Transport | undefined) => void;
}) {
  const source = `${path}?${version}`;
  const { player, rate, isStill } = useMediaPlayer(path, version);
  const { clock, duration, videoRef, pause, seek, toggle } = player;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a player that was drawn again is no reason to seek.
  useEffect(() => {
    if (at !== undefined && duration > 0) seek(at);
  }, [at, duration > 0, source]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what it hands over changes with these alone.
  useEffect(() => {
    onTransport?.({ clock, seek, pause, toggle });
    return () => onTransport?.(undefined);
  }, [onTransport, clock, player.rate, source]);

  const ratio: CSSProperties & Record<"--ratio", number> = { "--ratio": frameRatio(format) };
  return (
    <div className="videoPlayer" style={ratio}>
      <div
        className={joinClasses("videoPlayer-column", Boolean(caption) && "videoPlayer-captioned")}
      >
        {caption && <div className="videoPlayer-caption">{caption}</div>}
        <video
          {...player.bind}
          ref={videoRef}
          key={source}
          aria-label={label}
          autoPlay={autoPlay && !isStill}
          playsInline
          preload="metadata"
        />
        <div className="videoPlayer-controls">
          <PlayerControls player={player} rate={rate} />
        </div>
      </div>
    </div>
  );
}
