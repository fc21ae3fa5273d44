import type { Take } from "../../../shared/records.ts";
import { takePhase } from "../../../shared/takes/phase.ts";
import { Alive } from "../../ui/Alive.tsx";
import { DOT_SEPARATOR } from "../../ui/dots.ts";
import { ElapsedClock } from "../../ui/ElapsedClock.tsx";
import { phaseWord } from "./takeWords.ts";
import "./RunningTakeStatus.css";

/** How far a take on its way is, and for how long it has been made. One that nobody checks has no clock. */
export function RunningTakeStatus({ take }: { take: Take }) {
  const now = Date.now();
  const isChecked = takePhase(take, now)?.code !== "paused";
  return (
    <span className="runningTakeStatus" role="status">
      {isChecked && <Alive />}
      <span>
        {phaseWord(take, now)}
        {isChecked && (
          <>
            <span className="runningTakeStatus-dot">{DOT_SEPARATOR}</span>
            <ElapsedClock since={take.remote?.submittedAt ?? take.createdAt} />
          </>
        )}
      </span>
    </span>
  );
}
