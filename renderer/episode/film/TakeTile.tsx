/*
 * Draws one take as a tile in one of two forms. A landed take is a button that hands its id to
 * onView; any other is a plain block that cannot be pressed. Both take their words from the same
 * helper, and listed.is picks the form, the class and the text.
 */
import type { ReactNode } from "react";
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
  // Both forms build their words here, which keeps the name, the model and the rest in one order.
  const told = (name: string, more: ReactNode) => (
    <span className="takeTile-words">
      <b>{name}</b>
      <span>{model}</span>
      {more}
    </span>
  );
  const money = <span className="takeTile-money">{takeMoneyText(take)}</span>;
  if (listed.is === "landed") {
    // A flag that is off leaves false in this list. The mark is drawn only when one of the two is
    // on, so two flags that are off leave no empty span.
    const marks = [chosen && t("episode:film.chosen"), isNew && t("episode:film.takeNew")];
    return (
      <button
        type="button"
        className="takeTile takeTile-landed"
        aria-pressed={on}
        title={model}
        onClick={() => onView(take.id)}
      >
        <Poster path={listed.take.output.path} />
        {told(
          t("episode:takes.name", { n: listed.n }),
          <>
            {money}
            {(chosen || isNew) && <span className="takeTile-mark">{joinWithDots(marks)}</span>}
          </>,
        )}
      </button>
    );
  }
  // Only a running take keeps its number here, with its progress in place of money. The others are
  // named by how they ended, and still show their money.
  return (
    <div className={`takeTile takeTile-${listed.is}`}>
      <i />
      {listed.is === "running"
        ? told(t("episode:takes.name", { n: listed.n }), <RunningTakeStatus take={take} />)
        : told(
            t(listed.is === "failed" ? "episode:film.tileFailed" : "episode:film.tileUncertain"),
            money,
          )}
    </div>
  );
}
