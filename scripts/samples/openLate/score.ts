/*
 * Holds the music of one sample show as plain data: parts that each name an instrument, a starting
 * beat and a string of notes with their lengths in beats. At 0.75 seconds a beat, the 36 beats
 * last 27 seconds, the sum of the shots' seconds in show.ts. Parts start where pictures change: a
 * shot of 3 seconds takes 4 beats, so the third begins at beat 8, the fifth at 16 and the last at
 * 30. Change a shot's length and the later parts no longer meet their pictures.
 */
import type { Score } from "../music.ts";

/**
 * One beat, split long and short: 0.67 + 0.33 = 1. With the dash of one beat before it, it fills
 * two, so the brush pattern of the opening is 4 beats long and its repeat ends at beat 8. The
 * space at the end matters: `repeat(2)` joins the copies with nothing between them.
 */
const swing = "G5:0.67 G5:0.33 ";

/** Slow swing for an empty diner, a fright, and a lullaby. */
export const SCORE: Score = {
  beatSec: 0.75,
  beats: 36,
  parts: [
    {
      instrument: "brush",
      from: 0,
      loud: 0.34,
      side: 0.25,
      notes: `-:1 ${swing} -:1 ${swing}`.repeat(2),
    },
    // Nobody comes.
    {
      instrument: "vibraphone",
      from: 0,
      loud: 0.34,
      side: 0.1,
      notes: "D5:0.67 F5:0.33 A5:1 -:0.67 G5:0.33 F5:1 D5:0.67 C5:0.33 Bb4:1.67 -:0.33 A4:1",
    },
    {
      instrument: "vibraphone",
      from: 0,
      loud: 0.13,
      side: -0.35,
      notes: "Bb3+D4+A4:4 Bb3+D4+F4:4",
    },
    {
      instrument: "bass",
      from: 0,
      loud: 0.46,
      notes: "Bb2:1 D3:1 F3:1 A2:1 G2:1 Bb2:1 D3:1 F#2:1",
    },
    // Lights, far away.
    { instrument: "strings", from: 8, loud: 0.1, notes: "G3+Bb3+D4+F#4:4" },
    { instrument: "bass", from: 8, loud: 0.4, notes: "G2:2 G2:2" },
    { instrument: "vibraphone", from: 9, loud: 0.22, side: 0.3, notes: "D6:1.5 D6:1.5" },
    // A guest!
    {
      instrument: "vibraphone",
      from: 12,
      loud: 0.36,
      side: 0.1,
      notes: "C5:0.67 Eb5:0.33 G5:0.67 Bb5:0.33 A5:0.67 C6:0.33 Eb6:1",
    },
    { instrument: "bass", from: 12, loud: 0.46, notes: "C3:1 Eb3:1 F3:1 F2:1" },
    { instrument: "brush", from: 12, loud: 0.34, side: 0.25, notes: `-:1 ${swing} -:1 ${swing}` },
    // That guest.
    { instrument: "drum", from: 16, loud: 0.75, notes: "G2:2 G2:2" },
    { instrument: "strings", from: 16, loud: 0.24, notes: "G2+Db3+G3+E4:3.2" },
    { instrument: "bass", from: 16, loud: 0.5, notes: "G1:2 Db2:2" },
    // He is shy.
    { instrument: "reed", from: 20.5, loud: 0.24, notes: "D5:0.5 C5:0.5 A4:1 -:0.5 F4:0.9" },
    { instrument: "bass", from: 20, loud: 0.36, notes: "-:2 F2:2" },
    // Cocoa for everybody.
    {
      instrument: "vibraphone",
      from: 24,
      loud: 0.38,
      side: 0.1,
      notes: "D5:0.67 F5:0.33 A5:1 Bb5:0.67 A5:0.33 F5:1 G5:0.67 D5:0.33 F5:1",
    },
    {
      instrument: "strings",
      from: 24,
      loud: 0.15,
      side: -0.2,
      notes: "Bb3+D4+F4+A4:4 Eb3+Bb3+D4+G4:2",
    },
    { instrument: "bass", from: 24, loud: 0.48, notes: "Bb2:1 D3:1 F3:1 D3:1 Eb3:1 F2:1" },
    {
      instrument: "brush",
      from: 24,
      loud: 0.34,
      side: 0.25,
      notes: `-:1 ${swing} -:1 ${swing} -:1 ${swing}`,
    },
    // Good night.
    {
      instrument: "musicBox",
      from: 30,
      loud: 0.34,
      side: 0.1,
      notes: "F5:1 D5:0.5 C5:0.5 Bb4:1 F5:1 D6:2",
    },
    { instrument: "strings", from: 30, loud: 0.14, notes: "Bb2+F3+D4+G4:3 Bb2+F3+C4+D4:2" },
    { instrument: "bass", from: 30, loud: 0.4, notes: "Bb2:3 Bb2:3" },
  ],
};
