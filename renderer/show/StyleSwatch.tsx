import type { StyleId } from "../../shared/records.ts";
import "./StyleSwatch.css";

/** A style in the room's own colours. */
export const StyleSwatch = ({ style, size = 18 }: { style: StyleId; size?: number }) => (
  <i
    className={`styleSwatch styleSwatch-${style}`}
    style={{ width: size, height: size }}
    aria-hidden
  />
);
