/*
 * Offers a choice of playing rates and passes the chosen one to onChange by way of useSentValue,
 * whose value is the one shown.
 */
import { SPEEDS } from "../../../shared/cut/timing.ts";
import type { ShotSpeed } from "../../../shared/records.ts";
import { useWords } from "../../app/words.ts";
import { Choice } from "../../ui/Choice.tsx";
import { formatNumber } from "../../ui/money.ts";
import { useSentValue } from "../state/sentValue.ts";

export type Speed = 1 | ShotSpeed["rate"];

/**
 * Rate 1 is put in front by hand, ahead of the rates from SPEEDS.
 */
const RATES: readonly Speed[] = [1, ...SPEEDS];

export function SpeedChoice({
  rate,
  onChange,
}: {
  rate: Speed;
  /** Rejects where the speed was not changed. */
  onChange(rate: Speed): Promise<unknown>;
}) {
  const t = useWords();
  const [shown, send] = useSentValue(rate, onChange);
  const options = RATES.map((value) => ({
    value,
    words: t("episode:cut.speedRate", { rate: formatNumber(value) }),
  }));
  // The visible word is hidden from screen readers because Choice carries the same word as its
  // label and it would otherwise be read twice.
  return (
    <>
      <span aria-hidden>{t("episode:cut.speed")}</span>
      <Choice
        label={t("episode:cut.speed")}
        options={options}
        value={shown}
        onChange={(next) => void send(next)}
      />
    </>
  );
}
