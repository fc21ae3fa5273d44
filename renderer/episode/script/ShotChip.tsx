import type { ReactNode } from "react";
import { MenuPress } from "../../ui/MenuPress.tsx";
import "./ShotChip.css";

/** One thing that a shot is made of: it opens the menu in which it is chosen. */
export const ShotChip = ({
  icon,
  words,
  writable,
  label,
  ...menu
}: {
  icon: ReactNode;
  words: string;
  writable: boolean;
  label: string;
  /** The menu's name. */
  menu: string;
  items: (close: () => void) => ReactNode;
}) =>
  writable ? (
    <MenuPress look="quiet" small className="shotChip" aria-label={label} {...menu}>
      {icon}
      <span>{words}</span>
    </MenuPress>
  ) : (
    <span className="shotChip">
      {icon}
      <span>{words}</span>
    </span>
  );
