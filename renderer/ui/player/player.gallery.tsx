/*
 * Draws a small working player for player.test.ts: a video, a bar, a play button, a time readout
 * and the name of the present shot, all fed by one useFramePlayer. The test reads the name in the
 * output element to see which shot is lit.
 */
import { useState } from "react";
import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import { drawings } from "../../gallery/drawings.ts";
import { IconButton } from "../IconButton.tsx";
import { PauseIcon, PlayIcon } from "../icons.ts";
import { Press } from "../Press.tsx";
import { timecodeAt } from "./frames.ts";
import { ScrubBar } from "./ScrubBar.tsx";
import { TimeReadout } from "./TimeReadout.tsx";
import { useFramePlayer } from "./useFramePlayer.ts";

const RATE = { num: 24, den: 1 };
const SHOTS = [
  { name: "Shot 1", from: 0 },
  { name: "Shot 2", from: 2 },
];
/**
 * Gives the very object from SHOTS, so the answer stays the same for as long as a shot lasts,
 * which useFramePlayer needs. From 2 seconds on it is "Shot 2".
 */
const shotAt = (sec: number) => SHOTS.findLast(({ from }) => from <= sec);
const timecode = (sec: number) => timecodeAt(sec, RATE);

function Player() {
  const [take, setTake] = useState(1);
  // A new take changes the path, and with it the source by which the player starts over.
  const path = `media/${take}.mp4`;
  const player = useFramePlayer(path, RATE, shotAt, { muted: true });
  const { clock, duration, playing, lit } = player;
  return (
    <div style={{ width: 320, margin: 24 }}>
      <video
        {...player.bind}
        ref={player.videoRef}
        src={projectMediaUrl(path)}
        style={{ width: 270 }}
      />
      <ScrubBar player={player} label="Playhead" valueText={timecode} resume />
      <div style={{ display: "flex", alignItems: "center" }}>
        <IconButton label={playing ? "Pause" : "Play"} disabled={!duration} onClick={player.toggle}>
          {playing ? <PauseIcon /> : <PlayIcon />}
        </IconButton>
        <TimeReadout clock={clock} duration={duration} format={timecode} empty="--:--:--:--" />
      </div>
      <output>{lit?.name}</output>
      <Press onClick={() => setTake(take + 1)}>Another take</Press>
    </div>
  );
}

export default drawings(import.meta.url, { player: () => <Player /> });
