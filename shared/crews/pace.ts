import type { CrewPace } from "../intents.ts";
import type { Crew, FormatId } from "../records.ts";

/** How long the shots of a season hold. A film's pace follows its length. */

export type SeasonFormat = Exclude<FormatId, "film">;

/** Where a crew's values are those of two paces, the first of them is read. */
export const PACES: readonly CrewPace[] = ["slow", "crew", "fast"];

type PaceValues = Pick<Crew, "averageShotSec" | "shotLengths">;

const SEASON_PACES: Readonly<
  Record<SeasonFormat, Readonly<Record<Exclude<CrewPace, "crew">, Required<PaceValues>>>>
> = {
  vertical: {
    slow: {
      averageShotSec: 4.5,
      shotLengths:
        "a close-up 2.5–4.5 s, a medium 3.5–6 s, a wide at most 6 s, an insert about 2.5 s",
    },
    fast: {
      averageShotSec: 2.5,
      shotLengths: "a close-up 2–3 s, a medium 2.5–4 s, a wide at most 4 s, an insert about 2 s",
    },
  },
  series: {
    slow: {
      averageShotSec: 5,
      shotLengths:
        "a close-up 3–5 s, a medium 4–7 s, a wide or a two-shot that sets a scene 5–8 s, an insert about 2.5 s",
    },
    fast: {
      averageShotSec: 3,
      shotLengths:
        "a close-up 2–3 s, a medium 2.5–4.5 s, a wide or a two-shot that sets a scene 3–6 s, an insert about 2 s",
    },
  },
};

/** The crew's own pace is that of the crew it counts from. */
export function paceValues(
  pace: CrewPace,
  format: SeasonFormat,
  base: PaceValues,
): { [Field in keyof PaceValues]-?: PaceValues[Field] | undefined } {
  const { averageShotSec, shotLengths } = pace === "crew" ? base : SEASON_PACES[format][pace];
  return { averageShotSec, shotLengths };
}

export function paceIn(crew: PaceValues, format: SeasonFormat, base: PaceValues): CrewPace | null {
  const isAt = (pace: CrewPace): boolean => {
    const { averageShotSec, shotLengths } = paceValues(pace, format, base);
    return averageShotSec === crew.averageShotSec && shotLengths === crew.shotLengths;
  };
  return PACES.find(isAt) ?? null;
}
