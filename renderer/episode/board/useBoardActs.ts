import type { Catalog } from "../../../shared/catalog/types.ts";
import type { WorkItem } from "../../takes/plan.ts";
import { requestsUsd } from "../../takes/prices.ts";
import { withChangeNote } from "../../takes/requests/notes.ts";
import type { EpisodeData } from "../state/data.ts";
import { useTakeSender } from "../state/sender.ts";
import type { EpisodeMoney } from "../stepProps.ts";
import type { BoardActs } from "./boardView.ts";

export function useBoardActs(
  data: EpisodeData,
  catalog: Catalog,
  money: EpisodeMoney,
): BoardActs & { pay: BoardActs["read"] } {
  const { send, busy } = useTakeSender(data);
  const pay: BoardActs["read"] = (items, replace) => send(items, { replace });
  return {
    busy,
    money,
    pay,
    read: pay,
    draw: (item, replace) => void pay([item], replace),
    change: (item, note, shownPath) =>
      void send([item], {
        replace: true,
        ask: (request) => withChangeNote({ catalog }, request, note, shownPath),
      }),
    usdOf: (items) => requestsUsd(requestsOf(items), catalog).usd,
  };
}

const requestsOf = (items: readonly WorkItem[]) => items.map(({ request }) => request);
