import type { PlanBeat } from "../records.ts";

/** What a film's target length asks of its plan and its shots. Pairs are the least and the most. */
export interface FilmTemplate {
  creditsSec: number;
  storySec: number;
  label: string;
  scenes: readonly [number, number];
  speaking: number;
  places: readonly [number, number];
  averageShotSec: number;
  shots: number;
  /** The largest share of the runtime that may be spoken. */
  spokenShare: number;
  musicCues: readonly [number, number];
  beats: string;
}

interface Band extends Omit<FilmTemplate, "creditsSec" | "storySec" | "shots" | "beats"> {
  beats: (storySec: number) => string;
}

const fiveMovements = (storySec: number): string =>
  [
    "The hook, 0–8%: a moving image that asks a question, with the protagonist on screen within the first two shots.",
    `Want and obstacle, 8–25%: what the protagonist wants and what stands in the way, with the inciting incident at about ${Math.round(storySec * 0.17)} seconds.`,
    "Escalation, 25–62%: two attempts, the second at a higher price than the first, while pressure rises and shots grow shorter.",
    "The turn, 62–83%: planted in the first quarter, with 2 seconds of silence just before it and its key line said on a face.",
    "The button, 83–100%: the consequence, and a last image that answers the first.",
  ].join(" ");

const SEVEN_MOVEMENTS = [
  "The opening image, 0–3%: the world and its lack, in one picture.",
  "The setup, 3–25%: every principal character is introduced, and the inciting incident comes at 10–20%.",
  "The lock-in, at 25%: the protagonist takes a step that cannot be taken back.",
  "The complication, 25–50%: the first plan costs more than it brings, up to a midpoint reversal at 50% that changes what the story is about.",
  "The development, 50–75%: what worked stops working and allies fall away, down to the worst moment at 75%.",
  "The climax, 75–95%: it starts out of a silence, cuts fastest early on and holds its shots longer toward its end.",
  "The final image, 95–100%: it answers the opening image and shows what has changed.",
].join(" ");

/** The kinds of film, each with the longest target that it takes. */
const BANDS: readonly (readonly [upToSec: number, band: Band])[] = [
  [
    210,
    {
      label: "a short short: one situation, one turn",
      scenes: [1, 2],
      speaking: 2,
      places: [1, 2],
      averageShotSec: 4.1,
      spokenShare: 0.2,
      musicCues: [0, 1],
      beats: fiveMovements,
    },
  ],
  [
    420,
    {
      label: "a five-minute short",
      scenes: [4, 6],
      speaking: 3,
      places: [2, 3],
      averageShotSec: 3.9,
      spokenShare: 0.3,
      musicCues: [2, 3],
      beats: () => SEVEN_MOVEMENTS,
    },
  ],
  [
    720,
    {
      label: "a ten-minute short",
      scenes: [8, 12],
      speaking: 4,
      places: [3, 5],
      averageShotSec: 4.1,
      spokenShare: 0.4,
      musicCues: [3, 5],
      beats: () => SEVEN_MOVEMENTS,
    },
  ],
];

const LONGEST: Band = {
  label: "a fifteen-minute short",
  scenes: [12, 18],
  speaking: 5,
  places: [4, 6],
  averageShotSec: 4.3,
  spokenShare: 0.4,
  musicCues: [4, 7],
  beats: () =>
    `${SEVEN_MOVEMENTS} There is at most one B-story, which mirrors the theme and is resolved by the climax.`,
};

export function filmTemplate(targetSec: number): FilmTemplate {
  const band = BANDS.find(([upToSec]) => targetSec <= upToSec)?.[1] ?? LONGEST;
  const creditsSec = targetSec <= 150 ? 8 : Math.round(targetSec * 0.04);
  const storySec = Math.max(30, targetSec - creditsSec);
  return {
    ...band,
    creditsSec,
    storySec,
    shots: Math.round(storySec / band.averageShotSec),
    beats: band.beats(storySec),
  };
}

/**
 * Gives every scene seconds in proportion to what the plan asked, so that they sum to the story's length.
 * Each keeps at least `least` seconds where the story is long enough for that.
 */
export function fitScenes(plan: PlanBeat[], storySec: number, least = 1): PlanBeat[] {
  const asked = plan.map((beat) => beat.seconds ?? 0);
  const total = asked.reduce((sum, seconds) => sum + seconds, 0);
  const timed = asked.length > 0 && asked.every((seconds) => seconds > 0);
  if (!timed || Math.abs(total - storySec) < 1e-9) return plan.map((beat) => ({ ...beat }));

  const crowded = plan.length * least > storySec;
  const perSecond = crowded || !Number.isInteger(storySec) ? 10 : 1;
  const units = Math.round(storySec * perSecond);
  const floor = crowded ? 1 : least * perSecond;
  const fitted = apportioned(
    asked.map((seconds) => (seconds * units) / total),
    units,
    floor,
  );
  return plan.map((beat, i) => ({ ...beat, seconds: (fitted[i] ?? floor) / perSecond }));
}

/** Whole units for exact shares: what rounding down leaves goes to the largest fractions, first come first. */
function apportioned(shares: number[], units: number, floor: number): number[] {
  const whole = shares.map((share) => Math.max(floor, Math.floor(share)));
  let left = units - whole.reduce((sum, part) => sum + part, 0);
  const byFraction = shares
    .map((share, at) => ({ at, fraction: share % 1 }))
    .sort((a, b) => b.fraction - a.fraction);
  for (const { at } of byFraction) {
    if (left <= 0) break;
    whole[at] = (whole[at] ?? 0) + 1;
    left--;
  }
  for (; left < 0; left++) {
    const longest = Math.max(...whole);
    if (longest <= floor) break;
    whole[whole.indexOf(longest)] = longest - 1;
  }
  return whole;
}
