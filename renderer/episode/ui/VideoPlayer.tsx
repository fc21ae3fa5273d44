import { type CSSProperties, type ReactNode, useEffect } from "react";
import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import type { FormatId } from "../../../shared/records.ts";
import type { Rate } from "../../../shared/videoTiming.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { formatClock } from "../../ui/dates.ts";
import { IconButton } from "../../ui/IconButton.tsx";
import { MutedIcon, PauseIcon, PlayIcon, UnmutedIcon } from "../../ui/icons.ts";
import { timecodeAt } from "../../ui/player/frames.ts";
import { ScrubBar } from "../../ui/player/ScrubBar.tsx";
import { TimeReadout } from "../../ui/player/TimeReadout.tsx";
import { type FramePlayer, useFramePlayer } from "../../ui/player/useFramePlayer.ts";
import { frameRatio } from "./frameRatio.ts";
import { useMediaRate } from "./mediaRate.ts";
import { useReducedMotion } from "./motion.ts";
import "./VideoPlayer.css";

/** What a timeline drives the same player by. */
export type Transport = Pick<FramePlayer, "clock" | "seek" | "pause" | "toggle">;

const UNTIL_KNOWN: Rate = { num: 24, den: 1 };

/** A movie or a take of the open folder, with what plays it under its frame. */
export function VideoPlayer({
  path,
  version,
  format,
  label,
  autoPlay = false,
  at,
  fit = false,
  caption,
  onTransport,
}: {
  path: string;
  version?: number;
  format: FormatId;
  label: string;
  autoPlay?: boolean;
  /** Where it stands, in seconds. */
  at?: number | undefined;
  /** It fills its container. */
  fit?: boolean;
  /** Over the frame of one that does. */
  caption?: ReactNode;
  /** Has to stay the same from one drawing to the next. */
  onTransport?: (transport: Transport | undefined) => void;
}) {
  const t = useWords();
  const isStill = useReducedMotion();
  const known = useMediaRate(path, version);
  const source = `${path}?${version}`;
  const rate = known ?? UNTIL_KNOWN;
  const player = useFramePlayer(source, rate);
  const { clock, duration, playing, muted, videoRef, pause, seek, toggle } = player;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a player that was drawn again is no reason to stop or to seek.
  useEffect(() => {
    if (isStill) pause();
  }, [isStill]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above.
  useEffect(() => {
    if (at !== undefined && duration > 0) seek(at);
  }, [at, duration > 0, source]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what it hands over changes with these alone.
  useEffect(() => {
    onTransport?.({ clock, seek, pause, toggle });
    return () => onTransport?.(undefined);
  }, [onTransport, clock, rate, source]);

  const time = (sec: number): string => (known ? timecodeAt(sec, known) : formatClock(sec));
  const ratio: CSSProperties & Record<"--ratio", number> = { "--ratio": frameRatio(format) };
  return (
    <div
      className={joinClasses("videoPlayer", `videoPlayer-${format}`, fit && "videoPlayer-fit")}
      style={ratio}
    >
      <div
        className={joinClasses("videoPlayer-column", Boolean(caption) && "videoPlayer-captioned")}
      >
        {fit && caption && <div className="videoPlayer-caption">{caption}</div>}
        <video
          {...player.bind}
          ref={videoRef}
          key={source}
          src={projectMediaUrl(path, version)}
          aria-label={label}
          autoPlay={autoPlay && !isStill}
          playsInline
          preload="metadata"
        />
        <div className="videoPlayer-controls">
          <ScrubBar player={player} label={t("episode:player.position")} valueText={time} resume />
          <IconButton
            label={t(playing ? "episode:player.pause" : "episode:player.play")}
            disabled={duration === 0}
            onClick={toggle}
          >
            {playing ? <PauseIcon /> : <PlayIcon />}
          </IconButton>
          <TimeReadout
            clock={clock}
            duration={duration}
            format={time}
            empty={known ? "--:--:--:--" : "--:--"}
            small
          />
          <IconButton
            label={t(muted ? "episode:player.unmute" : "episode:player.mute")}
            onClick={() => player.setMuted(!muted)}
          >
            {muted ? <MutedIcon /> : <UnmutedIcon />}
          </IconButton>
        </div>
      </div>
    </div>
  );
}
