/** Turns the sounds of a movie into decoded pieces that only need to be added up. */
import { givingWay, levelAt } from "../../../shared/cut/level.ts";
import { placedSec } from "../../../shared/cut/sound.ts";
import type { FastStretch } from "../../../shared/cut/timing.ts";
import type { GiveWay, SoundEntry } from "../../../shared/renderSpec.ts";
import type { RenderJob } from "../job.ts";
import { unusable } from "../media.ts";
import { inParallel } from "../parallel.ts";
import { createLoudnessMeter } from "./loudness.ts";
import { CHANNELS, decodeSound, type Pcm, type SoundStretch, samplesAt, secondsOf } from "./pcm.ts";

export interface Piece {
  pcm: Pcm;
  loop: boolean;
  /** Movie seconds. */
  atSec: number;
  durationSec: number;
  levelAt(movieSec: number): number;
}

const DECODERS = 4;
/** A sound that begins or ends in the middle of a wave clicks without a fade this short. */
const EDGE_SEC = 0.003;
/** Where a clip's sound changes its speed, the two speeds overlap. */
const SEAM_SEC = 0.012;
/** A clip still holds the old voice, saying the same words as the new one. */
const DUCK = { db: 34, attackSec: 0.08, releaseSec: 0.16 };
/** No sound is evened by more than this: what was quiet on purpose stays so. */
const MOST_EVENED_DB = 9;

/** A sound that is heard, decoded. */
interface Heard {
  entry: SoundEntry;
  stretches: { pcm: Pcm; atSec: number; durationSec: number }[];
  lufs: number | null;
  duck: GiveWay | null;
}

export async function soundPieces(job: RenderJob): Promise<Piece[]> {
  const { spec, stop } = job;
  const entries = spec.sound.filter(
    (entry) => !entry.muted && entry.gain > 0 && placedSec(entry) > 0,
  );
  const decoded = await inParallel(stop, entries, DECODERS, (entry, index) =>
    decode(job, entry, index),
  );
  const heard = decoded.filter((sound) => sound !== null);
  const evened = new Map([
    ...evenedGains(
      heard.filter(({ entry }) => entry.line),
      spec.evenLines,
    ),
    ...evenedGains(
      heard.filter(({ entry }) => entry.clip && !entry.line),
      spec.evenClips,
    ),
  ]);
  const pieces: Piece[] = [];
  for (const sound of heard) {
    const { entry, stretches, duck } = sound;
    const gain = entry.gain * (evened.get(sound) ?? 1);
    for (const { pcm, atSec, durationSec } of stretches) {
      const seam = stretches.length > 1 ? SEAM_SEC : EDGE_SEC;
      const edge = (sec: number) => Math.min(1, sec / seam, (durationSec - sec) / seam);
      pieces.push({
        pcm,
        loop: entry.loop === true,
        atSec,
        durationSec,
        levelAt: (movieSec) =>
          gain *
          Math.max(0, edge(movieSec - atSec)) *
          levelAt(entry, movieSec - entry.atSec) *
          (duck ? givingWay(duck, movieSec) : 1),
      });
    }
  }
  return pieces;
}

async function decode(job: RenderJob, entry: SoundEntry, index: number): Promise<Heard | null> {
  const recording = await job.recordingOf(entry.path);
  if (!recording.sound) {
    if (entry.clip) return null;
    throw unusable(entry.path, "can't be heard: it holds no sound");
  }
  const meter = createLoudnessMeter();
  const stretches: Heard["stretches"] = [];
  for (const [part, { atSec, ...stretch }] of stretchesOf(entry).entries()) {
    const pcm = await decodeSound(job, recording, stretch, `sound-${index}-${part}.pcm`);
    if (!entry.loop) for await (const second of secondsOf(pcm)) meter.push(second);
    const durationSec = entry.loop ? entry.durationSec : stretch.durationSec / stretch.tempo;
    stretches.push({ pcm, atSec: entry.atSec + atSec, durationSec });
  }
  const duck = await duckUnder(job, entry, `voice-${index}.pcm`);
  return { entry, stretches, lufs: meter.lufs(), duck };
}

/** The stretches of its file that an entry plays, each with its place after the entry's start. */
function stretchesOf(entry: SoundEntry): (SoundStretch & { atSec: number })[] {
  const { inSec, durationSec, through, fast } = entry;
  if (!fast) {
    const sec = entry.loop ? Math.min(durationSec, entry.sourceDurationSec) : durationSec;
    return [{ atSec: 0, inSec, durationSec: sec, tempo: 1, ...(through ? { through } : {}) }];
  }
  return paced(inSec, inSec + durationSec, fast);
}

/** Before, in and after the fast stretch; each but the last runs on into the next one's beginning. */
function paced(inSec: number, outSec: number, { fromSec, toSec, rate }: FastStretch) {
  let atSec = 0;
  return [
    { inSec, end: fromSec, tempo: 1 },
    { inSec: fromSec, end: toSec, tempo: rate },
    { inSec: toSec, end: outSec, tempo: 1 },
  ]
    .filter(({ inSec, end }) => end - inSec > 1e-9)
    .map(({ inSec, end, tempo }) => {
      const overlap = end < outSec ? SEAM_SEC * tempo : 0;
      const stretch = { atSec, inSec, durationSec: end - inSec + overlap, tempo };
      atSec += (end - inSec) / tempo;
      return stretch;
    });
}

/** Brings sounds nearer to their common loudness, by the share asked for. */
function evenedGains(sounds: Heard[], share: number): [Heard, number][] {
  const measured = sounds.flatMap((sound) =>
    sound.lufs === null ? [] : [{ sound, lufs: sound.lufs }],
  );
  const common = measured.reduce((sum, { lufs }) => sum + lufs, 0) / measured.length;
  return measured.map(({ sound, lufs }) => {
    const db = Math.max(-MOST_EVENED_DB, Math.min(MOST_EVENED_DB, share * (common - lufs)));
    return [sound, 10 ** (db / 20)];
  });
}

/**
 * The way that a clip's old voice gives the new one, while that speaks. The new one says each word at
 * the same second of its file, so that also tells of words before and after the shot's cuts, which
 * only the clip still says.
 */
async function duckUnder(job: RenderJob, entry: SoundEntry, name: string): Promise<GiveWay | null> {
  if (entry.duck === undefined) return null;
  const { inSec, durationSec, atSec } = entry;
  const voice = await job.recordingOf(entry.duck);
  const pcm = await decodeSound(job, voice, { inSec, durationSec, tempo: 1 }, name);
  return { ...DUCK, spans: await spokenSpans(pcm, atSec) };
}

/** The movie seconds in which a recording is not silent; pauses between words count as speech. */
async function spokenSpans(pcm: Pcm, atSec: number): Promise<GiveWay["spans"]> {
  const STEP_SEC = 0.02;
  const PAUSE_SEC = 0.3;
  const step = samplesAt(STEP_SEC) * CHANNELS;
  const levels: number[] = [];
  for await (const second of secondsOf(pcm)) {
    for (let from = 0; from < second.length; from += step) {
      levels.push(
        second.subarray(from, from + step).reduce((most, x) => Math.max(most, Math.abs(x)), 0),
      );
    }
  }
  const loudest = levels.reduce((most, level) => Math.max(most, level), 0);
  const spans: GiveWay["spans"] = [];
  for (const [index, level] of levels.entries()) {
    if (level === 0 || level < loudest / 40) continue;
    const from = atSec + index * STEP_SEC;
    const last = spans.at(-1);
    if (last && from - last[1] < PAUSE_SEC) last[1] = from + STEP_SEC;
    else spans.push([from, from + STEP_SEC]);
  }
  return spans;
}
