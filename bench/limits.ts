/** How a measurement times its work and holds it to its limit. */

export const median = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

export async function millis(run: () => unknown): Promise<number> {
  const start = performance.now();
  await run();
  return performance.now() - start;
}

/**
 * How many times as long a run takes as the reference, each timed beside the other, so that what else the machine
 * does weighs on both.
 */
export async function timesAsLong(
  run: () => unknown,
  reference: () => unknown,
  rounds = 21,
): Promise<number> {
  const ratios: number[] = [];
  for (let i = 0; i < rounds; i++) {
    const of = await millis(reference);
    ratios.push((await millis(run)) / of);
  }
  return median(ratios);
}

/** Prints a figure beside its limit. One over it fails the measurement. */
export function hold(what: string, value: number, most: number, unit = ""): void {
  const good = value <= most;
  console.log(
    `${good ? "good" : "OVER"}  ${what}: ${value.toFixed(2)}${unit}, at most ${most}${unit}`,
  );
  if (!good) process.exitCode = 1;
}
