/** Keeps peaks below a ceiling by turning the sound down shortly before each of them. */
import { CHANNELS, RATE } from "./pcm.ts";

/** It hears this much ahead, and gives the sound back that much later. */
export const LOOK_AHEAD = Math.round(RATE * 0.004);
const RELEASE_PER_SAMPLE = 1 - Math.exp(-1 / (RATE * 0.08));

/** Takes sound as it comes; what it answers runs `LOOK_AHEAD` behind. */
export function createLimiter(ceiling: number): (samples: Float32Array) => Float32Array {
  const delayed = new Float32Array(LOOK_AHEAD * CHANNELS);
  /** What each of the last samples may be multiplied by: those still delayed, and the newest. */
  const allowed = new Float64Array(LOOK_AHEAD + 1).fill(1);
  let newest = 0;
  const smoothed = new Float64Array(LOOK_AHEAD).fill(1);
  let smoothedSum = LOOK_AHEAD;
  let lowest = 1;
  let lowestAge = 0;
  let released = 1;
  let at = 0;

  return (samples) => {
    const out = new Float32Array(samples.length);
    for (let from = 0; from < samples.length; from += CHANNELS) {
      let peak = 0;
      for (let channel = 0; channel < CHANNELS; channel++) {
        peak = Math.max(peak, Math.abs(samples[from + channel] ?? 0));
      }
      const gain = peak > ceiling ? ceiling / peak : 1;
      allowed[newest] = gain;
      lowestAge += 1;
      if (gain <= lowest) {
        lowest = gain;
        lowestAge = 0;
      } else if (lowestAge >= allowed.length) {
        lowest = 1;
        for (let back = 0; back < allowed.length; back++) {
          const value = allowed[(newest + allowed.length - back) % allowed.length] ?? 1;
          if (value < lowest) {
            lowest = value;
            lowestAge = back;
          }
        }
      }
      released = Math.min(lowest, released + (1 - released) * RELEASE_PER_SAMPLE);
      smoothedSum += released - (smoothed[at] ?? 1);
      smoothed[at] = released;
      const level = smoothedSum / LOOK_AHEAD;
      for (let channel = 0; channel < CHANNELS; channel++) {
        const slot = at * CHANNELS + channel;
        out[from + channel] = (delayed[slot] ?? 0) * level;
        delayed[slot] = samples[from + channel] ?? 0;
      }
      at = (at + 1) % LOOK_AHEAD;
      newest = (newest + 1) % allowed.length;
    }
    return out;
  };
}
