import type { Take } from "../../../shared/records.ts";
import { Alive } from "../../ui/Alive.tsx";
import { DOT_SEPARATOR } from "../../ui/dots.ts";
import { ElapsedClock } from "../../ui/ElapsedClock.tsx";
import { madeSince, phaseWord } from "./takeWords.ts";
import "./RunningTakeStatus.css";

/** How far a take on its way is, and for how long it has been made. One that nobody checks has no clock. */
export function RunningTakeStatus({ take }: { take: Take }) {
  const now = Date.now();
  const since = madeSince(take, now);
  return (
    <span className="runningTakeStatus">
      {since && <Alive />}
      <span>
        {phaseWord(take, now)}
        {since && (
          <>
            <span className="runningTakeStatus-dot">{DOT_SEPARATOR}</span>
            <ElapsedClock since={since} />
          </>
        )}
      </span>
    </span>
  );
}
