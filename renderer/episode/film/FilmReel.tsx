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
    const place = { block: "nearest", inline: "nearest", behavior: scrollMotion() } as const;
    if (shotId) pressOf(shotId)?.scrollIntoView(place);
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
            {...{ n, state, running }}
            path={(picture ?? chosen)?.output.path}
            usd={priceOf(shot)}
            isNew={fresh.has(shot.id)}
          />
        </button>
      ))}
    </fieldset>
  );
}
