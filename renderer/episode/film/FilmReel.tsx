import { type KeyboardEvent, type MouseEvent, useEffect, useId, useRef } from "react";
import type { FormatId, Shot } from "../../../shared/records.ts";
import { isUpright } from "../../../shared/show/formats.ts";
import { useWords } from "../../app/words.ts";
import { isFocusLost } from "../../ui/focus.ts";
import { keyOf } from "../../ui/keys.ts";
import type { FilmShotFacts } from "../rules/filmState.ts";
import { stepInList, useShotSelection } from "../state/selection.ts";
import { scrollMotion } from "../ui/motion.ts";
import { ReelShot } from "./ReelShot.tsx";
import "./FilmReel.css";

const STEPS: Readonly<Record<string, 1 | -1>> = { ArrowRight: 1, ArrowLeft: -1 };

/** Of the shot beside it. */
const SEEN_TOO = 60;

/** Brings a shot into view along its row alone: in a zoomed window the step would go down to the row, off its clip. */
function scrollAlong(row: Element, shot: Element): void {
  const [whole, part] = [row.getBoundingClientRect(), shot.getBoundingClientRect()];
  const after = part.right + SEEN_TOO - whole.right;
  const before = part.left - SEEN_TOO - whole.left;
  const left = after > 0 ? after : Math.min(0, before);
  row.scrollBy({ left, behavior: scrollMotion() });
}

/** Every shot of the episode, and how far it is. */
export function FilmReel({
  facts,
  format,
  priceOf,
  fresh,
}: {
  facts: readonly FilmShotFacts[];
  format: FormatId;
  priceOf(shot: Shot): number | null;
  /** The shots whose chosen clip nobody has watched yet. */
  fresh: ReadonlySet<string>;
}) {
  const t = useWords();
  const id = useId();
  const strip = useRef<HTMLFieldSetElement>(null);
  const { shotId, select } = useShotSelection();

  const pressOf = (shot: string): HTMLElement | null | undefined =>
    strip.current?.querySelector<HTMLElement>(`[data-shot="${CSS.escape(shot)}"]`);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is brought into view once.
  useEffect(() => {
    const [row, shot] = [strip.current, shotId && pressOf(shotId)];
    if (row && shot) scrollAlong(row, shot);
  }, [shotId]);
  const filming = facts.filter(({ running }) => running).length;
  const filmedBefore = useRef(filming);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the press that had a shot filmed has just gone.
  useEffect(() => {
    if (filming > filmedBefore.current && shotId && isFocusLost()) {
      pressOf(shotId)?.focus({ preventScroll: true });
    }
    filmedBefore.current = filming;
  }, [filming]);

  function onKeyDown(event: KeyboardEvent): void {
    const step = STEPS[keyOf(event)];
    const ids = facts.map(({ shot }) => shot.id);
    const next = step && stepInList(ids, shotId, step);
    if (!next) return;
    event.preventDefault();
    select(next);
    pressOf(next)?.focus({ preventScroll: true });
  }
  function onPress({ detail }: MouseEvent, shot: string): void {
    // The second press of a double-click takes nothing back.
    if (detail < 2) select(shot === shotId ? undefined : shot);
  }

  return (
    <fieldset
      ref={strip}
      className={`filmReel filmReel-${isUpright(format) ? "tall" : "wide"}`}
      aria-label={t("episode:reel.label")}
      onKeyDown={onKeyDown}
    >
      {facts.map(({ shot, n, state, picture, chosen, running }) => (
        <button
          key={shot.id}
          type="button"
          data-shot={shot.id}
          aria-label={t("episode:reel.shot", { n })}
          aria-describedby={`${id}${shot.id}`}
          aria-pressed={shot.id === shotId}
          onClick={(event) => onPress(event, shot.id)}
        >
          <ReelShot
            captionId={`${id}${shot.id}`}
            n={n}
            state={state}
            running={running}
            path={(picture ?? chosen)?.output.path}
            usd={priceOf(shot)}
            isNew={fresh.has(shot.id)}
          />
        </button>
      ))}
    </fieldset>
  );
}
