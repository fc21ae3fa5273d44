import type { Translate } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import type { BoardNextStep } from "../rules/steps.ts";

/** As a press takes it: no price while it is read, null where there is none to read. */
export type StepPrice = { free: true } | { free?: false; usd: number | null | undefined };

/** What the board's go press says, and what it costs. */
export function boardStepWords(
  t: Translate,
  next: BoardNextStep,
  usdOf: (items: readonly WorkItem[]) => number | null,
  checkUsd: number | null | undefined,
): { words: string; price: StepPrice } {
  const free = { free: true } as const;
  const paid = (items: readonly WorkItem[]) => ({ usd: usdOf(items) });
  switch (next.do) {
    case "look":
      return { words: t("episode:board.drawLook"), price: paid(next.items) };
    case "prep": {
      const words = t("episode:board.drawPrep", { count: next.items.length });
      return { words, price: paid(next.items) };
    }
    case "check":
      return { words: t("episode:board.check"), price: { usd: checkUsd } };
    case "board": {
      const words = t("episode:board.drawBoard", { count: next.items.length });
      return { words, price: paid(next.items) };
    }
    case "reads": {
      const words = t("episode:board.voiceLines", { count: next.items.length });
      return { words, price: paid(next.items) };
    }
    case "wait":
      return { words: t(`episode:board.wait.${next.stage}`, { count: next.running }), price: free };
    case "voices":
      return { words: t("episode:board.chooseVoices"), price: free };
    case "play":
      return { words: t("episode:board.play"), price: free };
    case "film":
      return { words: t("episode:board.toFilm"), price: free };
  }
}
