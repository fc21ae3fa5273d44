import type { ReactNode } from "react";
import { marked } from "../../app/marks.ts";
import { keepFocus } from "../../ui/focus.ts";
import "./StepHead.css";

/** Above a step's stage: what the step is for, and the press that moves it on. */
export const StepHead = ({
  sentence,
  status,
  note,
  children,
}: {
  sentence: ReactNode;
  /** In place of the sentence. */
  status?: ReactNode;
  /** Under the presses. */
  note?: ReactNode;
  /** The presses. */
  children?: ReactNode;
}) => (
  <div className="stepHead">
    {status ?? <p>{sentence}</p>}
    {children && (
      <div className="stepHead-decision" {...marked("decision-area")}>
        <div ref={keepFocus} tabIndex={-1}>
          {children}
        </div>
        {note && <div className="stepHead-note">{note}</div>}
      </div>
    )}
  </div>
);
