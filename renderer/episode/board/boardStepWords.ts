import type { Translate } from "../../app/words.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { formatUsdUp } from "../../ui/money.ts";
import type { BoardNextStep } from "../rules/steps.ts";
import type { OriginalityCheck } from "./originality.ts";

/** As a press takes it: no price while it is read, null where there is none to read. */
export type StepPrice = { free: true } | { free?: false; usd: number | null | undefined };

interface Around {
  usdOf(items: readonly WorkItem[]): number | null;
  /** The full bodies that are still to be drawn. */
  bodies: readonly WorkItem[];
  check: Pick<OriginalityCheck, "usd" | "why">;
}

/** What the board's go press says, what it costs, and what is to be known beside it. */
export function boardStepWords(
  t: Translate,
  next: BoardNextStep,
  { usdOf, bodies, check }: Around,
): { words: string; price: StepPrice; note?: string | undefined } {
  const free = { free: true } as const;
  const paid = (items: readonly WorkItem[]) => ({ usd: usdOf(items) });
  switch (next.do) {
    case "look":
      return {
        words: t("episode:board.drawLook"),
        price: paid(next.items),
        note: t("episode:board.lookFirst"),
      };
    case "prep": {
      const words = t("episode:board.drawPrep", { count: next.items.length });
      const [count, usd] = [bodies.length, usdOf(bodies)];
      const hasMore = count > 0 && usd !== null;
      return {
        words,
        price: paid(next.items),
        note: hasMore
          ? t("episode:board.bodiesFollow", { count, usd: formatUsdUp(usd) })
          : undefined,
      };
    }
    case "bodies": {
      const words = t("episode:board.drawBodies", { count: next.items.length });
      return { words, price: paid(next.items) };
    }
    case "check":
      return {
        words: t("episode:board.check"),
        price: { usd: check.usd },
        note: check.usd === null ? (check.why ?? t("show:price.unread")) : undefined,
      };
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
