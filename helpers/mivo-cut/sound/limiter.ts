/** Keeps peaks below a ceiling by turning the sound down shortly before each of them. */
import { CHANNELS, RATE } from "./pcm.ts";

/** How long before a peak the sound begins to fall, in pairs of samples. */
const AHEAD = Math.round(RATE * 0.004);
const RELEASE_PER_SAMPLE = 1 - Math.exp(-1 / (RATE * 0.08));

type Sound = AsyncIterable<Float32Array> | Iterable<Float32Array>;

/** The same sound in other blocks: each pair of samples waits until it is known what follows. */
export async function* limited(sound: Sound, ceiling: number): AsyncGenerator<Float32Array> {
  const levelAhead = createLevels(ceiling);
  let waiting = new Float32Array();
  for await (const samples of withSilence(sound)) {
    const levels = new Float64Array(samples.length / CHANNELS);
    for (let pair = 0; pair < levels.length; pair++) {
      levels[pair] = levelAhead(peakOf(samples, pair));
    }
    const all = new Float32Array(waiting.length + samples.length);
    all.set(waiting);
    all.set(samples, waiting.length);
    const known = Math.max(0, all.length - AHEAD * CHANNELS);
    const first = AHEAD - waiting.length / CHANNELS;
    yield all
      .subarray(0, known)
      .map((sample, at) => sample * (levels[first + Math.floor(at / CHANNELS)] ?? 1));
    waiting = all.slice(known);
  }
}

/** Without it the last samples would wait for ever. */
async function* withSilence(sound: Sound): AsyncGenerator<Float32Array> {
  yield* sound;
  yield new Float32Array(AHEAD * CHANNELS);
}

function peakOf(samples: Float32Array, pair: number): number {
  let peak = 0;
  for (let at = pair * CHANNELS; at < (pair + 1) * CHANNELS; at++) {
    peak = Math.max(peak, Math.abs(samples[at] ?? 0));
  }
  return peak;
}

/** Hears a peak, and answers the level for what came `AHEAD` of it. */
function createLevels(ceiling: number): (peak: number) => number {
  const lowest = lowestOfLast(AHEAD + 1);
  const mean = meanOfLast(AHEAD);
  let level = 1;
  return (peak) => {
    const allowed = lowest(peak > ceiling ? ceiling / peak : 1);
    level = Math.min(allowed, level + (1 - level) * RELEASE_PER_SAMPLE);
    return mean(level);
  };
}

function lowestOfLast(count: number): (value: number) => number {
  const last = lastValues(count);
  let lowest = 1;
  return (value) => {
    const gone = last.push(value);
    if (value <= lowest) lowest = value;
    else if (gone === lowest) lowest = last.values.reduce((a, b) => Math.min(a, b));
    return lowest;
  };
}

function meanOfLast(count: number): (value: number) => number {
  const last = lastValues(count);
  let sum = count;
  return (value) => {
    sum += value - last.push(value);
    return sum / count;
  };
}

/** Ones at first, since nothing is turned down yet. Each value that comes answers the one that goes for it. */
function lastValues(count: number) {
  const values = new Float64Array(count).fill(1);
  let at = 0;
  return {
    values,
    push(value: number): number {
      const gone = values[at] ?? 1;
      values[at] = value;
      at = (at + 1) % count;
      return gone;
    },
  };
}
