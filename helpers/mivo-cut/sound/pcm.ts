/** Decoded sound on disk: 48,000 pairs of 32-bit numbers a second, left and right. */
import { open, stat } from "node:fs/promises";
import { join } from "node:path";
import type { SpokenThrough } from "../../../shared/records.ts";
import type { RenderJob } from "../job.ts";
import { blame, type Recording, recordingInput } from "../media.ts";

export const RATE = 48000;
export const CHANNELS = 2;
const FRAME_BYTES = 4 * CHANNELS;

export const samplesAt = (seconds: number): number => Math.round(seconds * RATE);

export interface Pcm {
  file: string;
  /** Pairs of samples. */
  length: number;
}

export interface SoundStretch {
  inSec: number;
  durationSec: number;
  /** How many times faster than it was recorded, at the same pitch. */
  tempo: number;
  through?: SpokenThrough;
}

/** What the wires and small loudspeakers of a device leave of a voice. */
const DEVICES = {
  phone: ["highpass=f=320", "highpass=f=320", "lowpass=f=3300", "lowpass=f=3300", "volume=6dB"],
  radio: [
    ...["highpass=f=500", "highpass=f=500", "lowpass=f=2600", "lowpass=f=2600"],
    ...["volume=14dB", "asoftclip=type=tanh", "lowpass=f=4000", "volume=-3dB"],
  ],
} satisfies Record<SpokenThrough, string[]>;

/** A track that begins after its video, or has holes, keeps its place in time. */
export const IN_PLACE = `aresample=${RATE}:async=1:first_pts=0`;

/**
 * Half a file must not pass for a short one. But many MP3s end in notes that no decoder can play, and
 * a streamed recording always ends before it is expected to.
 */
export const soundFrom = (
  { path, format, isStreamed }: Recording,
  seek: string[] = [],
): string[] => [
  ...(format === "mp3" || isStreamed ? [] : ["-xerror"]),
  ...[...seek, ...recordingInput(path), "-map", "0:a:0"],
];

export async function decodeSound(
  { tools, folder }: RenderJob,
  recording: Recording,
  { inSec, durationSec, tempo, through }: SoundStretch,
  name: string,
): Promise<Pcm> {
  const file = join(folder, name);
  const filters = [
    // A single channel is heard from both sides as loud as it is.
    ...(recording.sound?.channels === 1 ? ["pan=stereo|c0=c0|c1=c0"] : []),
    IN_PLACE,
    "aformat=sample_fmts=flt:channel_layouts=stereo",
    // One step up to twice the speed blends what it leaves out; a larger one only drops it.
    ...(tempo > 2 ? [`atempo=${Math.sqrt(tempo)}`, `atempo=${Math.sqrt(tempo)}`] : []),
    ...(tempo > 1 && tempo <= 2 ? [`atempo=${tempo}`] : []),
    ...(through ? DEVICES[through] : []),
  ];
  const seek = ["-ss", inSec.toFixed(6), "-t", durationSec.toFixed(6)];
  const args = [...soundFrom(recording, seek), "-af", filters.join(","), "-f", "f32le", file];
  await tools.ffmpeg(args).catch(blame(recording.path, "can't be heard"));
  return { file, length: Math.floor((await stat(file)).size / FRAME_BYTES) };
}

/** Up to `length` pairs of samples from a place in the file. */
export async function readPcm(pcm: Pcm, from: number, length: number): Promise<Float32Array> {
  const count = Math.max(0, Math.min(length, pcm.length - from));
  const samples = new Float32Array(count * CHANNELS);
  if (count === 0) return samples;
  const file = await open(pcm.file, "r");
  try {
    await file.read(new Uint8Array(samples.buffer), 0, samples.byteLength, from * FRAME_BYTES);
  } finally {
    await file.close();
  }
  return samples;
}

/** The whole of a sound, a second at a time. */
export async function* secondsOf(pcm: Pcm): AsyncGenerator<Float32Array> {
  for (let from = 0; from < pcm.length; from += RATE) yield await readPcm(pcm, from, RATE);
}
