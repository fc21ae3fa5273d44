import type { Shot } from "./stories.ts";

/** Tells a story in as many seconds as are asked for. */

export interface Bounds {
  min: number;
  max: number;
}

/** More of the story, for when it is too short: the n-th round goes behind the shots before `at`. */
export interface More {
  at: number;
  round: (n: number) => Shot[];
}

/** So often the rounds have something new to say. */
const ROUNDS = 3;

const secondsOf = (shots: readonly Shot[]): number =>
  shots.reduce((sum, { seconds }) => sum + seconds, 0);

export function fitted(told: readonly Shot[], seconds: number, bounds: Bounds, more: More): Shot[] {
  const shots = shortened(told, seconds);
  let longer = unrepeated(shots);
  const rounds: Shot[] = [];
  for (let n = 0; ; n++) {
    const next = more.round(n);
    const fits = n < ROUNDS && secondsOf([...longer, ...next]) <= seconds;
    const isNeeded = longer.length * bounds.max < seconds;
    if (!fits && !isNeeded) return timed(longer, seconds, bounds);
    rounds.push(...next);
    longer = unrepeated(shots.toSpliced(more.at, 0, ...rounds));
  }
}

/** Leaves out what can go, from the end, until the rest fits. */
function shortened(told: readonly Shot[], seconds: number): Shot[] {
  const shots = [...told];
  for (let i = shots.length - 2; i > 0 && secondsOf(shots) > seconds; i--) {
    if (shots[i]?.canGo) shots.splice(i, 1);
  }
  return shots;
}

/** Of two equal stills in a row the first one goes. */
const unrepeated = (shots: readonly Shot[]): Shot[] =>
  shots.filter(({ still }, i) => still !== shots[i + 1]?.still);

/** Holds the shots longer or shorter, second by second: those without a line first. */
function timed(shots: readonly Shot[], seconds: number, { min, max }: Bounds): Shot[] {
  const held = shots.map((shot) => ({ ...shot }));
  let missing = seconds - secondsOf(held);
  for (const speaks of [false, true]) {
    const these = held.filter(({ line }) => (line !== undefined) === speaks);
    const changing = () =>
      these.filter((shot) => (missing > 0 ? shot.seconds < max : shot.seconds > min));
    for (let open = changing(); missing !== 0 && open.length > 0; open = changing()) {
      for (const shot of open) {
        const step = Math.min(max - shot.seconds, Math.max(min - shot.seconds, missing, -1), 1);
        shot.seconds += step;
        missing -= step;
      }
    }
  }
  return held;
}
