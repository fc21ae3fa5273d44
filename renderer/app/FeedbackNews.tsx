import { useEffect, useEffectEvent } from "react";
import type { FeedbackNote, FeedbackState } from "../../shared/feedback.ts";
import { openFeedback } from "./sheets.ts";
import { useStore } from "./store.tsx";
import { useWords } from "./words.ts";

/** What this window knows already: each answer and each fix is told once. */
const known = new Set<string>();

function takeNew<Item>(items: readonly Item[], name: (item: Item) => string): Item[] {
  const fresh = items.filter((item) => !known.has(name(item)));
  for (const item of fresh) known.add(name(item));
  return fresh;
}

/** Another answer to the same note is news again. */
const answerName = ({ id, reply, fixedIn }: FeedbackNote): string =>
  [id, reply?.at, fixedIn].join("|");

const takeAnswers = ({ notes }: FeedbackState): FeedbackNote[] =>
  takeNew(
    notes.filter(({ unseen }) => unseen),
    answerName,
  );

/** Draws nothing. It tells of answers to the creator's notes, and of what was fixed, while no sheet is open. */
export function FeedbackNews({ isSheetOpen }: { isSheetOpen: boolean }) {
  const { toast } = useStore();
  const t = useWords();
  const openNotes = () => openFeedback({ from: "bar", notes: true });

  /** Whether there was something fixed to tell. What is fixed while a sheet is open waits until it closes. */
  const tellFixed = useEffectEvent(({ fixedHere }: FeedbackState): boolean => {
    if (isSheetOpen) return false;
    const fixed = takeNew(fixedHere, (id) => `fixed ${id}`);
    if (fixed.length === 0) return false;
    for (const id of fixed) {
      mivo.toldFeedbackFixed(id).catch(() => {
        // The next window tells it again.
      });
    }
    toast(t("show:feedback.fixedHere"), "ok", {
      label: t("show:feedback.seeNote"),
      run: openNotes,
    });
    return true;
  });

  const tellAnswers = useEffectEvent((answers: FeedbackNote[]) => {
    if (isSheetOpen || answers.length === 0) return;
    const version = answers.find(({ fixedIn }) => fixedIn)?.fixedIn;
    const told = version ? t("show:feedback.newsFix", { version }) : t("show:feedback.news");
    toast(told, "info", { label: t("show:feedback.readIt"), run: openNotes });
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: what waited for a sheet to close is told then.
  useEffect(() => {
    mivo.feedback().then(
      (state) => {
        // What had come before is seen by the press in the bar.
        takeAnswers(state);
        tellFixed(state);
      },
      () => {
        // The next news tell it.
      },
    );
  }, [isSheetOpen]);

  useEffect(
    () =>
      mivo.onFeedback((state) => {
        const answers = takeAnswers(state);
        if (!tellFixed(state)) tellAnswers(answers);
      }),
    [],
  );
  return null;
}
