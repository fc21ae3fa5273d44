/**
 * Does a task for each item, a few at a time. The first failure stops the whole job, and this ends
 * only when nothing runs any more, so that the job's files can be removed.
 */
export async function inParallel<Item, Result>(
  stop: AbortController,
  items: readonly Item[],
  atOnce: number,
  task: (item: Item, index: number) => Promise<Result>,
): Promise<Result[]> {
  const results = new Array<Result>(items.length);
  const waiting = items.entries();
  const work = async () => {
    for (const [index, item] of waiting) {
      if (stop.signal.aborted) return;
      try {
        results[index] = await task(item, index);
      } catch (error) {
        stop.abort(error);
      }
    }
  };
  await Promise.all(Array.from({ length: atOnce }, work));
  stop.signal.throwIfAborted();
  return results;
}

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
