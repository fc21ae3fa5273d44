/*
 * Holds the three feet that the adjust dialog can end with: a question about unsaved changes, a
 * notice that the crew has changed meanwhile, and the usual one with price and confirmation. They
 * share one focusable footer and keep no state, so the caller decides which is drawn and what its
 * presses do.
 */
import type { ReactNode } from "react";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { focusNow, keepFocus } from "../../ui/focus.ts";
import { Press } from "../../ui/Press.tsx";
import { WithAmount } from "../../ui/WithAmount.tsx";

/** What the adjust dialog asks or offers last: one thing at a time. */

const Foot = ({ children }: { children: ReactNode }) => (
  <footer ref={keepFocus} tabIndex={-1}>
    {children}
  </footer>
);

/**
 * The focus ref sits on the press that keeps the changes, so Enter without a thought loses
 * nothing.
 */
export function DiscardFoot({ onKeep, onDiscard }: { onKeep(): void; onDiscard(): void }) {
  const t = useWords();
  return (
    <Foot>
      <p role="alert">{t("show:crewAdjust.foot.dirty")}</p>
      <Press ref={focusNow} onClick={onKeep}>
        {t("show:crewAdjust.foot.keep")}
      </Press>
      <Press look="quiet" onClick={onDiscard}>
        {t("show:crewAdjust.foot.discard")}
      </Press>
    </Foot>
  );
}

/**
 * Offers a single way on, reading again, so stale changes can't be confirmed from here.
 */
export function MovedFoot({ onReadAgain }: { onReadAgain(): void }) {
  const t = useWords();
  return (
    <Foot>
      <p role="alert">{t("show:crewAdjust.done.stale")}</p>
      <Press onClick={onReadAgain}>{t("show:crewAdjust.foot.again")}</Press>
    </Foot>
  );
}

/**
 * `gone` takes the place of the price but disables nothing itself; the caller has to clear
 * `enabled` as well. Going back is held up only by `busy`, so it stays open for a crew that can't
 * be used.
 */
export function ConfirmFoot({
  back,
  onBack,
  gone,
  price,
  words,
  enabled,
  busy,
  onConfirm,
  onSaveAsNew,
}: {
  /** The crew of Mivo's that it can go back to. */
  back: string | undefined;
  onBack(): void;
  /** Which model keeps the crew from being used. */
  gone: string | undefined;
  /**
   * `amounts` are the pieces of `text` that are handed over to be marked as money.
   */
  price: { text: string; amounts: string[] };
  words: string;
  enabled: boolean;
  busy: boolean;
  onConfirm(): void;
  /**
   * Without a handler the press for saving as new is not drawn at all.
   */
  onSaveAsNew: (() => void) | undefined;
}) {
  const t = useWords();
  return (
    <Foot>
      {back !== undefined && (
        <Press look="quiet" className="crewAdjust-back" disabled={busy} onClick={onBack}>
          {t("show:crewAdjust.foot.back", { name: back })}
        </Press>
      )}
      <p className={joinClasses(gone && "crewAdjust-gone")}>
        {gone ?? <WithAmount text={price.text} amount={price.amounts} />}
      </p>
      {onSaveAsNew && (
        <Press disabled={!enabled || busy} onClick={onSaveAsNew}>
          {t("show:crewAdjust.foot.saveNew")}
        </Press>
      )}
      <Press look="go" disabled={!enabled} busy={busy} onClick={onConfirm}>
        {words}
      </Press>
    </Foot>
  );
}
