import { useWords } from "../../app/words.ts";
import { joinWithDots } from "../../ui/dots.ts";
import { Poster } from "../../ui/Poster.tsx";
import { takeMoneyText } from "../../ui/wording/takes.ts";
import type { ListedTake } from "../rules/takesInOrder.ts";
import { RunningTakeStatus } from "../ui/RunningTakeStatus.tsx";
import "./TakeTile.css";

/** A take of a shot: what it shows, who made it and what it cost. One that landed can be looked at. */
export function TakeTile({
  listed,
  on,
  chosen,
  isNew,
  model,
  onView,
}: {
  listed: ListedTake;
  /** It is on the stage. */
  on: boolean;
  chosen: boolean;
  isNew: boolean;
  model: string;
  onView(takeId: string): void;
}) {
  const t = useWords();
  const { take } = listed;
  switch (listed.is) {
    case "landed":
      return (
        <button
          type="button"
          className="takeTile takeTile-landed"
          aria-pressed={on}
          title={model}
          onClick={() => onView(take.id)}
        >
          <Poster path={listed.take.output.path} />
          <b>{t("episode:takes.name", { n: listed.n })}</b>
          <span>{model}</span>
          <span className="takeTile-money">{takeMoneyText(take)}</span>
          {(chosen || isNew) && (
            <span className="takeTile-mark">
              {joinWithDots([
                chosen && t("episode:film.chosen"),
                isNew && t("episode:film.takeNew"),
              ])}
            </span>
          )}
        </button>
      );
    case "running":
      return (
        <div className="takeTile">
          <i />
          <b>{t("episode:takes.name", { n: listed.n })}</b>
          <span>{model}</span>
          <RunningTakeStatus take={take} />
        </div>
      );
    default:
      return (
        <div className={`takeTile takeTile-${listed.is}`}>
          <i />
          <b>
            {t(listed.is === "failed" ? "episode:film.tileFailed" : "episode:film.tileUncertain")}
          </b>
          <span>{model}</span>
          <span className="takeTile-money">{takeMoneyText(take)}</span>
        </div>
      );
  }
}
