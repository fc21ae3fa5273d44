/**
 * Notices that the machine slept. The wall clock goes on through a sleep and the clock that counts
 * running time does not, so a step between the two is a sleep (or a clock set anew, after which the
 * same work is due).
 */
const LOOK_MS = 5000;
const SLEPT_MS = 10_000;

export interface Clocks {
  wall(): number;
  running(): number;
  every(ms: number, look: () => void): void;
}

const SYSTEM: Clocks = {
  wall: Date.now,
  running: () => performance.now(),
  every: (ms, look) => void setInterval(look, ms).unref(),
};

export function watchSleep(woke: () => void, { wall, running, every }: Clocks = SYSTEM): void {
  let before = wall() - running();
  every(LOOK_MS, () => {
    const now = wall() - running();
    const slept = now - before > SLEPT_MS;
    before = now;
    if (slept) woke();
  });
}
