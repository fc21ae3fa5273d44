import { currentLanguage } from "../../app/words.ts";

/** How the timeline's ruler is marked. */

const RULER_STEPS = [1, 2, 5, 10, 15, 30, 60, 120, 300] as const;
const LONGEST_STEP = 300;
/** Between two labels, in pixels. */
const LABEL_SPACE = 64;
/** What a label needs. */
const LABEL_WIDTH = 34;
/** From here on each second has its mark. */
const SECOND_SPACE = 6;

/** Seconds between two labels. */
export const rulerStep = (lengthSec: number, width: number): number =>
  (lengthSec > 0 && width > 0
    ? RULER_STEPS.find((step) => (step * width) / lengthSec >= LABEL_SPACE)
    : undefined) ?? LONGEST_STEP;

export interface RulerMark {
  sec: number;
  /** None where it would pass the timeline's end. */
  label?: string;
}

export function rulerMarks(lengthSec: number, width: number): RulerMark[] {
  const step = rulerStep(lengthSec, width);
  const count = Math.floor((lengthSec + 0.001) / step) + 1;
  return Array.from({ length: count }, (_, n) => {
    const sec = n * step;
    const rest = lengthSec > 0 ? ((lengthSec - sec) / lengthSec) * width : width;
    return { sec, ...(rest >= LABEL_WIDTH && { label: timeLabel(sec) }) };
  });
}

export const showsSeconds = (lengthSec: number, width: number): boolean =>
  lengthSec > 0 && width / lengthSec >= SECOND_SPACE;

/** Minutes and seconds, to the whole one or to its tenth. */
export function timeLabel(sec: number, tenths = false): string {
  const [parts, digits] = tenths ? [10, 1] : [1, 0];
  const time = Math.max(0, Math.round(sec * parts));
  const seconds = new Intl.NumberFormat(currentLanguage(), {
    minimumIntegerDigits: 2,
    minimumFractionDigits: digits,
  });
  return `${Math.floor(time / parts / 60)}:${seconds.format((time % (60 * parts)) / parts)}`;
}
