import { levelAt } from "../../../shared/cut/level.ts";
import { placedSec } from "../../../shared/cut/sound.ts";
import type { RenderSpec, SoundEntry } from "../../../shared/renderSpec.ts";
import type { Assets } from "./assets.ts";
import { element, empty } from "./markup.ts";
import type { SpineElement } from "./spine.ts";
import { time, timeMap } from "./times.ts";

const SLACK = 1e-9;

/** Puts every sound that is heard into the picture that it starts in. */
export function addSounds(
  { sound, fps }: RenderSpec,
  spine: readonly SpineElement[],
  assets: Assets,
): void {
  for (const entry of sound) {
    if (entry.muted || entry.durationSec <= 0 || spine.length === 0) continue;
    const fileSec = entry.sourceDurationSec || entry.inSec + entry.durationSec;
    const ref = assets.sound(entry.path, fileSec);
    for (const piece of piecesOf(entry)) {
      const atSec = entry.atSec + piece.sec;
      const parent =
        spine.find(({ startSec, endSec }) => atSec >= startSec && atSec < endSec) ?? spine.at(-1);
      if (!parent || piece.lengthSec <= SLACK) continue;
      const place = {
        offset: time(parent.sourceSec + (atSec - parent.startSec), fps),
        start: time(entry.inSec, fps),
        duration: time(piece.lengthSec, fps),
      };
      const content = fastMap(entry, fps) + volume(entry, piece, fps);
      parent.content.push(element("audio", { ref, ...laneOf(entry), ...place }, content));
    }
  }
}

function laneOf(entry: SoundEntry): { lane: number; role: string } {
  if (entry.loop) return { lane: -2, role: "music" };
  if (entry.clip && !entry.line) return { lane: -3, role: "effects" };
  return { lane: -1, role: "dialogue" };
}

/** A part of an entry that plays its file once, from the entry's in point. `sec` counts from the entry's start. */
interface Piece {
  sec: number;
  lengthSec: number;
}

/** Editors do not loop a sound: music that starts again is written once for each time. */
function piecesOf(entry: SoundEntry): Piece[] {
  const lengthSec = placedSec(entry);
  const onceSec = entry.loop ? entry.sourceDurationSec - entry.inSec : 0;
  if (onceSec <= 0) return [{ sec: 0, lengthSec }];
  const pieces: Piece[] = [];
  for (let sec = 0; sec < lengthSec - SLACK; sec += onceSec) {
    pieces.push({ sec, lengthSec: Math.min(onceSec, lengthSec - sec) });
  }
  return pieces;
}

function fastMap(entry: SoundEntry, fps: number): string {
  if (!entry.fast) return "";
  const { fromSec, toSec, rate } = entry.fast;
  const { inSec, durationSec } = entry;
  const points = [
    [inSec, inSec],
    [fromSec, fromSec],
    [fromSec + (toSec - fromSec) / rate, toSec],
    [inSec + placedSec(entry), inSec + durationSec],
  ] as const;
  return timeMap(points, fps, { preservesPitch: 1 });
}

/* Levels */

const SILENT_DB = -96;

function decibels(gain: number): number {
  if (gain <= 0) return SILENT_DB;
  const db = 20 * Math.log10(gain);
  // The last digits of a sum would be written with an exponent, which not every editor reads.
  return Math.abs(db) < 1e-6 ? 0 : db;
}

function volume(entry: SoundEntry, piece: Piece, fps: number): string {
  const amount = `${decibels(entry.gain)}dB`;
  const moves = entry.fadeInSec || entry.fadeOutSec || entry.giveWay;
  if (!moves) return empty("adjust-volume", { amount });
  const keyframes = [...keyLevels(entry, piece, fps)].map(([at, gain]) =>
    empty("keyframe", {
      time: at,
      value: `${Math.max(SILENT_DB, decibels(gain))}dB`,
      interp: "linear",
    }),
  );
  const animation = element("keyframeAnimation", {}, keyframes.join(""));
  const param = element("param", { name: "volume", key: "volume", value: amount }, animation);
  return element("adjust-volume", { amount }, param);
}

/**
 * The gain wherever its curve turns within the piece, by written time. Where two turns fall on one frame the louder
 * counts: with the silent end of a short fade alone, the sound would rise or fall over its whole length.
 */
function keyLevels(entry: SoundEntry, piece: Piece, fps: number): Map<string, number> {
  const turns = turnsOf(entry)
    .map((sec) => sec - piece.sec)
    .filter((sec) => sec > 0 && sec < piece.lengthSec);
  const levels = new Map<string, number>();
  for (const sec of [0, ...turns.sort((a, b) => a - b), piece.lengthSec]) {
    const at = time(entry.inSec + sec, fps);
    const gain = entry.gain * levelAt(entry, piece.sec + sec);
    levels.set(at, Math.max(gain, levels.get(at) ?? 0));
  }
  return levels;
}

/** The seconds of an entry at which its level starts or stops to change. */
function turnsOf(entry: SoundEntry): number[] {
  const turns = [entry.fadeInSec ?? 0, placedSec(entry) - (entry.fadeOutSec ?? 0)];
  if (entry.giveWay) {
    const { attackSec, releaseSec, spans } = entry.giveWay;
    for (const [from, to] of spans) {
      turns.push(...[from - attackSec, from, to, to + releaseSec].map((sec) => sec - entry.atSec));
    }
  }
  return turns;
}
