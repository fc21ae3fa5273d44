/*
 * Lists a shot's takes as tiles and offers a press to choose the one on the stage. Looking and
 * choosing are kept apart: a tile reports through onView, the parent answers with a new viewing
 * id, and that id marks the tile and decides whether the press appears. Nothing is remembered here
 * but the list element, which is needed for scrolling.
 */
import { useEffect, useRef } from "react";
import type { FormatId, Take } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import type { FinishedTake } from "../../takes/slots.ts";
import { keepFocus } from "../../ui/focus.ts";
import { Press } from "../../ui/Press.tsx";
import type { ListedTake } from "../rules/takesInOrder.ts";
import { scrollMotion } from "../ui/motion.ts";
import { TakeTile } from "./TakeTile.tsx";
import "./FilmTakeChoice.css";

/** A shot's takes, to look at and to choose from. */
export function FilmTakeChoice({
  n,
  format,
  takes,
  viewing,
  chosenId,
  fresh,
  modelName,
  onView,
  onChoose,
}: {
  n: number;
  format: FormatId;
  takes: readonly ListedTake[];
  viewing: string | undefined;
  chosenId: string | undefined;
  fresh: ReadonlySet<string>;
  modelName(take: Take): string;
  onView(takeId: string): void;
  /** None where nothing can be chosen. */
  onChoose: ((take: FinishedTake) => void) | undefined;
}) {
  const t = useWords();
  const isTall = isUpright(format);
  const list = useRef<HTMLUListElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another one on the stage is brought into view.
  useEffect(() => {
    // Beside a tall frame the list scrolls with what stands over it, which is to stay in view.
    if (isTall) return;
    // The effect runs after the tiles are drawn, so the mark already sits on the new one. It is
    // looked up by its attribute rather than its id; where no tile carries it, nothing scrolls.
    const shown = list.current?.querySelector("[aria-pressed=true]");
    shown?.scrollIntoView({ block: "nearest", inline: "nearest", behavior: scrollMotion() });
  }, [viewing]);

  const label = t("episode:takes.of", { what: t("episode:film.shot", { n }) });
  // A take that has not landed is passed over even if its id is the one in view, so it can't be
  // chosen.
  const other = takes.find((one) => one.is === "landed" && one.take.id === viewing);
  // The landed test is repeated because find does not narrow the type, and onChoose accepts
  // finished takes alone. The clip that is chosen already gets no press.
  const canChoose = onChoose && other?.is === "landed" && other.take.id !== chosenId;
  return (
    <section
      ref={keepFocus}
      tabIndex={-1}
      className={`filmTakeChoice filmTakeChoice-${isTall ? "tall" : "wide"}`}
      aria-label={label}
    >
      <h2>{label}</h2>
      <div>
        <ul ref={list}>
          {takes.map((one) => (
            <li key={one.take.id}>
              <TakeTile
                listed={one}
                on={one.take.id === viewing}
                chosen={one.take.id === chosenId}
                isNew={fresh.has(one.take.id)}
                model={modelName(one.take)}
                onView={onView}
              />
            </li>
          ))}
        </ul>
        {canChoose && (
          <Press onClick={() => onChoose(other.take)}>
            {t("episode:takes.choose", { name: t("episode:takes.name", { n: other.n }) })}
          </Press>
        )}
      </div>
    </section>
  );
}
