/*
 * Sums up the watch in one button that scrolls to the full account. The words and the caution look
 * are worked out from the production on each render, so nothing is stored here. The target is
 * found through the mark "watch", which WatchSection puts on its title; where that is absent, a
 * press does nothing.
 */
import { byMark } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { DownIcon } from "../../ui/icons.ts";
import { isLeft, openFindings, watchOutOfDate } from "../rules/watch.ts";
import type { EpisodeData } from "../state/data.ts";
import { scrollMotion } from "../ui/motion.ts";
import "./WatchJump.css";

/** In a line over the shot in hand: what the watch found. It leads there. */
export function WatchJump({ data: { production } }: { data: EpisodeData }) {
  const t = useWords();
  const { watch } = production;
  const open = openFindings(production);
  const left = watch?.shots.filter(isLeft).length ?? 0;
  // Staleness counts just where there is a watch, so an episode without one gets no caution look
  // for it.
  const isStale = watch !== undefined && watchOutOfDate(production);

  // The first case that fits wins. With 2 open and 1 kept, the line counts the 2; the kept one is
  // named once none is open, and a stale watch hides both counts.
  function state(): string {
    if (!watch) return t("episode:cut.watchNone");
    if (isStale) return t("episode:cut.watchStale");
    if (open > 0) return t("episode:cut.watchOpen", { count: open });
    return left > 0 ? t("episode:cut.watchLeft", { count: left }) : t("episode:cut.watchClear");
  }
  return (
    <button
      type="button"
      className={joinClasses("watchJump", (open > 0 || isStale) && "watchJump-caution")}
      onClick={() =>
        document
          .querySelector(byMark("watch"))
          ?.closest("section")
          ?.scrollIntoView({ block: "start", behavior: scrollMotion() })
      }
    >
      <span>{joinWithDots([t("episode:watch.title"), state()])}</span>
      <DownIcon />
    </button>
  );
}
