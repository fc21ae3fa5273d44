/*
 * Draws the settings' section on the monthly counts from the one `StatsView` that `useCounts`
 * gives. Some presses open a sheet: for a waiting month, for this month's offer or for a receipt.
 * The others ask main for a change, and the whole view it answers with goes to `acceptCounts`, so
 * nothing about the counts is kept here. `ready` and `on` are read separately: `ready` lets the
 * creator look at what would be sent, while changing the mode needs `on`, and a new id or turning
 * off needs both.
 */
import { type ReactNode, useId } from "react";
import { type SentMonth, STATS_MODES, type StatsView } from "../../../shared/counts.ts";
import { useAttempt } from "../../app/attempt.ts";
import { acceptCounts, openCountsSheet, useCounts } from "../../app/counts.ts";
import { marked } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import { Choice } from "../../ui/Choice.tsx";
import { formatUtcDate, monthLabel } from "../../ui/dates.ts";
import { joinWithDots, tidyDots } from "../../ui/dots.ts";
import { Press } from "../../ui/Press.tsx";
import { SettingsSection } from "../../ui/SettingsSection.tsx";
import { Presses } from "../Presses.tsx";
import "./CountsSection.css";

/**
 * Picks the last part of a words key. `on` is asked first, so counts that are on show their mode,
 * such as `auto`, even when `ready` is false. "off" therefore means that they are ready and could
 * be turned on.
 */
function countsStateWord({ ready, on, mode }: StatsView) {
  if (on) return mode;
  return ready ? "off" : "notReady";
}

/** Whether the monthly counts leave this Mac, and those that did. */
export function CountsSection() {
  const counts = useCounts();
  const t = useWords();
  const { attempt } = useAttempt();
  const legend = useId();
  // Without a view there is no section. The hooks stand above this return because React needs the
  // same ones to run at each draw.
  if (!counts) return null;
  const { ready, on, mode, waiting, receipts } = counts;
  // `change(asking)` only makes a handler; main is asked when that handler runs. The presses take
  // the handler as it is, while the mode's `onChange` makes one for the value just chosen and runs
  // it at once, hence the `()` at its end. If main refuses, `acceptCounts` isn't reached and the
  // section goes on showing the view it had.
  const change = (asking: () => Promise<StatsView>) => () =>
    attempt(async () => acceptCounts(await asking()));
  return (
    <SettingsSection title={t("connections:counts.title")}>
      <p>{tidyDots(t(`connections:counts.state.${countsStateWord(counts)}`))}</p>
      {waiting && (
        <Press onClick={() => openCountsSheet({ kind: "waiting", id: waiting.id })}>
          {tidyDots(
            t("connections:counts.sheet.waitingTitle", { month: monthLabel(waiting.month) }),
          )}
        </Press>
      )}
      {on && (
        <div className="counts-mode">
          <small id={legend}>{t("connections:counts.sheet.modeLegend")}</small>
          <Choice
            labelledBy={legend}
            value={mode}
            options={STATS_MODES.map((value) => ({
              value,
              words: t(`connections:counts.sheet.${value}`),
            }))}
            onChange={(next) => change(() => mivo.statsMode(next))()}
          />
        </div>
      )}
      {ready && (
        <Presses>
          <Press
            onClick={() => openCountsSheet({ kind: "offer", source: "connections" })}
            {...marked("counts-show")}
          >
            {t("connections:counts.show")}
          </Press>
          {on && (
            <>
              <Press look="quiet" onClick={change(mivo.statsNewId)}>
                {t("connections:counts.newId")}
              </Press>
              <Press
                look="quiet"
                onClick={change(() => mivo.statsChoose({ on: false, source: "connections" }))}
              >
                {t("connections:counts.turnOff")}
              </Press>
            </>
          )}
        </Presses>
      )}
      {on && <small>{t("connections:counts.turnOffHint")}</small>}
      <Ids counts={counts} />
      {(ready || receipts.length > 0) && <Receipts receipts={receipts} />}
      {(ready || on) && <CountsLeavesNote />}
    </SettingsSection>
  );
}

const Fact = ({ name, children }: { name: string; children: ReactNode }) => (
  <div className="counts-fact">
    <h4>{name}</h4>
    {children}
  </div>
);

/** Under which the counts left: whoever wants them erased needs them. */
function Ids({ counts: { installId, retiredIds, erasure } }: { counts: StatsView }) {
  const t = useWords();
  // With neither a current id nor a retired one, there is nothing to name when asking for erasure,
  // so its address is left out too. Retired ids alone are enough to show it.
  if (!installId && retiredIds.length === 0) return null;
  return (
    <>
      {installId && (
        <Fact name={t("connections:counts.id")}>
          <code>{installId}</code>
          <small>{t("connections:counts.newIdHint")}</small>
        </Fact>
      )}
      {retiredIds.length > 0 && (
        <Fact name={t("connections:counts.retired")}>
          {retiredIds.map((id) => (
            <code key={id}>{id}</code>
          ))}
        </Fact>
      )}
      <small>{t("connections:counts.erasure", { address: erasure })}</small>
    </>
  );
}

/**
 * The section draws this when the counts are ready or at least one month has left, so the sentence
 * for an empty list is seen only while they are ready. A press hands over just the receipt's id,
 * by which the sheet finds both the receipt and its bytes.
 */
function Receipts({ receipts }: { receipts: readonly SentMonth[] }) {
  const t = useWords();
  return (
    <Fact name={t("connections:counts.receipts")}>
      {receipts.length === 0 && <p>{t("connections:counts.noReceipts")}</p>}
      {receipts.length > 0 && (
        <ul>
          {receipts.map(({ id, month, at, outcome }) => (
            <li key={id}>
              <span>
                {joinWithDots([
                  monthLabel(month),
                  formatUtcDate(at),
                  t(`connections:counts.outcome.${outcome}`),
                ])}
              </span>
              <Press look="quiet" small onClick={() => openCountsSheet({ kind: "receipt", id })}>
                {t("connections:counts.showBytes")}
              </Press>
            </li>
          ))}
        </ul>
      )}
    </Fact>
  );
}

function CountsLeavesNote() {
  const t = useWords();
  return (
    <Fact name={t("connections:counts.leaves.title")}>
      <small>{t("connections:counts.leaves.body")}</small>
    </Fact>
  );
}
