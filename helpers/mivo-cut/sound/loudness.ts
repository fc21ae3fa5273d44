/** How loud sound is to listeners, by ITU-R BS.1770: in LUFS, quiet stretches left out. */
import { CHANNELS, RATE } from "./pcm.ts";

/** Two filters in a row that stand for the ear: the head lifts the treble, the bass counts less. */
const HEAD = {
  b: [1.53512485958697, -2.69169618940638, 1.19839281085285],
  a: [-1.69065929318241, 0.73248077421585],
} as const;
const BASS = { b: [1, -2, 1], a: [-1.99004745483398, 0.99007225036621] } as const;

/** Measured over 400 ms, every 100 ms. */
const STEP = RATE / 10;
const STEPS_EACH = 4;
const SILENCE = -70;

const toLufs = (energy: number): number => -0.691 + 10 * Math.log10(energy);
const mean = (values: readonly number[]): number =>
  values.reduce((sum, value) => sum + value, 0) / values.length;

export interface LoudnessMeter {
  push(samples: Float32Array): void;
  /** Null for silence, and for sound that is too short to be judged. */
  lufs(): number | null;
}

export function createLoudnessMeter(): LoudnessMeter {
  const ears = Array.from({ length: CHANNELS }, createEar);
  const steps: number[] = [];
  let energy = 0;
  let counted = 0;
  return {
    push(samples) {
      for (let at = 0; at < samples.length; at += CHANNELS) {
        for (let channel = 0; channel < CHANNELS; channel++) {
          const heard = ears[channel]?.(samples[at + channel] ?? 0) ?? 0;
          energy += heard * heard;
        }
        if (++counted === STEP) {
          steps.push(energy / STEP);
          energy = 0;
          counted = 0;
        }
      }
    },
    lufs() {
      const blocks = steps
        .slice(STEPS_EACH - 1)
        .map((_, index) => mean(steps.slice(index, index + STEPS_EACH)))
        .filter((block) => toLufs(block) > SILENCE);
      if (blocks.length === 0) return null;
      const gate = toLufs(mean(blocks)) - 10;
      return toLufs(mean(blocks.filter((block) => toLufs(block) > gate)));
    },
  };
}

function createEar(): (sample: number) => number {
  const [h0, h1, h2] = HEAD.b;
  const [p1, p2] = HEAD.a;
  const [l0, l1, l2] = BASS.b;
  const [q1, q2] = BASS.a;
  let [x1, x2, y1, y2, z1, z2] = [0, 0, 0, 0, 0, 0];
  return (x) => {
    const y = h0 * x + h1 * x1 + h2 * x2 - p1 * y1 - p2 * y2;
    const z = l0 * y + l1 * y1 + l2 * y2 - q1 * z1 - q2 * z2;
    x2 = x1;
    x1 = x;
    y2 = y1;
    y1 = y;
    z2 = z1;
    z1 = z;
    return z;
  };
}
