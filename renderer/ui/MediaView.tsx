import type { CSSProperties, PointerEvent, Ref, SyntheticEvent } from "react";
import { isAudioFile, isVideoFile, projectMediaUrl } from "../../shared/mediaAddress.ts";
import { joinClasses } from "./classes.ts";
import type { MediaProps } from "./Poster.tsx";
import { Thumbnail } from "./Thumbnail.tsx";
import "./MediaView.css";

interface MediaViewProps extends MediaProps {
  /** The pointer looks through a video as it moves over it. */
  scrub?: boolean;
  controls?: boolean;
  autoPlay?: boolean;
  muted?: boolean;
  loop?: boolean;
  fit?: CSSProperties["objectFit"];
  videoRef?: Ref<HTMLVideoElement>;
  /** Told the playing time, in seconds. */
  onTime?: (sec: number) => void;
  /** A picture of the folder that stands there until a video plays. */
  poster?: string;
}

/** A video at rest shows this moment: the first frame of many is black. */
const RESTING_SEC = 0.5;

/** A file of the open folder to look at or to listen to. */
export function MediaView({
  path,
  className,
  style,
  scrub,
  controls,
  autoPlay,
  muted = true,
  loop,
  fit = "cover",
  videoRef,
  onTime,
  poster,
}: MediaViewProps) {
  const address = projectMediaUrl(path);
  const look = {
    className: joinClasses("mediaView", className),
    style: { objectFit: fit, ...style },
  };
  if (!address) return <span {...look} />;
  if (isAudioFile(path)) {
    return (
      <span {...look}>
        {/* biome-ignore lint/a11y/useMediaCaption: there are no captions for a voice or a piece of music. */}
        <audio src={address} controls />
      </span>
    );
  }
  if (!isVideoFile(path)) return <Thumbnail {...look} path={path} />;
  return (
    <video
      {...look}
      {...(scrub && scrubbing(autoPlay))}
      ref={videoRef}
      src={address}
      poster={projectMediaUrl(poster)}
      controls={controls}
      autoPlay={autoPlay}
      muted={muted}
      loop={loop}
      playsInline
      preload="metadata"
      onTimeUpdate={onTime && ((event) => onTime(event.currentTarget.currentTime))}
    />
  );
}

const scrubbing = (autoPlay = false) => ({
  onPointerMove({ currentTarget: video, clientX }: PointerEvent<HTMLVideoElement>) {
    const { left, width } = video.getBoundingClientRect();
    const { duration } = video;
    if (Number.isFinite(duration)) video.currentTime = ((clientX - left) / width) * duration;
  },
  onPointerLeave({ currentTarget: video }: PointerEvent<HTMLVideoElement>) {
    video.currentTime = RESTING_SEC;
  },
  onLoadedMetadata({ currentTarget: video }: SyntheticEvent<HTMLVideoElement>) {
    if (!autoPlay) video.currentTime = Math.min(RESTING_SEC, video.duration / 2);
  },
});
