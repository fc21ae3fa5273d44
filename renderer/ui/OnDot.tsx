import { joinClasses } from "./classes.ts";
import "./OnDot.css";

/** Full when something is connected. Words beside it say the same. */
export const OnDot = ({ on }: { on: boolean }) => (
  <i className={joinClasses("onDot", on && "onDot-on")} />
);
