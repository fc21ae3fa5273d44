import { useEffect, useMemo, useState } from "react";
import { formatClock } from "./dates.ts";
import "./ElapsedClock.css";

/** The time since then, by the second. It is a timer, so that a status around it is not read out anew each second. */
export function ElapsedClock({ since }: { since: string }) {
  const [now, setNow] = useState(Date.now);
  // A take may be dated ahead. Its time runs from when it is first shown.
  const from = useMemo(() => Math.min(Date.parse(since), Date.now()), [since]);
  useEffect(() => {
    const clock = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(clock);
  }, []);
  return (
    <time role="timer" className="elapsedClock">
      {formatClock((now - from) / 1000)}
    </time>
  );
}
