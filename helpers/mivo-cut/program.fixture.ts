/**
 * The program as it ships, built for the tests of one file, with small media and ways to look into a
 * movie. Each test starts without a movie, and must leave nothing half-made behind.
 */
import { execFileSync, spawn } from "node:child_process";
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, afterEach, beforeAll, expect } from "vitest";
import { buildHelper } from "../../scripts/build.mjs";
import type { PicturePart, RenderSpec, SoundEntry } from "../../shared/renderSpec.ts";

const folder = mkdtempSync(join(tmpdir(), "mivo-cut-test-"));
/** Where the program keeps what it needs only on the way. */
const work = join(folder, "work");
export const inFolder = (name: string) => join(folder, name);
export const movie = inFolder("movie.mp4");
export const clip = inFolder("clip.mp4");

beforeAll(async () => {
  mkdirSync(work);
  countingClip(clip);
  await buildHelper("mivo-cut", inFolder("bin"));
});
afterEach(() => {
  const hidden = readdirSync(folder).filter((name) => name.startsWith("."));
  expect([...readdirSync(work), ...hidden]).toEqual([]);
  rmSync(movie, { force: true });
});
afterAll(() => rmSync(folder, { recursive: true, force: true }));

export const start = (...args: string[]) =>
  spawn(inFolder("bin/mivo-cut"), args, {
    env: { ...process.env, TMPDIR: work },
    stdio: ["ignore", "pipe", "inherit"],
  });

export async function run(...args: string[]) {
  const child = start(...args);
  let output = "";
  child.stdout.on("data", (data) => {
    output += data;
  });
  const code = await new Promise<number | null>((resolve) => child.on("close", resolve));
  const lines = output.split("\n").filter(Boolean);
  return { events: lines.map((line): Record<string, unknown> => JSON.parse(line)), code };
}

export function specFile(spec: Partial<RenderSpec>): string {
  const file = inFolder("spec.json");
  writeFileSync(file, JSON.stringify({ ...EMPTY_SPEC, ...spec }));
  return file;
}

export const render = (spec: Partial<RenderSpec>) => run("render", specFile(spec));

const EMPTY_SPEC = {
  version: 1,
  out: movie,
  width: 64,
  height: 64,
  fps: 24,
  picture: [],
  sound: [],
  loudness: -14,
  evenLines: 0,
  evenClips: 0,
} satisfies RenderSpec;

export const gap = (durationSec: number): PicturePart => ({ kind: "gap", durationSec, label: "" });

export const read = (path: string, atSec: number, more: Partial<SoundEntry> = {}): SoundEntry =>
  ({ path, atSec, inSec: 0, durationSec: 3, gain: 1, line: true, ...more }) as SoundEntry;

export const ffmpeg = (...args: string[]): Buffer =>
  execFileSync("ffmpeg", ["-v", "error", "-y", ...args], { maxBuffer: 2 ** 30 });

/** A clip whose frame n is a plain grey of 16 + 2n, with a short tone a second after its start. */
export function countingClip(file: string, { fps = 24, seconds = 4 } = {}): void {
  const greys = `color=s=64x64:r=${fps}:d=${seconds},format=yuv420p,geq=lum='16+2*N':cb=128:cr=128`;
  ffmpeg(
    ...["-f", "lavfi", "-i", greys, "-f", "lavfi", "-i", tone(seconds)],
    ...["-c:v", "libx264", "-qp", "0", "-pix_fmt", "yuv420p", file],
  );
}

export const tone = (seconds: number): string =>
  `aevalsrc='if(between(t,1,1.1),0.5*sin(2*PI*1000*t),0)':d=${seconds}:s=48000`;

/** All frames of a movie as 8-bit greys, top left first. */
export function framesOf(file: string, size = 64): Buffer[] {
  const raw = ffmpeg("-i", file, "-vf", "extractplanes=y", "-f", "rawvideo", "-");
  const length = size * size;
  return Array.from({ length: raw.length / length }, (_, index) =>
    raw.subarray(index * length, (index + 1) * length),
  );
}

/** Which frame of a counting clip each frame of a movie shows. */
export const countsOf = (file: string): number[] =>
  framesOf(file).map((frame) => Math.round(((frame[32 * 64 + 32] ?? 0) - 16) / 2));

export function samplesOf(file: string): Float32Array {
  const raw = ffmpeg("-i", file, "-map", "0:a", "-ac", "1", "-ar", "48000", "-f", "f32le", "-");
  return new Float32Array(raw.buffer, raw.byteOffset, raw.length / 4);
}

/** How loud a tone of this pitch is in the tenth of a second from there on. */
export function toneLevel(samples: Float32Array, sec: number, hertz: number): number {
  const part = samples.subarray(sec * 48000, (sec + 0.1) * 48000);
  const turn = (2 * Math.PI * hertz) / 48000;
  const along = part.reduce((sum, sample, index) => sum + sample * Math.cos(turn * index), 0);
  const across = part.reduce((sum, sample, index) => sum + sample * Math.sin(turn * index), 0);
  return (2 * Math.hypot(along, across)) / part.length;
}

/** Where sound stands in a movie, in seconds. */
export function tonesOf(file: string): [from: number, to: number][] {
  const tones: [number, number][] = [];
  for (const [index, sample] of samplesOf(file).entries()) {
    if (Math.abs(sample) < 0.05) continue;
    const last = tones.at(-1);
    if (last && index / 48000 - last[1] < 0.04) last[1] = index / 48000;
    else tones.push([index / 48000, index / 48000]);
  }
  return tones;
}

export function loudnessOf(file: string): number {
  const log = execFileSync(
    "sh",
    ["-c", 'ffmpeg -hide_banner -i "$0" -af ebur128 -f null - 2>&1', file],
    { encoding: "utf8" },
  );
  return Number(/.*I:\s+(-?[\d.]+) LUFS/s.exec(log)?.[1]);
}
