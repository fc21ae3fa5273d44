import { joinClasses } from "../classes.ts";
import type { Clock } from "./clock.ts";
import "./TimeReadout.css";

/** The present time of a film over its length. */
export const TimeReadout = ({
  clock,
  duration,
  format,
  empty,
  small,
  className,
}: {
  clock: Clock;
  /** 0 while nobody knows it. */
  duration: number;
  format: (sec: number) => string;
  /** Stands for a length that is not known yet. */
  empty: string;
  small?: boolean;
  className?: string;
}) => (
  <span className={joinClasses("timeReadout", small && "timeReadout-small", className)}>
    <b>{format(clock.use())}</b>
    <span> / {duration > 0 ? format(duration) : empty}</span>
  </span>
);
