import type { ReactNode } from "react";
import type { FormatId } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { keepFocus } from "../../ui/focus.ts";
import "./FilmStageFrame.css";

/** Fits a shot's frame to the stage: what is decided about it stands beside a tall one, and under a wide one. */
export function FilmStageFrame({
  format,
  decision,
  takes,
  children,
}: {
  format: FormatId;
  decision: ReactNode;
  takes: ReactNode;
  /** The frame. */
  children: ReactNode;
}) {
  const isTall = isUpright(format);
  return (
    <div className="filmStageFrame">
      <div className={`filmStageFrame-${isTall ? "tall" : "wide"}`}>
        {children}
        {isTall ? (
          <div ref={keepFocus} tabIndex={-1} className="filmStageFrame-bin">
            {decision}
            {takes}
          </div>
        ) : (
          <div ref={keepFocus} tabIndex={-1} className="filmStageFrame-band">
            {takes}
            {decision}
          </div>
        )}
      </div>
    </div>
  );
}
