import { lettersAt } from "./bytes.ts";
import type { ByteSource } from "./videoTiming.ts";

/**
 * How long an MP3 plays, frame by frame: many name no length, and one that is guessed from the first frames is wrong
 * where the bit rate changes.
 */

interface Frame {
  bytes: number;
  seconds: number;
}

/** In kbit/s by their index, for version 1 and for the later ones. */
const BIT_RATES = [
  [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320],
  [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
] as const;
const SAMPLE_RATES = [44_100, 48_000, 32_000];
/** By the bits of the version: 2.5, none, 2 and 1. */
const SLOWER = [4, 0, 2, 1];
const LAYER_3 = 1;

/** The frame that begins with these bytes. */
function frameOf([sync = 0, kind = 0, rates = 0]: Uint8Array): Frame | null {
  if (sync !== 0xff || kind < 0xe0 || ((kind >> 1) & 3) !== LAYER_3) return null;
  const slower = SLOWER[(kind >> 3) & 3] ?? 0;
  const later = slower === 1 ? 0 : 1;
  const bitRate = (BIT_RATES[later][rates >> 4] ?? 0) * 1000;
  const sampleRate = (SAMPLE_RATES[(rates >> 2) & 3] ?? 0) / slower;
  if (!(bitRate > 0 && sampleRate > 0 && Number.isFinite(sampleRate))) return null;
  const samples = later ? 576 : 1152;
  const padding = (rates >> 1) & 1;
  return {
    bytes: Math.floor(((samples / 8) * bitRate) / sampleRate) + padding,
    seconds: samples / sampleRate,
  };
}

/** Where the sound begins: words about it, and its cover, may come first. */
function tagLength(bytes: Uint8Array): number {
  if (lettersAt(bytes, 0, 3) !== "ID3") return 0;
  const [a = 0, b = 0, c = 0, d = 0] = bytes.subarray(6);
  return 10 + (a << 21) + (b << 14) + (c << 7) + d;
}

/** By the first bytes of a file. */
export const mayBeMp3 = (head: Uint8Array): boolean =>
  tagLength(head) > 0 || frameOf(head) !== null;

const PIECE = 1024 * 1024;

/** Gives the bytes at any place of the file, of which it holds one piece: a recording may be larger than the memory. */
function inPieces(file: ByteSource): (at: number, length: number) => Promise<Uint8Array> {
  let start = 0;
  let piece: Uint8Array = new Uint8Array();
  return async (at, length) => {
    if (at < start || at + length > start + piece.length) {
      start = at;
      piece = await file.read(at, PIECE);
    }
    return piece.subarray(at - start, at - start + length);
  };
}

/** Null for whatever is no MP3 from its first frame to its last. */
export async function mp3Length(file: ByteSource): Promise<number | null> {
  const bytesAt = inPieces(file);
  let at = tagLength(await bytesAt(0, 10));
  const start = await bytesAt(at, 64);
  const first = frameOf(start);
  // The first frame may hold facts of the others in place of sound.
  if (first && /Xing|Info|VBRI/.test(lettersAt(start, 0, 64))) at += first.bytes;
  let seconds = 0;
  let head = await bytesAt(at, 8);
  for (let frame = frameOf(head); frame; frame = frameOf(head)) {
    at += frame.bytes;
    seconds += frame.seconds;
    head = await bytesAt(at, 8);
  }
  const isWhole = at >= file.size || /^(TAG|APETAGEX)/.test(lettersAt(head, 0, 8));
  return isWhole && seconds > 0 ? seconds : null;
}
