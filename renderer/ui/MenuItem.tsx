import type { ComponentProps, ReactNode } from "react";
import { joinClasses } from "./classes.ts";
import { CheckIcon } from "./icons.ts";

interface MenuItemProps extends Omit<ComponentProps<"button">, "onSelect"> {
  onSelect(): void;
  /** Given for one of several that may be chosen. */
  checked?: boolean;
  /** Others may be checked beside it. */
  many?: boolean;
  /** Where others have their check. */
  icon?: ReactNode;
  /** Its name when that is not the text shown. */
  label?: string;
  /** A short text at its end. */
  right?: ReactNode;
}

/** A `<small>` in it stands under its words. */
export const MenuItem = ({
  onSelect,
  checked,
  many,
  icon,
  label,
  right,
  className,
  children,
  ...attributes
}: MenuItemProps) => (
  <button
    type="button"
    {...attributes}
    {...(checked === undefined
      ? { role: "menuitem" }
      : { role: many ? "menuitemcheckbox" : "menuitemradio", "aria-checked": checked })}
    aria-label={label}
    className={joinClasses("menuItem", className)}
    onClick={onSelect}
  >
    {checked ? <CheckIcon data-checked-mark="" /> : icon}
    <span className="menuItem-words">{children}</span>
    {right !== undefined && <span className="menuItem-right">{right}</span>}
  </button>
);
