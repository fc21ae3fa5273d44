/*
 * Draws a small outline shaped like a format, with two equal bars over it where the format and
 * frame give a letterbox ratio.
 */
import type { FormatId, Show } from "../../shared/records.ts";
import { isUpright, letterboxBar, letterboxOf } from "../../shared/show/formats.ts";
import { joinClasses } from "./classes.ts";
import "./FormatGlyph.css";

/** The frame of a format as an outline, with the bars that crop a film. */
export function FormatGlyph({
  format,
  frame,
  size = 44,
  className,
}: {
  format: FormatId;
  frame?: Show["frame"] | undefined;
  size?: number;
  className?: string;
}) {
  // `size` is the height: at 44 an upright format is 25 wide and another 78. Both are rounded
  // first, so that the bars are worked out from the size that is drawn.
  const width = Math.round(size * (isUpright(format) ? 9 / 16 : 16 / 9));
  const height = Math.round(size);
  const ratio = letterboxOf({ format, ...(frame && { frame }) });
  const bar = ratio ? letterboxBar(width, height, ratio) : 0;
  return (
    <span
      className={joinClasses("formatGlyph", className)}
      style={{ width, height }}
      aria-hidden
      data-format-glyph={format}
    >
      {bar > 0 &&
        ["top", "bottom"].map((edge) => <i key={edge} style={{ [edge]: 0, height: bar }} />)}
    </span>
  );
}
