import { takeModelName } from "../../shared/catalog/names.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { Take } from "../../shared/records.ts";
import { pastItsPrice } from "../../shared/takes/money.ts";
import type { WritingTask } from "../../shared/task.ts";
import type { Translate } from "../strings/lookup.ts";

/** Tells the creator, while the window is away, that a take landed or that a writer's answer arrived. */

/** What a notice says, and what a click on it leads to. */
export interface NoticeWords {
  title: string;
  body: string;
}

export interface Notice extends NoticeWords {
  about: { take: string; folder: string } | { run: string; task: WritingTask; folder: string };
}

type PastPrice = ReturnType<typeof pastItsPrice>;

export interface MacWords {
  take(take: Take, past: PastPrice, folder: string): NoticeWords;
  run(task: WritingTask, folder: string): NoticeWords;
}

export interface Mac {
  /** Both answer whether a notice was posted. */
  take(take: Take, folder: string): boolean;
  run(runId: string, task: WritingTask, folder: string): boolean;
}

export function createMac(
  { focused, post }: { focused(): boolean; post(notice: Notice): void },
  words: MacWords,
): Mac {
  const seen = new Set<string>();

  function postAway(notice: () => Notice): boolean {
    if (focused()) return false;
    post(notice());
    return true;
  }

  return {
    take(take, folder) {
      if (take.status !== "succeeded" || seen.has(take.id)) return false;
      // With the window in front the creator saw it land: no notice of it comes later either.
      seen.add(take.id);
      return postAway(() => ({
        ...words.take(take, pastItsPrice(take), folder),
        about: { take: take.id, folder },
      }));
    },
    run: (runId, task, folder) =>
      postAway(() => ({ ...words.run(task, folder), about: { run: runId, task, folder } })),
  };
}

export interface NoticeWordsDeps {
  tm: Translate;
  catalog(): Catalog | undefined;
  /** The name of a folder's show, also of a folder that the creator has left. */
  channelOf(folder: string): string;
  spentText(usd: number): string;
  amountText(usd: number): string;
}

export function createMacWords(deps: NoticeWordsDeps): MacWords {
  const { tm, catalog, channelOf, spentText, amountText } = deps;
  return {
    take(take, past, folder) {
      const channel = channelOf(folder);
      return {
        title: tm("notify.takeTitle", { model: takeModelName(take, catalog()) }),
        body: past
          ? tm("notify.takeBodyPastPrice", {
              channel,
              billed: spentText(past.billedUsd),
              price: amountText(past.priceUsd),
            })
          : tm("notify.takeBody", { channel }),
      };
    },
    run: (task, folder) => ({
      title: tm("notify.runTitle", { task: tm(`notify.task.${task}`) }),
      body: tm("notify.runBody", { channel: channelOf(folder) }),
    }),
  };
}
