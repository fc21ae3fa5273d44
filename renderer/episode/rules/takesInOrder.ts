import type { Take } from "../../../shared/records.ts";
import { isOnItsWay } from "../../../shared/takes/money.ts";
import { type FinishedTake, isFinished, newestFirst } from "../../takes/slots.ts";

/** One of a slot's takes, as it stands in their list. */
export type ListedTake =
  | { is: "landed"; take: FinishedTake; n: number }
  | { is: "running"; take: Take; n: number }
  | { is: "failed" | "uncertain"; take: Take };

/** Those that landed, numbered from the oldest; then what is being made; then the newest, where it did not come. */
export function takesInOrder(takes: readonly Take[]): ListedTake[] {
  const sorted = [...takes].sort(newestFirst);
  const oldestFirst = sorted.toReversed();
  const landed = oldestFirst.filter(isFinished);
  const running = oldestFirst.filter(isOnItsWay);
  return [
    ...landed.map((take, at) => ({ is: "landed", take, n: at + 1 }) as const),
    ...running.map((take, at) => ({ is: "running", take, n: landed.length + at + 1 }) as const),
    ...didNotCome(sorted[0]),
  ];
}

function didNotCome(newest: Take | undefined): ListedTake[] {
  if (newest?.status === "failed") return [{ is: "failed", take: newest }];
  const isLost = newest?.status === "uncertain" && !newest.output;
  return isLost ? [{ is: "uncertain", take: newest }] : [];
}
