/**
 * Notices that the machine slept: a look that comes much too late by the wall clock. (A clock set
 * anew looks the same, and the same work is due after it.)
 */
const LOOK_MS = 5000;
const SLEPT_MS = 15_000;

export interface Clock {
  now(): number;
  every(ms: number, look: () => void): void;
}

const SYSTEM: Clock = {
  now: Date.now,
  every: (ms, look) => void setInterval(look, ms).unref(),
};

export function watchSleep(woke: () => void, { now, every }: Clock = SYSTEM): void {
  let before = now();
  every(LOOK_MS, () => {
    const slept = now() - before > SLEPT_MS;
    before = now();
    if (slept) woke();
  });
}
