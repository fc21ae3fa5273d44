import type { ReactNode } from "react";
import "./Menu.css";

/** Over some of a menu's items. It is not read out: each item says for itself what it is, or its group does. */
export const MenuHeading = ({ words, aside }: { words: string; aside?: ReactNode }) => (
  <p aria-hidden className="menuHeading">
    <span>{words}</span>
    <span>{aside}</span>
  </p>
);
