import { lineText } from "../../../shared/shots/freshness.ts";
import { useWords } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { keepFocus } from "../../ui/focus.ts";
import { IconButton } from "../../ui/IconButton.tsx";
import { PlayIcon } from "../../ui/icons.ts";
import { itemShotId } from "../rules/steps.ts";
import type { EpisodeData } from "../state/data.ts";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import { quotedLine } from "../ui/takeWords.ts";
import type { BoardActs } from "./boardView.ts";
import { hear } from "./hearing.ts";
import { ReadPress } from "./ReadPress.tsx";
import { readView } from "./readView.ts";
import "./LineRow.css";

/** A line, as it was read. */
export function LineRow({
  data,
  item,
  acts,
}: {
  data: EpisodeData;
  item: WorkItem;
  acts: BoardActs;
}) {
  const t = useWords();
  const place = data.shots.findIndex(({ id }) => id === itemShotId(item));
  const shot = data.shots[place];
  if (!shot) return null;
  const { shown, running } = readView(data, shot.id);
  const n = place + 1;
  const isEarlier = shown !== undefined && item.outOfDate && !item.running;
  return (
    <li ref={keepFocus} tabIndex={-1} className={isEarlier ? "lineRow lineRow-earlier" : "lineRow"}>
      <span className="lineRow-n">{n}</span>
      <div>
        <p>{quotedLine(lineText(shot))}</p>
        {isEarlier && <small>{t("episode:board.earlierRead")}</small>}
        {running && <RunningTakeStatus take={running} />}
      </div>
      {shown && (
        <IconButton
          dim
          height={28}
          width={28}
          label={t("episode:board.hearLine", { n })}
          onClick={() => hear(shown)}
        >
          <PlayIcon />
        </IconButton>
      )}
      {data.writable && shown && !item.running && (
        <div className="lineRow-again">
          <ReadPress item={item} acts={acts} label={t("episode:board.readAgainOf", { n })}>
            {t("episode:board.readAgain")}
          </ReadPress>
        </div>
      )}
    </li>
  );
}
