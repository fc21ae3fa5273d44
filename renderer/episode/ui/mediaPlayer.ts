import { useEffect } from "react";
import type { Rate } from "../../../shared/videoTiming.ts";
import { type FramePlayer, useFramePlayer } from "../../ui/player/useFramePlayer.ts";
import { useMediaRate } from "./mediaRate.ts";
import { useReducedMotion } from "./motion.ts";

const UNTIL_KNOWN: Rate = { num: 24, den: 1 };

/** Plays a movie or a clip of the open folder. It rests where the creator's system asks for less motion. */
export function useMediaPlayer(
  path: string,
  version?: number,
): {
  player: FramePlayer;
  /** None while it is not known, though the player counts its frames already. */
  rate: Rate | undefined;
  /** Nothing is to play by itself. */
  isStill: boolean;
} {
  const isStill = useReducedMotion();
  const rate = useMediaRate(path, version);
  const player = useFramePlayer(`${path}?${version}`, rate ?? UNTIL_KNOWN);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a player that was drawn again is no reason to stop.
  useEffect(() => {
    if (isStill) player.pause();
  }, [isStill]);
  return { player, rate, isStill };
}
