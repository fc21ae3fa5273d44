import type { GiveWay, SoundEntry } from "../renderSpec.ts";
import { placedSec } from "./sound.ts";

/** How loud a sound of the cut is at each moment, from 0 to 1 of its gain. */

/** What is left of the music at a movie second: it falls before each span, and rises after it. */
export function givingWay(giveWay: GiveWay, movieSec: number): number {
  const low = 10 ** (-giveWay.db / 20);
  let level = 1;
  for (const [from, to] of giveWay.spans) {
    const falling = giveWay.attackSec > 0 ? (from - movieSec) / giveWay.attackSec : Infinity;
    const rising = giveWay.releaseSec > 0 ? (movieSec - to) / giveWay.releaseSec : Infinity;
    const away = movieSec < from ? falling : movieSec > to ? rising : 0;
    level = Math.min(level, low + (1 - low) * Math.min(1, away));
  }
  return level;
}

/** The level of an entry at a second after its start: its fades, and its way under lines. */
export function levelAt(entry: SoundEntry, sec: number): number {
  const fadedIn = entry.fadeInSec ? sec / entry.fadeInSec : 1;
  const fadedOut = entry.fadeOutSec ? (placedSec(entry) - sec) / entry.fadeOutSec : 1;
  const faded = Math.max(0, Math.min(1, fadedIn, fadedOut));
  return entry.giveWay ? faded * givingWay(entry.giveWay, entry.atSec + sec) : faded;
}
