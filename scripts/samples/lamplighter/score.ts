import type { Score } from "../music.ts";

/** A waltz for a music box. It falters where the moon is dark, and comes home when it shines. */
export const SCORE: Score = {
  beatSec: 0.5,
  beats: 54,
  parts: [
    // He comes with his ladder, and lights a lamp.
    {
      instrument: "musicBox",
      from: 0,
      loud: 0.42,
      side: 0.1,
      notes: "A5:2 C6:1 G5:2 C6:1 F5:1 A5:1 D6:1 C6:1 Bb5:0.5 A5:0.5 G5:1",
    },
    {
      instrument: "musicBox",
      from: 0,
      loud: 0.16,
      side: -0.35,
      notes: "-:1 A4+C5:1 A4+C5:1 -:1 G4+C5:1 G4+C5:1 -:1 F4+A4:1 F4+A4:1 -:1 E4+Bb4:1 E4+Bb4:1",
    },
    { instrument: "bass", from: 0, loud: 0.4, notes: "F3:3 E3:3 D3:3 C3:3" },
    // The sky is dark.
    {
      instrument: "strings",
      from: 12,
      loud: 0.14,
      side: -0.2,
      notes: "Bb2+F3+Db4+Ab4:6 C3+G3+Bb3+F4:3 C3+G3+Bb3+E4:3",
    },
    { instrument: "musicBox", from: 12, loud: 0.26, side: 0.3, notes: "F6:3 Db6:3" },
    {
      instrument: "musicBox",
      from: 18,
      loud: 0.4,
      notes: "F5:0.5 E5:0.5 G5:2 F5:0.5 E5:0.5 Bb5:2",
    },
    // Up, rung by rung.
    {
      instrument: "musicBox",
      from: 24,
      loud: 0.34,
      side: 0.1,
      notes:
        "F4:0.5 G4:0.5 A4:0.5 Bb4:0.5 C5:0.5 D5:0.5 E5:0.5 F5:0.5 G5:0.5 A5:0.5 Bb5:0.5 B5:0.5",
    },
    { instrument: "bass", from: 24, loud: 0.4, notes: "F3:1 -:1 A3:1 Bb3:1 -:1 G3:1" },
    // A spark, and it catches.
    { instrument: "strings", from: 30, loud: 0.17, notes: "C3+G3+Bb3+E4+C5:5.5" },
    {
      instrument: "musicBox",
      from: 30,
      loud: 0.17,
      side: 0.3,
      notes:
        "C6:0.25 D6:0.25 C6:0.25 D6:0.25 C6:0.25 D6:0.25 C6:0.25 D6:0.25 C6:0.25 D6:0.25 C6:0.25 D6:0.25 E6:0.25 F6:0.25 E6:0.25 F6:0.25 E6:0.25 F6:0.25 E6:0.25 F6:0.25 G6:0.5",
    },
    // The whole sky.
    {
      instrument: "musicBox",
      from: 36,
      loud: 0.46,
      side: 0.1,
      notes: "A5+F6:2 C6:1 D6+F6:2 E6:0.5 D6:0.5 C6+A5:3",
    },
    {
      instrument: "strings",
      from: 36,
      loud: 0.18,
      side: -0.1,
      notes: "F3+C4+A4+C5:3 D3+A3+F4+D5:3 Bb2+F3+D4+A4+C5:2.4",
    },
    { instrument: "bass", from: 36, loud: 0.46, notes: "F2:3 D3:3 Bb2:3" },
    {
      instrument: "musicBox",
      from: 36,
      loud: 0.16,
      side: -0.35,
      notes: "-:1 A4+C5:1 A4+C5:1 -:1 A4+D5:1 A4+D5:1 -:1 D5+F5:1 D5+F5:1",
    },
    // And in the morning?
    { instrument: "reed", from: 46, loud: 0.2, side: -0.1, notes: "F4:0.5 E4:0.5 G4:1.6" },
    { instrument: "musicBox", from: 49, loud: 0.36, notes: "F5:0.5 E5:0.5 Bb5:1" },
    { instrument: "bass", from: 45, loud: 0.42, notes: "C3:3 C3:3 F2:1" },
    { instrument: "musicBox", from: 51, loud: 0.3, side: 0.2, notes: "F6:1" },
  ],
};
