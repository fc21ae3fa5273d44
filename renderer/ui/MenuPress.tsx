import { type ReactNode, useRef, useState } from "react";
import { OpensIcon } from "./icons.ts";
import { Menu } from "./Menu.tsx";
import { Press, type PressProps } from "./Press.tsx";

interface MenuPressProps extends PressProps {
  /** The menu's name. */
  menu: string;
  /** Its items; each chooses whether the menu closes then. */
  items: (close: () => void) => ReactNode;
  layer?: "page" | "dialog";
  /** Shows that it opens. */
  mark?: ReactNode;
}

/** A press that opens and closes a menu. */
export function MenuPress({
  menu,
  items,
  layer = "page",
  mark = <OpensIcon />,
  children,
  ...attributes
}: MenuPressProps) {
  const [isOpen, setOpen] = useState(false);
  const ref = useRef<HTMLButtonElement>(null);
  const close = () => setOpen(false);
  return (
    <>
      <Press
        {...attributes}
        ref={ref}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {children}
        {mark}
      </Press>
      {isOpen && (
        <Menu anchor={ref} label={menu} layer={layer} onClose={close}>
          {items(close)}
        </Menu>
      )}
    </>
  );
}
