import { byMark } from "../../app/marks.ts";
import { shotNumberId } from "./ScriptShotRow.tsx";

/** The least that is left above a row, so that the end of the one before is seen. */
const ABOVE = 24;

/** Scrolls the script to a shot that is not wholly seen, which then stands in the middle. */
export function bringIntoView(shotId: string, behavior: ScrollBehavior): void {
  const row = document.getElementById(shotNumberId(shotId))?.closest("article");
  const area = row?.closest(byMark("stage"));
  if (!row || !area) return;
  const [seen, box] = [area.getBoundingClientRect(), row.getBoundingClientRect()];
  if (box.top >= seen.top && box.bottom <= seen.bottom) return;
  const above = Math.max(ABOVE, (area.clientHeight - box.height) / 2);
  const top = Math.max(0, area.scrollTop + box.top - seen.top - above);
  area.scrollTo({ top, behavior });
}
