/** Adds up a movie's sounds a second at a time, evens the whole to its loudness and encodes it. */
import { open } from "node:fs/promises";
import { join } from "node:path";
import { Readable } from "node:stream";
import type { RenderJob } from "../job.ts";
import { limited } from "./limiter.ts";
import { createLoudnessMeter } from "./loudness.ts";
import { CHANNELS, type Pcm, RATE, readPcm, samplesAt, secondsOf } from "./pcm.ts";
import { type Piece, soundPieces } from "./pieces.ts";

/** Levels are worked out this often, and run in straight lines between. */
const LEVEL_STEP = 48;
/** The highest sample: what encoding adds to it must stay below full scale. */
const CEILING = 10 ** (-1.5 / 20);
/** A movie of whispers is not blown up into noise. */
const MOST_GAIN_DB = 24;

/** Answers the name of the sound track's file in the job's folder. */
export async function makeSound(job: RenderJob, durationSec: number): Promise<string> {
  const pieces = await soundPieces(job);
  const length = samplesAt(durationSec);
  const { mix, lufs } = await mixDown(pieces, length, join(job.folder, "mix.pcm"), job.stop.signal);
  const db = lufs === null ? 0 : Math.min(MOST_GAIN_DB, job.spec.loudness - lufs);
  const sound = limited(levelled(mix, 10 ** (db / 20)), CEILING);
  const name = "sound.m4a";
  await job.tools.ffmpeg(
    [
      ...["-f", "f32le", "-ar", String(RATE), "-ac", String(CHANNELS), "-i", "pipe:0"],
      ...["-c:a", "aac", "-b:a", "192k", name],
    ],
    { cwd: job.folder, input: Readable.from(bytesOf(sound)) },
  );
  return name;
}

async function mixDown(pieces: Piece[], length: number, file: string, signal: AbortSignal) {
  const meter = createLoudnessMeter();
  const output = await open(file, "w");
  try {
    for (let from = 0; from < length; from += RATE) {
      signal.throwIfAborted();
      const block = new Float32Array(Math.min(RATE, length - from) * CHANNELS);
      for (const piece of pieces) await addPiece(piece, from, block);
      meter.push(block);
      await output.write(new Uint8Array(block.buffer));
    }
  } finally {
    await output.close();
  }
  return { mix: { file, length }, lufs: meter.lufs() };
}

/** Adds what a piece sounds like in a block that begins at this sample of the movie. */
async function addPiece(piece: Piece, blockStart: number, block: Float32Array): Promise<void> {
  const start = samplesAt(piece.atSec);
  const end = Math.min(blockStart + block.length / CHANNELS, start + samplesAt(piece.durationSec));
  let at = Math.max(blockStart, start);
  while (at < end) {
    const place = piece.loop && piece.pcm.length > 0 ? (at - start) % piece.pcm.length : at - start;
    const samples = await readPcm(piece.pcm, place, end - at);
    if (samples.length === 0) return;
    addLevelled(samples, at, piece.levelAt, block.subarray((at - blockStart) * CHANNELS));
    at += samples.length / CHANNELS;
  }
}

function addLevelled(
  samples: Float32Array,
  movieSample: number,
  levelAt: Piece["levelAt"],
  target: Float32Array,
): void {
  let level = levelAt(movieSample / RATE);
  for (let from = 0; from < samples.length; from += LEVEL_STEP * CHANNELS) {
    const next = levelAt((movieSample + from / CHANNELS + LEVEL_STEP) / RATE);
    const to = Math.min(samples.length, from + LEVEL_STEP * CHANNELS);
    const rise = (next - level) / (LEVEL_STEP * CHANNELS);
    for (let at = from; at < to; at++) {
      target[at] = (target[at] ?? 0) + (samples[at] ?? 0) * (level + rise * (at - from));
    }
    level = next;
  }
}

async function* levelled(mix: Pcm, gain: number): AsyncGenerator<Float32Array> {
  for await (const second of secondsOf(mix)) yield second.map((sample) => sample * gain);
}

async function* bytesOf(sound: AsyncIterable<Float32Array>): AsyncGenerator<Uint8Array> {
  for await (const { buffer, byteOffset, byteLength } of sound) {
    yield new Uint8Array(buffer, byteOffset, byteLength);
  }
}
