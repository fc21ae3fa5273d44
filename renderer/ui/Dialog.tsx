import { type ComponentProps, useEffect, useEffectEvent, useLayoutEffect, useRef } from "react";
import { byMark, marked } from "../app/marks.ts";
import { joinClasses } from "./classes.ts";
import { focusablesIn, isFocusLost, placeOfFocus } from "./focus.ts";
import { keyOf } from "./keys.ts";
import { Overlay } from "./Overlay.tsx";
import "./Dialog.css";

/** The scrims of the open dialogs, the oldest first. Only the last one takes presses and keys. */
const DIALOG_STACK: HTMLElement[] = [];

function keepTopAlive(): void {
  const page = document.getElementById("root");
  if (page) page.inert = DIALOG_STACK.length > 0;
  for (const scrim of DIALOG_STACK) scrim.inert = scrim !== DIALOG_STACK.at(-1);
}

type Named = { labelledBy: string; label?: never } | { label: string; labelledBy?: never };

export type DialogProps = Omit<ComponentProps<"div">, "onCancel"> &
  Named & {
    onCancel(): void;
    /** Has the focus afterwards when what had it before is gone. */
    restore?: (() => HTMLElement | null | undefined) | undefined;
    surface?: "sheet" | "popover";
  };

/**
 * Lies over the window until its owner takes it away; Escape and a press beside it only ask for that. It holds a
 * `<header>` and a `<footer>` that stay, and between them a `<div>` that scrolls.
 */
export function Dialog({
  labelledBy,
  label,
  onCancel,
  restore,
  surface = "sheet",
  className,
  ...attributes
}: DialogProps) {
  const scrim = useRef<HTMLDivElement>(null);
  const dialog = useRef<HTMLDivElement>(null);
  const restored = useEffectEvent(() => restore?.());

  useLayoutEffect(() => {
    const [lying, box, before] = [scrim.current, dialog.current, document.activeElement];
    if (!lying || !box) return;
    DIALOG_STACK.push(lying);
    keepTopAlive();
    const first = box.querySelector<HTMLElement>(byMark("autofocus")) ?? focusablesIn(box)[0];
    (first ?? box).focus();
    return () => {
      DIALOG_STACK.splice(DIALOG_STACK.indexOf(lying), 1);
      keepTopAlive();
      if (before instanceof HTMLElement) before.focus();
      // It may go with the dialog, or may have gone before it.
      requestAnimationFrame(() => {
        if (isFocusLost()) restored()?.focus();
      });
    };
  }, []);

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const box = dialog.current;
    const isTop = DIALOG_STACK.at(-1) === scrim.current;
    if (!box || !isTop || event.defaultPrevented) return;
    if (document.activeElement?.closest(byMark("floating"))) return;
    const key = keyOf(event);
    if (key === "Escape" && !document.querySelector(byMark("floating"))) {
      event.preventDefault();
      onCancel();
    }
    if (key === "Tab" || key === "Shift+Tab") keepFocus(event, box, key === "Tab" ? 1 : -1);
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    addEventListener("keydown", listener);
    return () => removeEventListener("keydown", listener);
  }, []);

  return (
    <Overlay
      ref={scrim}
      className="dialog-scrim"
      {...marked("dialog-scrim")}
      onPressBeside={onCancel}
    >
      <div
        {...attributes}
        ref={dialog}
        // Not `aria-modal`, which on a Mac hides the toasts over it from a screen reader. What lies under it is inert.
        role="dialog"
        aria-labelledby={labelledBy}
        aria-label={label}
        tabIndex={-1}
        className={joinClasses("dialog", `dialog-${surface}`, className)}
      />
    </Overlay>
  );
}

/** Tab goes round within the dialog, and past the toasts that lie over it. */
function keepFocus(event: KeyboardEvent, dialog: HTMLElement, step: 1 | -1): void {
  const own = focusablesIn(dialog);
  const toasts = document.querySelector(byMark("toasts"));
  const ring = [...own, ...(toasts ? focusablesIn(toasts) : [])];
  const active = document.activeElement;
  const at = placeOfFocus(ring);
  // From what only a script has focused, the browser knows the way.
  if (at < 0 && active !== dialog && dialog.contains(active)) return;
  if (own[at] && own[at + step]) return;
  event.preventDefault();
  const next = at < 0 ? (step > 0 ? 0 : -1) : (at + step) % ring.length;
  ring.at(next)?.focus();
}
