/*
 * Offers the paces as chips, each with its average shot length, and tells how many shots an
 * episode comes to. The lengths are worked out from the base crew, so they stay the same whatever
 * is chosen.
 */
import { PACES, paceValues, type SeasonFormat } from "../../../shared/crews/pace.ts";
import type { CrewPace } from "../../../shared/intents.ts";
import type { Crew } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { formatNumber } from "../../ui/money.ts";
import { lengthWords } from "../../ui/wording/shows.ts";
import { ChoiceChips } from "./ChoiceChips.tsx";

/**
 * Used where a pace has no average, so the count below always has a divisor: 60 s then make 15
 * shots.
 */
const UNKNOWN_SEC = 4;

const paceShotSec = (pace: CrewPace, format: SeasonFormat, base: Crew): number =>
  paceValues(pace, format, base).averageShotSec ?? UNKNOWN_SEC;

/** How long the shots of an episode hold. */
export function PaceChoice({
  format,
  value,
  base,
  current,
  crewName,
  targetSec,
  onChange,
}: {
  format: SeasonFormat;
  value: CrewPace | undefined;
  /** Where the crew's own pace comes from. */
  base: Crew;
  /** The crew before it is adjusted. */
  current: Crew;
  crewName: string;
  targetSec: number;
  onChange(pace: CrewPace): void;
}) {
  const t = useWords();
  const secondsOf = (pace: CrewPace): number => paceShotSec(pace, format, base);
  // With no pace chosen, the crew's present average counts, and only without one the crew pace of
  // the base.
  const shown = value ? secondsOf(value) : (current.averageShotSec ?? secondsOf("crew"));
  // 60 s at 2.5 s are 24 shots. An episode shorter than half a shot would round to 0, so at least
  // one is told.
  const count = Math.max(1, Math.round(targetSec / shown));
  return (
    <>
      <ChoiceChips
        label={t("show:crewAdjust.pace.title")}
        options={PACES.map((pace) => ({
          value: pace,
          word: t(`show:crewAdjust.pace.${pace}`, { name: crewName }),
          detail: t("show:crewAdjust.pace.seconds", { s: formatNumber(secondsOf(pace)) }),
        }))}
        value={value}
        onChange={onChange}
      />
      {!value && <p>{t("show:crewAdjust.pace.asIs", { s: formatNumber(shown) })}</p>}
      <p>{t("show:crewAdjust.pace.shots", { count, length: lengthWords(targetSec) })}</p>
    </>
  );
}
