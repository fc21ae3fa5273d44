import { useEffect, useState } from "react";
import { projectMediaUrl } from "../../../shared/mediaAddress.ts";
import type { Rate } from "../../../shared/videoTiming.ts";
import { useFailedFile } from "../../ui/failedFile.ts";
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
  /** It can't be loaded. */
  isBroken: boolean;
  /** It is whole, and this system can't decode its picture. Its sound may play. */
  isUnseen: boolean;
} {
  const isStill = useReducedMotion();
  const source = `${path}?${version}`;
  const [failed, setFailed] = useFailedFile();
  const isBroken = source === failed;
  const [unseen, setUnseen] = useState<string>();
  const rate = useMediaRate(isBroken ? undefined : path, version);
  // An element that failed loads nothing more until its address goes and comes back.
  const src = isBroken ? undefined : projectMediaUrl(path, version);
  const player = useFramePlayer(src, rate ?? UNTIL_KNOWN);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a player that was drawn again is no reason to stop.
  useEffect(() => {
    if (isStill) player.pause();
  }, [isStill]);
  const bind: FramePlayer["bind"] = {
    ...player.bind,
    src,
    onLoadedMetadata(event) {
      player.bind.onLoadedMetadata?.(event);
      if (event.currentTarget.videoWidth === 0) setUnseen(source);
    },
    onError({ currentTarget: { error } }) {
      setFailed(source);
      // One that breaks off once it was decoded is damaged.
      if (error?.code !== MediaError.MEDIA_ERR_SRC_NOT_SUPPORTED) return;
      // A silent clip that no decoder takes fails as one that is no clip does. Main reads it all the same.
      mivo.mediaTiming(path).then(
        (timing) => timing && setUnseen(source),
        () => {},
      );
    },
  };
  return { player: { ...player, bind }, rate, isStill, isBroken, isUnseen: source === unseen };
}
