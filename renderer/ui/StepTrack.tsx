import { EPISODE_STEPS, type EpisodeStep } from "../app/steps.ts";
import { useWords } from "../app/words.ts";
import { CHECK_MARK } from "./checkMark.tsx";
import { CautionIcon } from "./icons.ts";
import "./StepTrack.css";

/** How far an episode has come. */
export function StepTrack({
  step,
  outOfDate = [],
  id,
}: {
  step: EpisodeStep | "done";
  /** What was done there shows something that has changed since. */
  outOfDate?: readonly EpisodeStep[];
  id?: string;
}) {
  const t = useWords();
  const reached = step === "done" ? EPISODE_STEPS.length : EPISODE_STEPS.indexOf(step);
  const stateOf = (name: EpisodeStep, index: number) => {
    if (index === reached) return "now";
    if (index > reached) return "next";
    return outOfDate.includes(name) ? "outOfDate" : "done";
  };
  return (
    <div className="stepTrack" id={id} data-step={step}>
      {step === "done" && outOfDate.length === 0 && (
        <span className="unseen">{t("show:step.done")}</span>
      )}
      {EPISODE_STEPS.map((name, index) => {
        const state = stateOf(name, index);
        return (
          <span key={name} className={`stepTrack-${state}`} data-step-state={state}>
            <i>
              {state === "done" && CHECK_MARK}
              {state === "outOfDate" && <CautionIcon className="checkMark" />}
            </i>
            {t(`show:step.${name}`)}
            <span className="unseen">{t(`show:episodes.stepState.${state}`)}</span>
          </span>
        );
      })}
    </div>
  );
}
