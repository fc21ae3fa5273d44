/*
 * Draws the steps of an episode in the order of EPISODE_STEPS, each marked as done, now or next by
 * its place against the step reached. The state is also written in unseen words, so it doesn't
 * rest on looks alone.
 */
import { EPISODE_STEPS, type EpisodeStep } from "../app/steps.ts";
import { useWords } from "../app/words.ts";
import { CHECK_MARK } from "./checkMark.tsx";
import "./StepTrack.css";

/** How far an episode has come. */
export function StepTrack({ step, id }: { step: EpisodeStep | "done"; id?: string }) {
  const t = useWords();
  // For a finished episode this is one past the last index, so no step is "now" and each is
  // "done". With the step at index 2, 0 and 1 are done and later ones are next.
  const reached = step === "done" ? EPISODE_STEPS.length : EPISODE_STEPS.indexOf(step);
  const stateAt = (index: number) => {
    if (index === reached) return "now";
    return index < reached ? "done" : "next";
  };
  return (
    <div className="stepTrack" id={id} data-step={step}>
      {step === "done" && <span className="unseen">{t("show:step.done")}</span>}
      {EPISODE_STEPS.map((name, index) => {
        const state = stateAt(index);
        return (
          <span key={name} className={`stepTrack-${state}`} data-step-state={state}>
            <i>{state === "done" && CHECK_MARK}</i>
            {t(`show:step.${name}`)}
            <span className="unseen">{t(`show:episodes.stepState.${state}`)}</span>
          </span>
        );
      })}
    </div>
  );
}
