import type { ReactNode, Ref } from "react";
import { marked } from "../../app/marks.ts";
import { joinClasses } from "../../ui/classes.ts";
import { keepFocus } from "../../ui/focus.ts";
import "./Workspace.css";

/** Below the head of a step: its stage, what is in hand beside it, and the reel under both. */
export const Workspace = ({
  stage,
  stageRef,
  stageClassName,
  inspector,
  inspectorLabel,
  reel,
}: {
  stage: ReactNode;
  /** What scrolls. */
  stageRef?: Ref<HTMLDivElement>;
  stageClassName?: string;
  inspector?: ReactNode;
  inspectorLabel?: string;
  reel?: ReactNode;
}) => (
  <div className="workspace">
    <div
      className={joinClasses("workspace-stage", stageClassName)}
      ref={stageRef}
      {...marked("stage")}
    >
      {stage}
    </div>
    {inspector && (
      <aside
        ref={keepFocus}
        tabIndex={-1}
        className="workspace-inspector"
        aria-label={inspectorLabel}
      >
        {inspector}
      </aside>
    )}
    {reel && (
      <div className="workspace-reel" {...marked("reel")}>
        {reel}
      </div>
    )}
  </div>
);
