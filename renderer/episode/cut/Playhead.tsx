import type { Transport } from "../ui/VideoPlayer.tsx";
import "./Playhead.css";

/** Where the movie stands, over the timeline. It alone is drawn again while the movie runs. */
export function Playhead({ transport, totalSec }: { transport: Transport; totalSec: number }) {
  const at = Math.min(1, transport.clock.use() / totalSec);
  return <i className="playhead" style={{ left: `${100 * at}%` }} />;
}
