import { inParallel as each } from "../../shared/inParallel.ts";

/**
 * Does a task for each item, a few at a time. The first failure stops the whole job, and this ends
 * only when nothing runs any more, so that the job's files can be removed.
 */
export const inParallel = <Item, Result>(
  stop: AbortController,
  items: readonly Item[],
  atOnce: number,
  task: (item: Item, index: number) => Promise<Result>,
): Promise<Result[]> =>
  each(items, atOnce, async (item, index) => {
    stop.signal.throwIfAborted();
    try {
      return await task(item, index);
    } catch (error) {
      stop.abort(error);
      throw error;
    }
  });

/** Waits for two tasks. The first failure stops the other, and is the one that is told. */
export async function together<First, Second>(
  stop: AbortController,
  first: Promise<First>,
  second: Promise<Second>,
): Promise<[First, Second]> {
  await Promise.all([first, second].map((task) => task.catch((error) => stop.abort(error))));
  stop.signal.throwIfAborted();
  return Promise.all([first, second]);
}
