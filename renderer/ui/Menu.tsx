/*
 * Shows items in a popover and keeps a single tab stop among them: one has tabIndex 0, the others
 * -1. The items are read from the DOM each time, so the stop is set after each render and moved by
 * the key handler in between.
 */
import { type ComponentProps, type KeyboardEvent, useLayoutEffect, useRef } from "react";
import { joinClasses } from "./classes.ts";
import { placeOfFocus } from "./focus.ts";
import { keyOf } from "./keys.ts";
import { menuKeyTarget } from "./menuKeyTarget.ts";
import { Popover, type PopoverProps } from "./Popover.tsx";
import "./Menu.css";

interface MenuProps
  extends ComponentProps<"div">,
    Pick<PopoverProps, "anchor" | "onClose" | "prefer" | "steady" | "layer"> {
  label?: string;
  labelledBy?: string;
  /** It grows with the panel, so that a part of it can scroll between others that stay. */
  fill?: boolean;
}

/**
 * The prefix also matches radio and checkbox items. Disabled ones are left out, so the keys pass
 * over them.
 */
const itemsIn = (menu: HTMLElement): HTMLElement[] => [
  ...menu.querySelectorAll<HTMLElement>('[role^="menuitem"]:not(:disabled)'),
];

/** Items of which Tab reaches one, and the arrows and first letters the others. */
export function Menu({
  anchor,
  onClose,
  prefer,
  steady,
  layer,
  label,
  labelledBy,
  fill,
  className,
  ...attributes
}: MenuProps) {
  const ref = useRef<HTMLDivElement>(null);

  // After every drawing, since the items come and go.
  useLayoutEffect(() => {
    const items = ref.current ? itemsIn(ref.current) : [];
    // The focused item keeps the stop, then the first checked one, then the first of all.
    const reached =
      items[placeOfFocus(items)] ?? items.find((item) => item.ariaChecked === "true") ?? items[0];
    for (const item of items) item.tabIndex = item === reached ? 0 : -1;
  });

  function move(event: KeyboardEvent<HTMLDivElement>): void {
    const items = itemsIn(event.currentTarget);
    const index = placeOfFocus(items);
    const texts = items.map((item) => item.textContent);
    const target = menuKeyTarget(texts, index, keyOf(event));
    const next = target === undefined ? undefined : items[target];
    // A key without a target stays unprevented, since the popover ignores prevented keys and
    // closes on Escape.
    if (!next) return;
    event.preventDefault();
    // Moving the focus causes no render here, so the stop has to move by hand.
    for (const item of items) item.tabIndex = item === next ? 0 : -1;
    next.focus();
  }

  return (
    <Popover anchor={anchor} onClose={onClose} prefer={prefer} steady={steady} layer={layer}>
      <div
        {...attributes}
        ref={ref}
        role="menu"
        aria-label={label}
        aria-labelledby={labelledBy}
        className={joinClasses("menu", fill && "menu-fill", className)}
        onKeyDown={move}
      />
    </Popover>
  );
}
