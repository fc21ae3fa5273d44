/*
 * Takes a note from the creator and sends it to the writer as a paid request to rewrite an episode
 * or a single shot. The note lives in the shared notes state, the price comes from a quote for the
 * same request, and the running state is read from the project. A run that is accepted clears the
 * note and closes the panel; one that is not leaves both as they were. A kept answer from before
 * can be taken instead, with its undo.
 */
import { type KeyboardEvent, type RefObject, useEffect, useId } from "react";
import type { WindowIntent } from "../../../shared/intents.ts";
import type { Draft } from "../../../shared/records.ts";
import { type WriteAsk, writingTask } from "../../../shared/writer/asks.ts";
import { useProject, useToast } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { ElapsedClock } from "../../ui/ElapsedClock.tsx";
import { TextArea } from "../../ui/Field.tsx";
import { isFocusLost } from "../../ui/focus.ts";
import { KeptAnswer } from "../../ui/KeptAnswer.tsx";
import { keyOf } from "../../ui/keys.ts";
import { Press } from "../../ui/Press.tsx";
import { PricedButton } from "../../ui/PricedButton.tsx";
import { lostRunText } from "../../ui/wording/takes.ts";
import { episodeKey } from "../state/episodeStore.ts";
import { useNote } from "../state/notes.ts";
import { pushUndo } from "../state/undo.ts";
import { useAskQuote, useRunningSince, useWriteAsk } from "../state/writerAsks.ts";
import "./RewritePanel.css";

/** Prices the press before anything is written. */
const SHORTEST_NOTE = "…";

/** Has the writer change the episode, or one of its shots, as a note says. */
export function RewritePanel({
  productionId,
  shot,
  field,
  onClose,
}: {
  productionId: string;
  /** Under which it lies, on the script. None for the whole episode. */
  shot?: { id: string; n: number };
  /** Its note, which has the focus whenever it is asked for. */
  field: RefObject<HTMLTextAreaElement | null>;
  onClose(): void;
}) {
  const t = useWords();
  const toast = useToast();
  const run = useWriteAsk();
  const [fieldId, statusId] = [useId(), useId()];
  const project = useProject();
  // The key holds the shot's id, so a note begun for one shot does not turn up under another or
  // under the whole episode.
  const [note, setNote] = useNote({
    productionId,
    of: shot ? `rewrite:${shot.id}` : "rewrite",
  });
  const words = note.trim();
  // The request without its note. It also tells the kept answers which rewrite they must belong
  // to, whatever the field says now.
  const wanted = { what: "rewrite", productionId, ...(shot && { shotId: shot.id }) } as const;
  const ask: WriteAsk = { ...wanted, note: words || SHORTEST_NOTE };
  // Three outcomes are told apart below: a null quote gives the button a null price, an undefined
  // one leaves the price undefined, and a quote with a reason has that shown as text.
  const quote = useAskQuote(ask);
  const since = useRunningSince(project, writingTask(ask));
  const isRunning = since !== undefined;
  // Matched by production and task, not by shot.
  const lost = project.spend.lost?.find(
    ({ isLast, task, production }) => isLast && task === "rewrite" && production === productionId,
  );

  // After a refusal the creator goes on writing.
  useEffect(() => {
    // The field is disabled during a run, which can drop its focus. It is given back when the run
    // ends, unless something else has the focus by then.
    if (!isRunning && isFocusLost()) field.current?.focus({ preventScroll: true });
  }, [isRunning, field]);

  async function rewrite(): Promise<void> {
    // The button is disabled in these cases, but the keyboard shortcut comes here directly. This
    // also keeps the placeholder note from being sent.
    if (words === "" || isRunning) return;
    // The quoted price and its basis go along with the request. A falsy result ends here, so the
    // note stays for another try.
    if (!(await run(ask, quote?.usd, quote?.basis))) return;
    setNote("");
    const done = shot ? t("episode:rewrite.doneShot", { n: shot.n }) : t("episode:rewrite.done");
    toast(done, "ok");
    onClose();
  }

  function takeKept({ asked }: Draft, inverse: WindowIntent | null): void {
    pushUndo(episodeKey(project, productionId), inverse);
    // A note that has changed since the kept answer was asked for is new work and stays. The same
    // words are used up by now.
    if (words === asked) setNote("");
    onClose();
  }

  function onKeyDown(event: KeyboardEvent): void {
    const key = keyOf(event);
    if (key !== "Escape" && key !== "Mod+Enter") return;
    event.preventDefault();
    // Keeps a handler further up from acting on the same Escape or Mod+Enter.
    event.stopPropagation();
    if (key === "Escape") {
      if (!isRunning) onClose();
    }
    // One that is held down would pay again for what failed at once.
    else if (!event.repeat) void rewrite();
  }

  return (
    <section
      className={joinClasses("rewritePanel", shot ? "rewritePanel-sheet" : "rewritePanel-page")}
    >
      <label htmlFor={fieldId}>
        {shot ? t("episode:rewrite.noteShot", { n: shot.n }) : t("episode:rewrite.note")}
      </label>
      <TextArea
        id={fieldId}
        ref={field}
        spellCheck
        placeholder={t("episode:rewrite.placeholder")}
        value={note}
        disabled={isRunning}
        onChange={(event) => setNote(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      <div className="rewritePanel-presses">
        <PricedButton
          upTo
          usd={quote === null ? null : quote?.usd}
          disabled={words === "" || isRunning}
          aria-describedby={statusId}
          onPress={rewrite}
        >
          {shot ? t("episode:rewrite.pressShot", { n: shot.n }) : t("episode:rewrite.press")}
        </PricedButton>
        <Press look="quiet" disabled={isRunning} onClick={onClose}>
          {t("episode:rewrite.cancel")}
        </Press>
        <p id={statusId} role="status">
          {isRunning ? (
            <>
              {t("episode:rewrite.running")} <ElapsedClock since={since} />
            </>
          ) : (
            quote && !quote.why && t("episode:rewrite.where", { model: quote.modelLabel })
          )}
        </p>
      </div>
      {!isRunning && quote?.why && <p>{quote.why}</p>}
      {!isRunning && <KeptAnswer wanted={wanted} onLanded={takeKept} />}
      {lost && <p>{lostRunText(lost)}</p>}
    </section>
  );
}
