/*
 * Draws the one press that takes a show further, with its price and the lines that explain its
 * state. The show and its productions decide the act, the act gives the writer's steps, and the
 * steps are quoted before they can be run. A press either opens a production or starts the writer
 * with the quote that was shown. Failed, lost and kept runs are told below the press.
 */
import { useMemo } from "react";
import type { AppInfo } from "../../shared/bridge.ts";
import { writingBasis } from "../../shared/crews/copies.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { Show } from "../../shared/records.ts";
import { writingTask } from "../../shared/writer/asks.ts";
import { isForStep } from "../../shared/writer/keptAnswers.ts";
import { useToast } from "../app/store.tsx";
import { type Translate, useWords } from "../app/words.ts";
import { keepFocus } from "../ui/focus.ts";
import { KeptAnswer } from "../ui/KeptAnswer.tsx";
import { PricedButton } from "../ui/PricedButton.tsx";
import { hideAccountWords } from "../ui/wording/account.ts";
import { lostRunText } from "../ui/wording/takes.ts";
import { nextWriterAct, stepsOfAct, type WriterAct } from "./rules/acts.ts";
import { useWriteQuote } from "./state/writeQuote.ts";
import {
  clearFailedWriterRun,
  isWriterBusy,
  runWriterSteps,
  type WriterRun,
} from "./state/writerRun.ts";
import "./ShowNextAction.css";

/** The next press of the show: the writer writes on, or the creator goes on with an episode. */
export function ShowNextAction({
  project,
  show,
  edits,
  writing,
  info,
  pricesAt,
  onOpen,
}: {
  project: ProjectView;
  show: Show;
  edits: boolean;
  writing: WriterRun | null;
  info: AppInfo;
  /** When the prices of models were read. */
  pricesAt: string | undefined;
  onOpen(productionId: string): void;
}) {
  const t = useWords();
  const toast = useToast();
  const { root, file, characters, productions, drafts, spend } = project;
  const isRunning = writing?.running === true;
  // A run that is going on has a say in what comes next, so the act may be missing although the
  // show isn't finished.
  const act = nextWriterAct(show, productions, isRunning);
  // Without `edits` there are no steps, and so nothing to price or to run.
  const steps = edits ? stepsOfAct(act) : undefined;
  // A take that lands changes no price of the writer's.
  const rests = useMemo(
    () => ({ file, characters, productions, pricesAt }),
    [file, characters, productions, pricesAt],
  );
  // The basis joins what each step is written from into one string, so that a change in any step
  // changes it.
  const quote = useWriteQuote({
    steps,
    basis: (steps ?? [])
      .map((step) => writingBasis(show, productions, writingTask(step)))
      .join(" "),
    rests,
  });

  // The hooks stand above this point, as React needs them in the same order at each drawing. The
  // empty box remains for the focus, and says that the show is made only if it has a plan and no
  // run is on.
  if (!act) {
    const isMade = !isRunning && show.plan.length > 0;
    const made = t(show.format === "film" ? "show:next.filmMade" : "show:next.seasonMade");
    return (
      <div ref={keepFocus} tabIndex={-1} className="showNextAction">
        {isMade && <p>{made}</p>}
      </div>
    );
  }
  // Someone who can't edit may still go on to an episode, but isn't shown the acts of the writer.
  if (act.act !== "continue" && !edits) return null;

  const wait = t("show:page.crewUpdate.wait");
  // After a reload the window has forgotten a run that main still has.
  const streaming = drafts.filter(({ status }) => status === "streaming");
  // True as soon as one of the steps has a draft that is streaming. The press is then shut, and
  // the words for waiting are shown.
  const isWritten = steps?.some((step) => streaming.some((draft) => isForStep(draft, step)));
  const failed = writing?.failed && hideAccountWords(writing.failed, info.hideAccount);
  const first = steps?.[0];
  // Only a lost run that is marked as the last, and that belongs to the first step of this act, is
  // told.
  const lost = spend.lost?.find((run) => run.isLast && first && isForStep(run, first));

  // The old failure is cleared first, so it doesn't stand beside a new try. Opening a production
  // needs no free writer. For the rest, a busy writer gives a warning instead of a second run, a
  // priced quote is run, and a quote without a price is asked for again.
  function press(): void {
    clearFailedWriterRun();
    if (act?.act === "continue") onOpen(act.id);
    else if (isWriterBusy()) toast(wait, "caution");
    else if (quote?.priced) void runWriterSteps(root, quote.priced);
    else quote?.again();
  }

  return (
    <div ref={keepFocus} tabIndex={-1} className="showNextAction">
      <PricedButton
        go
        asksAgain
        upTo
        free={!quote}
        usd={quote?.usd}
        disabled={isWritten === true}
        onPress={press}
      >
        {pressWords(t, act, show.format === "film")}
      </PricedButton>
      <div>
        {first && <KeptAnswer wanted={first} onLanded={clearFailedWriterRun} />}
        {failed && <p role="alert">{t("show:writing.failed", { reason: failed })}</p>}
        {lost && <p>{lostRunText(lost)}</p>}
        {isWritten && <p>{wait}</p>}
        {quote?.usd === null && !failed && <p>{quote.why ?? t("show:price.unread")}</p>}
        {act.act === "writeShow" && (
          <p>{t(show.format === "film" ? "show:new.lineFilm" : "show:new.line")}</p>
        )}
        {act.act === "writeEpisode" && <p>{t("show:next.writeLine", { n: act.n })}</p>}
      </div>
    </div>
  );
}

/**
 * `n` is read only after "writeShow" is dealt with, as the other two acts carry a number. What is
 * left at the end is "continue".
 */
function pressWords(t: Translate, act: WriterAct, isFilm: boolean): string {
  if (act.act === "writeShow") return t("show:next.writeShow");
  const { n } = act;
  if (act.act === "writeEpisode") return t("show:next.writeEpisode", { n });
  return isFilm ? t("show:next.continueFilm") : t("show:next.continue", { n });
}
