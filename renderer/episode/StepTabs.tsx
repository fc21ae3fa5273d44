import type { KeyboardEvent } from "react";
import { EPISODE_STEPS, type EpisodeStep } from "../app/steps.ts";
import { type Translate, useWords } from "../app/words.ts";
import { joinClasses } from "../ui/classes.ts";
import { DOT_SEPARATOR } from "../ui/dots.ts";
import { keyOf } from "../ui/keys.ts";
import type { StageStatus, StepState } from "./rules/steps.ts";
import "./StepTabs.css";

/** What the tabs switch. */
export const STEP_PANEL_ID = "episode-step";
export const stepTabId = (step: EpisodeStep): string => `${STEP_PANEL_ID}-${step}`;

/** How far a step has come. */
function stepStateWords(t: Translate, state: StepState): string {
  switch (state.word) {
    case "progress":
      return t("episode:state.progress", { done: state.done, total: state.total });
    case "outOfDate":
      return t("episode:state.outOfDate", { count: state.count });
    default:
      return t(`episode:state.${state.word}`);
  }
}

const isFinished = ({ word }: StepState): boolean => word === "done" || word === "rendered";
const isForCreator = ({ word }: StepState): boolean => word === "outOfDate" || word === "toAccept";

/** Where each of the others is, from one of them. */
const KEYS: Readonly<Record<string, (at: number) => number>> = {
  ArrowRight: (at) => (at + 1) % EPISODE_STEPS.length,
  ArrowLeft: (at) => (at - 1 + EPISODE_STEPS.length) % EPISODE_STEPS.length,
  Home: () => 0,
  End: () => EPISODE_STEPS.length - 1,
};

export function StepTabs({
  step,
  states,
  onChoose,
}: {
  step: EpisodeStep;
  states: StageStatus;
  onChoose(step: EpisodeStep): void;
}) {
  const t = useWords();

  function onKeyDown(event: KeyboardEvent): void {
    const place = KEYS[keyOf(event)]?.(EPISODE_STEPS.indexOf(step));
    const next = place === undefined ? undefined : EPISODE_STEPS[place];
    if (!next) return;
    event.preventDefault();
    onChoose(next);
    document.getElementById(stepTabId(next))?.focus();
  }

  return (
    <div
      className="stepTabs"
      role="tablist"
      aria-label={t("episode:steps.label")}
      onKeyDown={onKeyDown}
    >
      {EPISODE_STEPS.map((one, place) => {
        const state = states[one];
        const name = t(`episode:steps.${one}`);
        const words = stepStateWords(t, state);
        return (
          <button
            key={one}
            type="button"
            role="tab"
            id={stepTabId(one)}
            aria-selected={one === step}
            aria-controls={STEP_PANEL_ID}
            tabIndex={one === step ? 0 : -1}
            title={`${name}${DOT_SEPARATOR}${words}`}
            onClick={() => onChoose(one)}
          >
            <i className={joinClasses(isFinished(state) && "stepTabs-finished")}>{place + 1}</i>
            <b>{name}</b>
            <span className={joinClasses(isForCreator(state) && "stepTabs-caution")}>{words}</span>
          </button>
        );
      })}
    </div>
  );
}
