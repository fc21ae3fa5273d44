import { lettersAt, viewOf } from "./bytes.ts";

/** What the header of a WAV file tells of its sound. */

export interface WavHeader {
  durationSec: number;
  /** Written while its length was not known yet: the sound ends where the file does. */
  isStreamed: boolean;
}

/** How much of a file is read to find its header. */
export const WAV_HEAD = 64 * 1024;
/** In place of a length, programs that stream write 0, or a size at the end of what fits there. */
const NO_LENGTH = 0x7fff_f000;

/** Null for what is no WAV file, or begins with something longer than `WAV_HEAD`. */
export function readWavHeader(head: Uint8Array, fileSize: number): WavHeader | null {
  const typeAt = (offset: number) => lettersAt(head, offset, 4);
  if (typeAt(0) !== "RIFF" || typeAt(8) !== "WAVE") return null;
  const view = viewOf(head);
  let bytesPerSec = 0;
  for (let offset = 12; offset + 8 <= head.length; ) {
    const type = typeAt(offset);
    const length = view.getUint32(offset + 4, true);
    const body = offset + 8;
    if (type === "fmt " && body + 12 <= head.length) bytesPerSec = view.getUint32(body + 8, true);
    if (type === "data") {
      const isStreamed = length === 0 || length >= NO_LENGTH;
      const there = fileSize - body;
      const durationSec = (isStreamed ? there : Math.min(length, there)) / bytesPerSec;
      return bytesPerSec > 0 ? { durationSec, isStreamed } : null;
    }
    offset = body + length + (length % 2);
  }
  return null;
}
