/*
 * Lays out the scrub bar, the play press, the time readout and the mute press for a player that
 * its caller owns. It keeps no state: each press calls back into the player, and what is drawn
 * follows from the player's own fields. The frame rate decides how times are written and whether
 * the scrub bar works in frames.
 */
import type { Rate } from "../../../shared/videoTiming.ts";
import { marked } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import { formatClock } from "../../ui/dates.ts";
import { IconButton } from "../../ui/IconButton.tsx";
import { MutedIcon, PauseIcon, PlayIcon, UnmutedIcon } from "../../ui/icons.ts";
import { timecodeAt } from "../../ui/player/frames.ts";
import { ScrubBar } from "../../ui/player/ScrubBar.tsx";
import { TimeReadout } from "../../ui/player/TimeReadout.tsx";
import type { FramePlayer } from "../../ui/player/useFramePlayer.ts";
import "./PlayerControls.css";

/** Under a film's frame: what plays it, and where it stands. */
export function PlayerControls({
  player,
  rate,
}: {
  player: FramePlayer;
  /** None while nobody knows it: then times are minutes and seconds. */
  rate: Rate | undefined;
}) {
  const t = useWords();
  const { clock, duration, playing, muted, setMuted, toggle } = player;
  // The scrub bar's spoken value and the readout share this, so they can't disagree: 75 seconds go
  // through timecodeAt once there is a rate, and through formatClock before.
  const time = (sec: number): string => (rate ? timecodeAt(sec, rate) : formatClock(sec));
  // A duration of 0 keeps play off, while mute can be pressed at any time.
  return (
    <div className="playerControls" {...marked("toast-avoid")}>
      <ScrubBar
        player={player}
        label={t("episode:player.position")}
        valueText={time}
        frames={rate !== undefined}
        resume
      />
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
        empty={rate ? "--:--:--:--" : "--:--"}
        small
      />
      <IconButton
        label={t(muted ? "episode:player.unmute" : "episode:player.mute")}
        onClick={() => setMuted(!muted)}
      >
        {muted ? <MutedIcon /> : <UnmutedIcon />}
      </IconButton>
    </div>
  );
}
