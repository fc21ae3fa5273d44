import type { PlanBeat, Production, Shot } from "../../../shared/records.ts";
import { isRecord } from "../../../shared/values.ts";
import { productionFile } from "../paths.ts";
import { isText } from "../recordChecks.ts";
import { refuse } from "./command.ts";

/** The lists of records that may have been edited by hand. */

/** One that is missing is empty. One that holds something else makes the record unreadable: a change would lose it. */
export function listOf<T>(
  file: string,
  list: T[] | null | undefined,
  fits: (item: T) => boolean,
): T[] {
  const found = list ?? [];
  return Array.isArray(found) && found.every(fits) ? found : refuse({ code: "unreadable", file });
}

/** Each entry of a plan goes by its number. One that lacks it, or has another's, gets the lowest that is free. */
export function numbered(plan: readonly PlanBeat[]): PlanBeat[] {
  const taken = new Set<number>();
  const isKept = plan.map(({ n }) => {
    const isFree = Number.isSafeInteger(n) && n > 0 && !taken.has(n);
    if (isFree) taken.add(n);
    return isFree;
  });
  let next = 1;
  return plan.map((beat, i) => {
    if (isKept[i]) return beat;
    while (taken.has(next)) next++;
    return { ...beat, n: next++ };
  });
}

/** What is read of a shot wherever one is judged: that it is one, and the words of its line. */
const isShot = (shot: Shot): boolean =>
  isRecord(shot) && (shot.line?.text === undefined || isText(shot.line.text));

export function withLists(production: Production): Production {
  const file = productionFile(production.id);
  const { watch } = production;
  return {
    ...production,
    ...(watch && { watch: { ...watch, shots: listOf(file, watch.shots, isRecord) } }),
    sequences: listOf(file, production.sequences, isRecord).map((sequence) => ({
      ...sequence,
      shots: listOf(file, sequence.shots, isShot).map((shot) => ({
        ...shot,
        characters: listOf(file, shot.characters, isText),
        takes: listOf(file, shot.takes, isText),
      })),
    })),
  };
}
