import {
  type ComponentProps,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from "react";
import type { Rate } from "../../../shared/videoTiming.ts";
import { type Clock, createClockStore } from "./clock.ts";
import { FRAME_EPSILON, frameAt, frameRate, lastFrameIndex, timeOfFrame } from "./frames.ts";

/** A video element that is played, and looked through frame by frame. */
export interface FramePlayer<Lit = unknown> {
  videoRef: RefObject<HTMLVideoElement | null>;
  /** What else the element needs. */
  bind: ComponentProps<"video">;
  clock: Clock;
  rate: Rate;
  /** In seconds; 0 until it is known. */
  duration: number;
  playing: boolean;
  muted: boolean;
  /** Width over height. */
  aspect: number;
  dims: { width: number; height: number } | null;
  /** What the caller wants lit at the present time. */
  lit: Lit | undefined;
  seek(sec: number): void;
  stepFrames(count: number): void;
  toggle(): void;
  pause(): void;
  setMuted(muted: boolean): void;
}

const lengthOf = ({ duration }: HTMLVideoElement): number =>
  Number.isFinite(duration) ? duration : 0;

export function useFramePlayer<Lit>(
  /** Another one starts over. */
  source: string | undefined,
  rate: Rate,
  /** Has to answer the same value for as long as the same is lit. */
  litAt?: (sec: number) => Lit | undefined,
  { muted: startsMuted = false } = {},
): FramePlayer<Lit> {
  const videoRef = useRef<HTMLVideoElement>(null);
  const [clock] = useState(createClockStore);
  const [duration, setDuration] = useState(0);
  const [playing, setPlaying] = useState(false);
  const [muted, setMuted] = useState(startsMuted);
  const [aspect, setAspect] = useState(16 / 9);
  const [dims, setDims] = useState<FramePlayer["dims"]>(null);
  const lit = useSyncExternalStore(clock.subscribe, () => litAt?.(clock.get()));

  function readMetadata(video: HTMLVideoElement): void {
    const { videoWidth: width, videoHeight: height } = video;
    setDuration(lengthOf(video));
    if (width === 0 || height === 0) return;
    setAspect(width / height);
    setDims({ width, height });
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: another source starts over.
  useLayoutEffect(() => {
    const video = videoRef.current;
    const isRead = video !== null && video.readyState >= HTMLMediaElement.HAVE_METADATA;
    clock.set(isRead ? video.currentTime : 0);
    setPlaying(isRead && !video.paused);
    setDuration(0);
    setDims(null);
    if (isRead) readMetadata(video);
  }, [source]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another source may come with another element.
  useLayoutEffect(() => {
    if (videoRef.current) videoRef.current.muted = muted;
  }, [muted, source]);

  useEffect(() => {
    if (!playing) return;
    let next = requestAnimationFrame(function follow() {
      if (videoRef.current) clock.set(videoRef.current.currentTime);
      next = requestAnimationFrame(follow);
    });
    return () => cancelAnimationFrame(next);
  }, [playing, clock]);

  /** A seek leaves the clock at the start of its frame, and the element a little behind that. */
  function followAtRest(video: HTMLVideoElement): void {
    const isElsewhere = frameAt(video.currentTime, rate) !== frameAt(clock.get(), rate);
    if (video.paused && isElsewhere) clock.set(video.currentTime);
  }

  function seekToFrame(video: HTMLVideoElement, frame: number): void {
    const length = lengthOf(video);
    // An element that is not read yet goes there once it is, and keeps within its length by itself.
    const last = length > 0 ? lastFrameIndex(length, rate) : Number.POSITIVE_INFINITY;
    const start = timeOfFrame(Math.min(Math.round(frame), last), rate);
    video.currentTime = start + FRAME_EPSILON;
    clock.set(start);
  }

  return {
    videoRef,
    clock,
    rate,
    duration,
    playing,
    muted,
    aspect,
    dims,
    lit,
    setMuted,
    seek(sec) {
      if (videoRef.current) seekToFrame(videoRef.current, frameAt(sec, rate));
    },
    stepFrames(count) {
      const video = videoRef.current;
      if (!video) return;
      const now = frameAt(clock.get(), rate);
      const last = lastFrameIndex(lengthOf(video), rate);
      const frame = Math.max(0, Math.min(now + count, last));
      const isAtEdge = count > 0 ? last > 0 && frame === last : frame === 0;
      if (isAtEdge) video.pause();
      if (frame !== now || !video.paused) seekToFrame(video, frame);
    },
    toggle() {
      const video = videoRef.current;
      if (!video) return;
      if (!video.paused && !video.ended) return video.pause();
      const left = lengthOf(video) - video.currentTime;
      if (video.ended || (lengthOf(video) > 0 && left < 0.5 / frameRate(rate))) {
        video.currentTime = 0;
        clock.set(0);
      }
      video.play().catch(() => setPlaying(false));
    },
    pause: () => videoRef.current?.pause(),
    bind: {
      onLoadedMetadata({ currentTarget: video }) {
        video.muted = muted;
        readMetadata(video);
      },
      onDurationChange: ({ currentTarget: video }) => setDuration(lengthOf(video)),
      onPlay: () => setPlaying(true),
      onPause({ currentTarget: video }) {
        setPlaying(false);
        followAtRest(video);
      },
      onEnded({ currentTarget: video }) {
        setPlaying(false);
        clock.set(video.currentTime);
      },
      onSeeked: ({ currentTarget: video }) => followAtRest(video),
      onTimeUpdate: ({ currentTarget: video }) => followAtRest(video),
    },
  };
}
