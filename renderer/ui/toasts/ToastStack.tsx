/*
 * Draws the store's toasts in one overlay and has place.ts keep that overlay clear of what has to
 * be pressed. The store owns the list; here a toast gets its icon, its wording and at most one
 * press. Placing needs the drawn element, so it starts after each change of the list and is ended
 * by the function that keepPlaced returns.
 */
import { useLayoutEffect, useRef } from "react";
import { marked } from "../../app/marks.ts";
import { openFeedback, useSheet } from "../../app/sheets.ts";
import { type Toast, type ToastAction, useStore } from "../../app/store.tsx";
import { useWords } from "../../app/words.ts";
import { CautionIcon, CheckIcon } from "../icons.ts";
import { Overlay } from "../Overlay.tsx";
import { Press } from "../Press.tsx";
import { hideAccountWords } from "../wording/account.ts";
import { keepPlaced } from "./place.ts";
import "./ToastStack.css";

/**
 * The store's toasts, over whatever screen or sheet is open. It is there before the first of them: a screen reader reads
 * out only what comes into a part that it knows.
 */
export function ToastStack() {
  const { toasts, info, dismissToast } = useStore();
  const isFeedbackOpen = useSheet()?.kind === "feedback";
  const t = useWords();
  const ref = useRef<HTMLDivElement>(null);
  // Runs before the browser paints, so a new toast is not seen in the wrong corner first. While
  // there are no toasts, nothing watches the page.
  useLayoutEffect(
    () => (ref.current && toasts.length > 0 ? keepPlaced(ref.current) : undefined),
    // Other toasts have another size.
    [toasts],
  );

  const tellUs: ToastAction = {
    label: t("common:toast.tellUs"),
    run: () => openFeedback({ from: "failure", start: "broke" }),
  };
  // A toast's own action goes before the press for feedback, which only errors get, and not while
  // the feedback sheet is open.
  const actionOf = ({ action, tone }: Toast) =>
    action ?? (tone === "error" && !isFeedbackOpen ? tellUs : undefined);

  return (
    <Overlay ref={ref} role="log" className="toastStack" {...marked("toasts")}>
      {toasts.map((toast) => {
        const { id, text, answer, tone } = toast;
        // Only these two tones are read out as alerts and have account details taken out of their
        // text.
        const isTrouble = tone === "error" || tone === "caution";
        const action = actionOf(toast);
        return (
          <div key={id} className={`toast toast-${tone}`} role={isTrouble ? "alert" : undefined}>
            {tone === "ok" && <CheckIcon />}
            {isTrouble && <CautionIcon />}
            <p>
              {isTrouble ? hideAccountWords(text, info.hideAccount) : text}
              {answer && !info.hideAccount && <span className="toast-answer">{answer}</span>}
            </p>
            {action && (
              <Press
                look="quiet"
                small
                data-toast-action={action === tellUs ? "tell-us" : "own"}
                onClick={() => {
                  // Dismissed first, so the toast goes even if its action throws.
                  dismissToast(id);
                  action.run();
                }}
              >
                {action.label}
              </Press>
            )}
          </div>
        );
      })}
    </Overlay>
  );
}
