/*
 * Turns pointer positions and keys into seeks and frame steps of the player it is given, and draws
 * the player's clock as a place along the bar. The player owns the time; the bar itself remembers
 * only whether a drag is under way and whether the film played before it. Until a length is known,
 * the bar can't be dragged, ignores keys and is out of the tab order.
 */
import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useRef,
} from "react";
import { joinClasses } from "../classes.ts";
import { keyOf } from "../keys.ts";
import { lastFrameIndex, timeOfFrame, wholeFps } from "./frames.ts";
import type { FramePlayer } from "./useFramePlayer.ts";
import "./ScrubBar.css";

interface ScrubBarProps {
  player: FramePlayer;
  label: string;
  /** A time as it is read out. */
  valueText: (sec: number) => string;
  /** The arrow keys step by frames, otherwise by seconds. */
  frames?: boolean;
  /** What played goes on after a drag. */
  resume?: boolean;
  className?: string;
  headClassName?: string;
  /** Told the time under the pointer, and none once it left. */
  onHover?: (sec: number | undefined) => void;
  /** Marks along the film. */
  children?: ReactNode;
}

const toThousandths = (sec: number): number => Math.round(sec * 1000) / 1000;

/** The length of a film, to look through by pointer or by keys. */
export function ScrubBar({
  player,
  label,
  valueText,
  frames = true,
  resume = false,
  className,
  headClassName,
  onHover,
  children,
}: ScrubBarProps) {
  const { rate, duration } = player;
  const now = player.clock.use();
  /** While it is dragged, whether the film played before. */
  const drag = useRef<{ played: boolean }>(null);
  const isKnown = duration > 0;

  // The names are those that keyOf builds, so a key held with Command or Ctrl finds nothing here.
  // A second is a whole number of frames: 30 at 30000/1001.
  const actions: Record<string, () => void> = {
    ArrowLeft: () => player.stepFrames(frames ? -1 : -wholeFps(rate)),
    ArrowRight: () => player.stepFrames(frames ? 1 : wholeFps(rate)),
    "Shift+ArrowLeft": () => player.stepFrames(-wholeFps(rate)),
    "Shift+ArrowRight": () => player.stepFrames(wholeFps(rate)),
    Home: () => player.seek(0),
    // The start of the last frame, not the length itself: 4 seconds at 24 frames a second lead to
    // frame 95, at about 3.958.
    End: () => player.seek(timeOfFrame(lastFrameIndex(duration, rate), rate)),
  };
  function onKeyDown(event: KeyboardEvent): void {
    const act = isKnown && actions[keyOf(event)];
    // Other keys go on untouched to the page and to handlers further out.
    if (!act) return;
    event.preventDefault();
    event.stopPropagation();
    player.pause();
    act();
  }

  function timeAt({ currentTarget, clientX }: PointerEvent): number {
    // Held within 0 and 1, as a captured pointer may be far outside the bar. On a bar 200 wide, 50
    // from its left edge is a quarter of the length.
    const { left, width } = currentTarget.getBoundingClientRect();
    return Math.max(0, Math.min((clientX - left) / width, 1)) * duration;
  }
  function onPointerDown(event: PointerEvent): void {
    if (event.button !== 0 || !isKnown) return;
    // Moves and the release keep coming here even when the pointer leaves the bar, so a drag gets
    // its end.
    event.currentTarget.setPointerCapture(event.pointerId);
    // Has to be read before the pause, which would make every film look as if it had stood still.
    drag.current = { played: player.playing };
    player.pause();
    player.seek(timeAt(event));
  }
  function onPointerMove(event: PointerEvent): void {
    onHover?.(timeAt(event));
    if (drag.current) player.seek(timeAt(event));
  }
  function endDrag(): void {
    // Empty when no drag began, as after a press of another button; the release then leaves the
    // player alone.
    const played = drag.current?.played;
    drag.current = null;
    if (resume && played) player.toggle();
  }

  const at: CSSProperties & Record<"--at", string> = {
    "--at": `${isKnown ? Math.min(100, (100 * now) / duration) : 0}%`,
  };
  return (
    <div
      role="slider"
      tabIndex={isKnown ? 0 : -1}
      className={joinClasses("scrubBar", className)}
      aria-label={label}
      aria-disabled={!isKnown}
      aria-valuemin={0}
      aria-valuemax={toThousandths(duration)}
      aria-valuenow={toThousandths(now)}
      aria-valuetext={valueText(now)}
      onKeyDown={onKeyDown}
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onPointerUp={endDrag}
      onPointerCancel={endDrag}
      onPointerLeave={() => onHover?.(undefined)}
      style={at}
    >
      {children}
      <i className={joinClasses("scrubBar-head", headClassName)} />
    </div>
  );
}
