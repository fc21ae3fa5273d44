/*
 * Says in words which shot, or the card, stands at the clock's time. The clock is read as an
 * external store whose snapshot is the finished sentence; equal strings count as unchanged, so
 * ticks within one shot draw nothing new.
 */
import { useSyncExternalStore } from "react";
import { useWords } from "../../app/words.ts";
import { blockAt, type CutLayout } from "../rules/cutLayout.ts";
import type { Transport } from "../ui/VideoPlayer.tsx";
import "./NowShotLabel.css";

/** What the cut shows under its playhead. */
export function NowShotLabel({
  transport: { clock },
  layout: { picture, card },
  total,
}: {
  transport: Transport;
  layout: CutLayout;
  /** How many shots the episode has. */
  total: number;
}) {
  const t = useWords();
  const words = useSyncExternalStore(clock.subscribe, () => {
    const sec = clock.get();
    // Tested before the shots, so from its start on the card wins.
    if (card && sec >= card.startSec) return t("episode:cut.nowCard");
    const block = blockAt(picture, sec);
    return block && t("episode:cut.nowShot", { n: block.n, total });
  });
  return <p className="nowShotLabel">{words}</p>;
}
