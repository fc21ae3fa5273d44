/*
 * Draws one of three sheets by the `kind` that was opened, each with its month's message inside
 * `CountsFrame`. `Offer` previews this month and can turn the counts on, `Waiting` sends or skips
 * a month that is held, and `Receipt` only shows one that left. The two that decide go through
 * `useAnswer`, which asks main, hands the new view to `acceptCounts`, closes the sheet and may
 * then toast. Turning on and sending stay disabled until a message is there to be seen; saying no
 * or skipping doesn't need one.
 */
import { useState } from "react";
import { STATS_MODES, type StatsSource, type StatsView } from "../../../shared/counts.ts";
import { useAttempt } from "../../app/attempt.ts";
import { acceptCounts, type CountsSheet as Opened, useCounts } from "../../app/counts.ts";
import { marked } from "../../app/marks.ts";
import { type ToastTone, useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { Choice } from "../../ui/Choice.tsx";
import { formatUtcDate, monthLabel } from "../../ui/dates.ts";
import { tidyDots } from "../../ui/dots.ts";
import { Press } from "../../ui/Press.tsx";
import { CountsFrame, messageIn, useMessage } from "./CountsFrame.tsx";

/** The monthly counts that would leave this Mac, wait to leave, or left; and the creator's word on them. */

export function CountsSheet({ sheet, onClose }: SheetProps & { sheet: Opened }) {
  // `kind` also tells which members the sheet has: an offer carries the `source` it was opened
  // from, the other two the `id` of their month.
  switch (sheet.kind) {
    case "offer":
      return <Offer source={sheet.source} onClose={onClose} />;
    case "waiting":
      return <Waiting id={sheet.id} onClose={onClose} />;
    case "receipt":
      return <Receipt id={sheet.id} onClose={onClose} />;
  }
}

interface SheetProps {
  onClose: () => void;
}

/** Sends the creator's word, and closes the sheet once main has taken it. */
function useAnswer(onClose: () => void) {
  const { toast } = useStore();
  const { attempt, busy } = useAttempt();
  // Main is asked first, and nothing after that runs if it refuses: the view stays, no success is
  // told, and the sheet remains open for another try. Both presses of a sheet take `busy` from
  // this one attempt, so while either waits for main, both show it.
  const answer = (asking: () => Promise<StatsView>, told?: string, tone: ToastTone = "ok") =>
    attempt(async () => {
      acceptCounts(await asking());
      onClose();
      // Without `told` the sheet closes silently, as an offer does when it was opened from the
      // settings.
      if (told) toast(tidyDots(told), tone);
    });
  return { answer, busy };
}

/**
 * The whole footer of a sheet that asks nothing: a receipt, or an offer whose counts are already
 * on.
 */
const Close = ({ onClose }: SheetProps) => {
  const t = useWords();
  return (
    <Press onClick={onClose} {...marked("autofocus")}>
      {t("connections:counts.sheet.close")}
    </Press>
  );
};

/** What this month's message would be. While the counts are off, they can be turned on here. */
function Offer({ source, onClose }: SheetProps & { source: StatsSource }) {
  const t = useWords();
  const counts = useCounts();
  const reading = useMessage();
  // Null until the bytes are in, and after a refusal. The month then comes from the clock, as the
  // first seven characters of the UTC date: 2026-12-14T21:20:00.000Z gives 2026-12.
  const message = messageIn(reading);
  const { answer, busy } = useAnswer(onClose);
  // The view's mode is taken at the first draw only, so a view that changes later doesn't undo the
  // creator's pick. Choosing a card changes just this state; main learns the mode together with
  // `on: true`.
  const [mode, setMode] = useState(counts?.mode ?? "ask");
  // Decides the title, the lead and the footer. A missing view counts as off, so the sheet then
  // offers the choice.
  const on = counts?.on ?? false;
  // The sheet has its words before its bytes, and nothing moves when they come.
  const month = monthLabel(message?.month ?? new Date().toISOString().slice(0, 7), true);
  // In the settings, the creator sees what became of it.
  const told = (words: string) => (source === "connections" ? undefined : words);

  // Saying no is an answer that main is told, with the `source`, whereas dismissing the frame runs
  // `onClose` alone and tells it nothing. The autofocus mark sits on "no", or on the close press
  // when the counts are on, and not on the press that turns them on.
  return (
    <CountsFrame
      kind="offer"
      title={t(on ? "connections:counts.sheet.onTitle" : "connections:counts.sheet.offerTitle")}
      reading={reading}
      onClose={onClose}
      footer={
        on ? (
          <Close onClose={onClose} />
        ) : (
          <>
            <h3 id="counts-mode">{t("connections:counts.sheet.modeLegend")}</h3>
            <Choice
              look="cards"
              labelledBy="counts-mode"
              value={mode}
              options={STATS_MODES.map((value) => ({
                value,
                words: (
                  <>
                    <b>{t(`connections:counts.sheet.${value}`)}</b>
                    {t(`connections:counts.sheet.${value}Hint`)}
                  </>
                ),
              }))}
              onChange={setMode}
            />
            <Press
              busy={busy}
              onClick={() =>
                answer(
                  () => mivo.statsChoose({ on: false, source }),
                  told(t("connections:counts.turnedOff")),
                )
              }
              {...marked("autofocus")}
            >
              {t("connections:counts.sheet.no")}
            </Press>
            <Press
              busy={busy}
              disabled={!message}
              onClick={() =>
                answer(
                  () => mivo.statsChoose({ on: true, mode, source }),
                  told(t("connections:counts.turnedOn")),
                )
              }
            >
              {t("connections:counts.sheet.turnOn")}
            </Press>
          </>
        )
      }
    >
      <p>
        {t(on ? "connections:counts.sheet.onLead" : "connections:counts.sheet.offerLead", {
          month,
        })}
      </p>
      <p>{t("connections:counts.sheet.never")}</p>
      <p>{t("connections:counts.sheet.where")}</p>
      <p>{t("connections:counts.sheet.deal")}</p>
      <p>{t("connections:counts.sheet.published", { page: counts?.numbers ?? "" })}</p>
    </CountsFrame>
  );
}

/** A month that leaves, or doesn't, by the creator's word. */
function Waiting({ id, onClose }: SheetProps & { id: string }) {
  const t = useWords();
  const counts = useCounts();
  const reading = useMessage(id);
  const message = messageIn(reading);
  const { answer, busy } = useAnswer(onClose);
  // The view knows the month before the bytes come, so the title needn't wait for them. The
  // toast's words are made at the press, before main answers, and so keep this month even when the
  // new view has nothing waiting any more.
  const month = monthLabel(message?.month ?? counts?.waiting?.month ?? "");
  // `statsReview` takes `false` to skip the month and `true` to send it. Skipping is told in the
  // "info" tone, sending in the default "ok".
  return (
    <CountsFrame
      kind="waiting"
      title={t("connections:counts.sheet.waitingTitle", { month })}
      reading={reading}
      note={t("connections:counts.sheet.waitingSkip")}
      onClose={onClose}
      footer={
        <>
          <Press
            busy={busy}
            onClick={() =>
              answer(
                () => mivo.statsReview(id, false),
                t("connections:counts.skipped", { month }),
                "info",
              )
            }
            {...marked("autofocus")}
          >
            {t("connections:counts.sheet.skip")}
          </Press>
          <Press
            busy={busy}
            disabled={!message}
            onClick={() =>
              answer(() => mivo.statsReview(id, true), t("connections:counts.sent", { month }))
            }
          >
            {t("connections:counts.sheet.send")}
          </Press>
        </>
      }
    >
      <p>{t("connections:counts.sheet.waitingLead")}</p>
    </CountsFrame>
  );
}

/** A month that left. */
function Receipt({ id, onClose }: SheetProps & { id: string }) {
  const t = useWords();
  // Found again by id in the current view, not handed over by the press that opened the sheet. If
  // it isn't there, the line with its date and outcome is left out and the rest is still drawn.
  const receipt = useCounts()?.receipts.find((one) => one.id === id);
  const reading = useMessage(id);
  // The receipt's month fills the title while the bytes are being read, and also when reading them
  // is refused.
  const month = monthLabel(messageIn(reading)?.month ?? receipt?.month ?? "");
  return (
    <CountsFrame
      kind="receipt"
      title={t("connections:counts.sheet.receiptTitle", { month })}
      reading={reading}
      onClose={onClose}
      footer={<Close onClose={onClose} />}
    >
      {receipt && (
        <p>
          {t("connections:counts.sheet.receiptLead", {
            date: formatUtcDate(receipt.at),
            id: receipt.installId,
          })}{" "}
          <code data-counts-outcome>{t(`connections:counts.outcome.${receipt.outcome}`)}</code>
        </p>
      )}
    </CountsFrame>
  );
}
