/*
 * Closes the new-show form with the priced press that creates the show and has it written. A press
 * checks first for enough text, then for a connected provider, and then runs `make`; without a
 * connection it opens the connect sheet and hands `makeAfterConnecting` to it. `make` creates the
 * show, renews the form, starts the writer and opens the project, in that order. The form and the
 * `makingShow` flag live in shared stores rather than in this component.
 */
import { useId, useState } from "react";
import { isOwnCrew, type OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import { useAttempt } from "../../app/attempt.ts";
import { providerConnected } from "../../app/connection.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { openConnectSheet } from "../../app/sheets.ts";
import { useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { FIRST_WRITING_STEPS } from "../rules/acts.ts";
import { formAfter, type NewShowForm, newShowRequest, tooShort } from "../rules/newShow.ts";
import { makingShow, newShowForm } from "../state/newShowForm.ts";
import { refreshOwnCrews } from "../state/ownCrews.ts";
import { useWriteQuote } from "../state/writeQuote.ts";
import { isWriterBusy, runWriterSteps } from "../state/writerRun.ts";
import { StepNumber } from "./NumberedSection.tsx";
import "./WriteShow.css";

/** The press that makes a show's folder and has the show written, with what that costs. */
export function WriteShow({
  form,
  words,
  own,
  onTooShort,
}: {
  form: NewShowForm;
  /** How many its text has. */
  words: number;
  /** The creator's own crews of the format. */
  own: readonly OwnCrewFile[];
  /** The press was tried with too few words to write a show from. */
  onTooShort(): void;
}) {
  const { info, providers, catalog, setProject, toast } = useStore();
  const t = useWords();
  const id = useId();
  const { attempt, busy: isAsking } = useAttempt();
  const isMaking = makingShow.use();
  const [isTried, setTried] = useState(false);
  const lacking = tooShort(form.pasted, words);
  const request = newShowRequest(form, own);
  const { format, crew, ownHash, targetSec, seasonSize } = request;
  // `basis` joins the format and the crew, `rests` what else the quote is asked for. Of the text
  // only its length goes in, so an edit that keeps the length leaves both strings the same.
  const quote = useWriteQuote({
    steps: FIRST_WRITING_STEPS,
    draft: request,
    basis: [format, crew, ownHash].join(" "),
    rests: [targetSec, seasonSize, form.pasted, form.text.length, catalog?.fetchedAt].join(" "),
  });

  const make = () =>
    attempt(async () => {
      if (isWriterBusy()) return void toast(t("show:page.crewUpdate.wait"), "caution");
      // Nothing is created without a price. An unpriced quote is asked for again instead, and
      // while there is no quote the press does nothing.
      if (!quote?.priced) return quote?.again();
      // Set before the call and cleared in `finally`, so a failed creation doesn't leave the press
      // on "creating".
      makingShow.set(true);
      const view = await mivo
        .createShow(request)
        .catch((error) => {
          // Main takes a crew only as it was shown here.
          if (isOwnCrew(crew)) void refreshOwnCrews();
          // Thrown on, so that the steps below are skipped and the form keeps its words.
          throw error;
        })
        .finally(() => makingShow.set(false));
      // The form is read from the store again because it may have changed during the wait.
      // `form.text` is still the text as it was at the press, so `formAfter` gets both.
      newShowForm.set(formAfter(form.text, newShowForm.get() ?? form, info.language));
      // Not awaited: the project opens while the writer is at work, with the price that was quoted
      // before the show was created.
      void runWriterSteps(view.root, quote.priced);
      setProject(view);
    });

  /** The menu may have opened a show meanwhile: then this screen was left, and its words wait here. */
  const makeAfterConnecting = () => {
    if (!currentFolderSnapshot() && !makingShow.get()) void make();
  };

  function press(): void {
    // Comes before the check, so that a press with too little text turns the quiet note into an
    // alert.
    setTried(true);
    if (lacking) onTooShort();
    else if (providerConnected(providers.find((one) => one.id === "openrouter"))) void make();
    else openConnectSheet(makeAfterConnecting);
  }

  const lack = lacking && t(lacking === "idea" ? "show:new.needsIdea" : "show:new.needsScript");
  return (
    <footer className="writeShow">
      <div>
        <StepNumber n={3} />
        <p>
          {t(format === "film" ? "show:new.lineFilm" : "show:new.line")}
          <span id={id} className="writeShow-note">
            {isTried && lack ? <span role="alert">{lack}</span> : lack}
            {!lack && quote?.usd === null && (quote.why ?? t("show:price.unread"))}
            {!lack && quote?.priced && t("show:new.by", { model: quote.modelLabel ?? "" })}
          </span>
        </p>
        <PricedButton
          go
          asksAgain
          upTo
          usd={quote?.usd}
          busy={isMaking || isAsking}
          aria-disabled={lacking !== undefined}
          aria-describedby={lacking && id}
          onPress={press}
        >
          {t(isMaking ? "show:new.creating" : "show:new.write")}
        </PricedButton>
      </div>
    </footer>
  );
}
