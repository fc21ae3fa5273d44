/*
 * Sends a tone with one short, loud stretch through the limiter, as a single block or in small
 * ones, and compares the outcome sample by sample with the input or between two runs.
 */
import { expect, test } from "vitest";
import { limited } from "./limiter.ts";
import { CHANNELS, RATE } from "./pcm.ts";

const CEILING = 0.8;

const SECOND = RATE * CHANNELS;
/** A tone of a second, with a short shout on the right. */
const sound = Float32Array.from({ length: SECOND }, (_, at) => {
  const sec = Math.floor(at / CHANNELS) / RATE;
  const isShout = at % CHANNELS === 1 && sec >= 0.1 && sec < 0.11;
  return (isShout ? 2 : 0.5) * Math.sin(2 * Math.PI * 440 * sec);
});

/**
 * `blockLength` must be even, since the limiter reckons in pairs. The length check shows that the
 * silence it adds at the end is not handed on.
 */
async function limit(blockLength: number): Promise<Float32Array> {
  const blocks = Array.from({ length: Math.ceil(sound.length / blockLength) }, (_, block) =>
    sound.subarray(block * blockLength, (block + 1) * blockLength),
  );
  const out = new Float32Array(sound.length);
  let length = 0;
  for await (const block of limited(blocks, CEILING)) {
    out.set(block, length);
    length += block.length;
  }
  expect(length).toBe(sound.length);
  return out;
}

test("a peak stays below the ceiling, and what is far from it stays as it was", async () => {
  const out = await limit(SECOND);
  expect(out.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)).toBeLessThan(0.8001);
  const changes = out.map((sample, at) => Math.abs(sample - (sound[at] ?? 0)));
  // The sound begins to fall 192 pairs, or 4 ms, before the shout: 0.1 - 0.004 = 0.096.
  expect(changes.findIndex((change) => change > 0) / SECOND).toBeCloseTo(0.096, 3);
  expect(changes.findLastIndex((change) => change > 0.001) / SECOND).toBeLessThan(0.7);
});

test("sound may come in blocks of any length", async () => {
  // 100 samples are 50 pairs, fewer than the 192 held back, so the first blocks come out empty.
  const [short, long] = [await limit(100), await limit(SECOND)];
  expect(short.findIndex((sample, at) => sample !== long[at])).toBe(-1);
});
