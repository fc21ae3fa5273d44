import type { KeyboardEvent, MouseEvent } from "react";
import { useWords } from "../app/words.ts";
import { Press, type PressProps } from "./Press.tsx";
import { PriceChip } from "./PriceChip.tsx";
import { paidButtonAttrs } from "./paidButtonAttrs.ts";

interface PricedButtonProps extends Omit<PressProps, "look" | "price" | "onClick"> {
  /** Null for no readable price; nothing while it is being read. */
  usd?: number | null | undefined;
  /** It may cost less. */
  upTo?: boolean;
  /** The one next press of its screen. */
  go?: boolean;
  /** It costs nothing, and needs no price. */
  free?: boolean;
  /** It can be pressed without a price, and then asks for it again in place of sending anything. */
  asksAgain?: boolean;
  /** The words that are read out, for a press that shows an icon or a short word. */
  label?: string | undefined;
  onPress(): void;
}

/** A press that pays what it shows. */
export function PricedButton({
  usd,
  upTo = false,
  go = false,
  free = false,
  asksAgain = false,
  label,
  disabled,
  busy = false,
  onPress,
  children,
  ...attributes
}: PricedButtonProps) {
  const t = useWords();
  const isReading = !free && usd === undefined;
  const isUnpriced = !free && usd === null && !asksAgain;
  const hasChip = !free && !busy && !(isReading && asksAgain);

  function onClick({ detail }: MouseEvent): void {
    // The second press of a double-click may meet what has only just come under the pointer.
    const isSecond = !free && detail > 1;
    if (!isReading && !isSecond) onPress();
  }

  /** One that is held down would pay for each next thing that comes under it. */
  function onKeyDown(event: KeyboardEvent): void {
    if (!free && event.repeat && event.key === "Enter") event.preventDefault();
  }

  return (
    <Press
      {...(!free && paidButtonAttrs(usd, isReading))}
      {...attributes}
      // A price is read in a moment: meanwhile the press keeps the focus.
      {...(isReading && { "aria-busy": true, "aria-disabled": true })}
      look={go ? "go" : "plain"}
      disabled={disabled || isUnpriced}
      busy={busy}
      onClick={onClick}
      onKeyDown={onKeyDown}
      price={hasChip && <PriceChip usd={usd} upTo={upTo} unknown={t("show:price.none")} />}
    >
      {label === undefined ? (
        children
      ) : (
        <>
          <span aria-hidden>{children}</span>
          <span className="unseen">{label}</span>
        </>
      )}
    </Press>
  );
}
