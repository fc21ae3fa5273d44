import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** Plays a written score with a handful of instruments, so that the samples' music is nobody else's. */

type Instrument = "musicBox" | "vibraphone" | "bass" | "strings" | "reed" | "brush" | "drum";

/** Notes that follow each other: "A4:2 C5+E5:1 -:3" is a note, two at once and a rest, each with its beats. */
export interface Part {
  instrument: Instrument;
  /** The beat on which it begins. */
  from: number;
  notes: string;
  /** From 0 to 1. */
  loud: number;
  /** From -1, left, to 1, right. */
  side?: number;
}

export interface Score {
  beatSec: number;
  beats: number;
  parts: Part[];
}

const RATE = 44_100;
const TURN = 2 * Math.PI;
const STEPS: Readonly<Record<string, number>> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

function pitchOf(name: string): number {
  const [, step = "", sign, octave] = /^([A-G])([#b]?)(\d)$/.exec(name) ?? [];
  const half = STEPS[step];
  if (half === undefined) throw new Error(`${name} is no note`);
  const bent = sign === "#" ? 1 : sign === "b" ? -1 : 0;
  return 440 * 2 ** ((half + bent + 12 * (Number(octave) - 4) - 9) / 12);
}

/** What an instrument sounds like some seconds after a note of this pitch began, while it is held, and after. */
type Voice = (t: number, pitch: number, heldSec: number) => number;

const partials =
  (tones: readonly (readonly [times: number, loud: number, fades: number])[]): Voice =>
  (t, pitch) =>
    tones.reduce(
      (sum, [times, loud, fades]) =>
        sum + loud * Math.sin(TURN * pitch * times * t) * Math.exp(-fades * t),
      0,
    ) * Math.min(1, t / 0.003);

/** Rises, stays and falls: for what is bowed or blown. */
const swell = (t: number, heldSec: number, riseSec: number, fallSec: number): number =>
  Math.min(1, t / riseSec) * Math.min(1, Math.max(0, (heldSec + fallSec - t) / fallSec));

const harmonics = (count: number, softness: number, step = 1) =>
  Array.from({ length: count }, (_, n) => [1 + n * step, 1 / (1 + n * step) ** softness] as const);
const BOWED = harmonics(7, 1.8);
const BLOWN = harmonics(5, 1.5, 2);

const sum = (tones: readonly (readonly [number, number])[], phase: number): number =>
  tones.reduce((all, [times, loud]) => all + loud * Math.sin(phase * times), 0);

/** Noise that is the same at every making. */
const noise = (t: number): number => {
  const x = Math.sin(Math.round(t * RATE) * 12.9898) * 43758.5453;
  return 2 * (x - Math.floor(x)) - 1;
};

const bars = partials([
  [1, 0.8, 1.5],
  [4, 0.12, 5],
  [10, 0.02, 16],
]);

const VOICES: Readonly<Record<Instrument, Voice>> = {
  musicBox: partials([
    [1, 0.8, 2.6],
    [2, 0.16, 4],
    [4.02, 0.14, 9],
    [9.1, 0.03, 22],
  ]),
  vibraphone: (t, pitch, held) => (1 + 0.22 * Math.sin(TURN * 4.6 * t)) * bars(t, pitch, held),
  bass: partials([
    [1, 0.9, 2.4],
    [2, 0.42, 3.6],
    [3, 0.2, 6],
    [4, 0.08, 9],
  ]),
  strings: (t, pitch, held) =>
    0.3 *
    swell(t, held, 0.35, 0.7) *
    [-0.0022, 0, 0.0026].reduce(
      (all, off) =>
        all +
        sum(BOWED, TURN * pitch * (1 + off) * t + 0.12 * Math.sin(TURN * 5.1 * t + off * 900)),
      0,
    ),
  reed: (t, pitch, held) =>
    0.7 *
    swell(t, held, 0.06, 0.2) *
    Math.exp(-0.9 * t) *
    sum(BLOWN, TURN * pitch * t + 0.1 * Math.min(1, t * 2) * Math.sin(TURN * 5 * t)),
  brush: (t) => 0.5 * (noise(t) - noise(t - 1 / RATE)) * Math.min(1, t / 0.012) * Math.exp(-16 * t),
  drum: (t, pitch) =>
    Math.sin(TURN * pitch * (t + 0.03 * (1 - Math.exp(-30 * t)))) * Math.exp(-5 * t),
};

/** How long a struck or plucked note may still be heard. */
const RINGS_SEC = 3.5;

/** The score as sound: two channels, one sample of each in turn. */
function play({ beatSec, beats, parts }: Score): Float32Array {
  const length = Math.ceil((beats * beatSec + 1) * RATE);
  const sound = new Float32Array(length * 2);
  for (const { instrument, from, notes, loud, side = 0 } of parts) {
    const voice = VOICES[instrument];
    const [left, right] = [loud * Math.sqrt((1 - side) / 2), loud * Math.sqrt((1 + side) / 2)];
    let beat = from;
    for (const note of notes.trim().split(/\s+/)) {
      const [names = "", long = ""] = note.split(":");
      const first = Math.round(beat * beatSec * RATE);
      const heldSec = Number(long) * beatSec;
      beat += Number(long);
      if (names === "-") continue;
      for (const pitch of names.split("+").map(pitchOf)) {
        const last = Math.min(length, first + Math.round((heldSec + RINGS_SEC) * RATE));
        for (let n = first; n < last; n++) {
          const value = voice((n - first) / RATE, pitch, heldSec);
          sound[2 * n] = (sound[2 * n] ?? 0) + value * left;
          sound[2 * n + 1] = (sound[2 * n + 1] ?? 0) + value * right;
        }
      }
    }
  }
  const loudest = sound.reduce((most, value) => Math.max(most, Math.abs(value)), 0);
  return sound.map((value) => (value * 0.75) / loudest);
}

/** The room in which the music is played: what comes back from its walls. */
const ROOM = `aevalsrc='(random(0)*2-1)*exp(-4.5*t)|(random(1)*2-1)*exp(-4.5*t)':s=${RATE}:d=1.6`;

/** The score as an MP3 file. */
export function recordMusic(score: Score): Uint8Array {
  const folder = mkdtempSync(join(tmpdir(), "mivo-music-"));
  const file = join(folder, "music.mp3");
  try {
    const filters = [
      "[0]asplit[dry][played]",
      "[played][1]afir,highpass=f=220,lowpass=f=3800,volume=0.35[room]",
      "[dry][room]amix=inputs=2:normalize=0,alimiter=limit=0.9:level=0",
    ];
    execFileSync(
      "ffmpeg",
      [
        ...["-v", "error", "-f", "f32le", "-ar", String(RATE), "-ac", "2", "-i", "-"],
        ...["-f", "lavfi", "-i", ROOM, "-filter_complex", filters.join(";")],
        ...["-ar", String(RATE), "-c:a", "libmp3lame", "-b:a", "80k", "-fflags", "+bitexact", file],
      ],
      { input: Buffer.from(play(score).buffer) },
    );
    return readFileSync(file);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
