/*
 * Draws the raccoon and the bear, with their paws and a few small things, as SVG strings around
 * zero. A scene picks a mood and puts the parts in place. Heads, bodies and paws are separate
 * functions, since a counter may have to be painted between a body and the paws that lie on it.
 * Symmetrical parts are written for one side and mirrored; eyes are not, as both must look the
 * same way. The bear's head is shared by the sitting and the sleeping bear, and one hat fits them
 * all.
 */
import { at, blur, mirrored, type Paints, repeat } from "../drawing.ts";

/** Who is in the diner. Faces look at us, their middle at zero; whoever sits has the counter's edge there. */

const FUR = "#8b7672";
/**
 * For ears, body, forehead stripe and tired eyelids, so that a lid stands out from the mask around
 * it.
 */
const FUR_DARK = "#5a4648";
/**
 * The paws have this colour too.
 */
const MASK = "#231920";
/**
 * Muzzle and brows, and also the line of a closed eye, which lies on the dark mask and would be
 * lost there in a dark colour.
 */
const PALE = "#f6e9d4";
/**
 * Noses, mouths and pupils of both animals.
 */
const INK = "#17101a";

/**
 * Everything may be left out: the raccoon then looks straight ahead with open eyes, without a
 * mouth or a hat.
 */
export interface Mood {
  /**
   * Shut and glad eyes are single lines without pupils, so looks has no effect on them. Tired is
   * an open eye with a lid over it.
   */
  eyes?: "open" | "tired" | "wide" | "shut" | "glad";
  /** Where the pupils go, from -1 to 1. */
  looks?: [x: number, y: number];
  mouth?: "none" | "smile" | "open" | "flat";
  hat?: boolean;
}

/**
 * The side is painted first and its mirror image after it. Only for what is truly symmetrical.
 */
const both = (side: string): string => side + mirrored(side);

/**
 * One eye, with side as 1 or -1. It is drawn twice instead of mirrored, because a mirrored pupil
 * would move the other way and make him squint, and the glint would change sides as well.
 */
function eye({ eyes = "open", looks: [x, y] = [0, 0] }: Mood, side: 1 | -1): string {
  const cx = side * 17;
  if (eyes === "shut" || eyes === "glad") {
    // How far the curve's control point lies from the line's ends at -3. Up 7 gives the arch of a
    // laughing eye, down 5 the hanging line of a sleeping one.
    const bend = eyes === "glad" ? -7 : 5;
    return `<path d="M${cx - 7}-3Q${cx} ${-3 + bend} ${cx + 7}-3" fill="none" stroke="${PALE}" stroke-width="2.6" stroke-linecap="round"/>`;
  }
  // A wide eye grows more than its pupil does, so more white shows: 4 around the pupil instead of
  // 2.6.
  const r = eyes === "wide" ? 8.6 : 6.6;
  const pupil = eyes === "wide" ? 4.6 : 4;
  // The pupil can move by r - pupil, so a look of 1, 0 takes it 2.6 aside in an open eye, where it
  // just touches the edge. That holds for one direction at a time; for a slanted look, about 0.7
  // each way reaches the same edge. The glint moves along, always up and to the right of the
  // pupil's middle.
  const ball = `<circle cx="${cx}" cy="-4" r="${r}" fill="#fffaf0"/><circle cx="${cx + x * (r - pupil)}" cy="${-4 + y * (r - pupil)}" r="${pupil}" fill="${INK}"/><circle cx="${cx + x * (r - pupil) + 1.5}" cy="${-5.6 + y * (r - pupil)}" r="1.3" fill="#fff"/>`;
  // A half circle with a radius of 8 over an eye of 6.6, so it covers the upper half with some to
  // spare. Its lower edge sags slightly.
  const lid = `<path d="M${cx - 8}-4A8 8 0 0 1 ${cx + 8}-4Q${cx}-1.500 ${cx - 8}-4Z" fill="${FUR_DARK}"/>`;
  return eyes === "tired" ? ball + lid : ball;
}

/**
 * All are placed for the raccoon's muzzle, which ends at 30. None is an empty string, so the head
 * can add whatever it finds here without a test.
 */
const MOUTHS = {
  none: "",
  smile: `<path d="M-8 17Q-4 21.500 0 17 4 21.500 8 17" fill="none" stroke="${INK}" stroke-width="2" stroke-linecap="round"/>`,
  flat: `<path d="M-5 19H5" stroke="${INK}" stroke-width="2" stroke-linecap="round"/>`,
  open: `<path d="M-6 17Q0 15 6 17 6 26 0 26-6 26-6 17Z" fill="#5c1f2b"/><path d="M-3.500 23.500Q0 20.500 3.500 23.500 2 26 0 26-2 26-3.500 23.500Z" fill="#e8828c"/>`,
};

/**
 * Drawn to fit the raccoon's head, whose top is at -37: the band goes from -34 to -26 and covers
 * the forehead. Another head has to move and scale it.
 */
const HAT = `<path d="M-21-33C-36-45-27-64-11-59-5-74 19-72 20-57 36-60 40-42 23-33Z" fill="#fff6e4"/><path d="M4-33C14-40 24-48 20-57 36-60 40-42 23-33Z" fill="#e3c9a4" opacity=".6"/><path d="M-21-34H23L22-26H-20Z" fill="#f0dcbc"/>`;

/**
 * The order builds the face: ears first, so that the head hides where they begin, then fur, pale
 * patches, and the mask over these. Stripe and muzzle cover the seam in the middle. Eyes have to
 * follow the mask, and the hat comes last because its band lies over the forehead.
 */
export const raccoonHead = (mood: Mood = {}): string =>
  both(
    `<path d="M14-30C14-46 26-52 35-46 41-40 38-24 30-17Z" fill="${FUR_DARK}"/><path d="M21-31C22-40 28-43 32-40 35-36 33-28 29-24Z" fill="#c79a8e"/>`,
  ) +
  `<path d="M0-37C20-37 34-26 38-11L47-2 41 2 46 11 37 12C31 25 16 32 0 32-16 32-31 25-37 12L-46 11-41 2-47-2-38-11C-34-26-20-37 0-37Z" fill="${FUR}"/>` +
  both(
    `<path d="M2-12C14-24 30-22 37-11L46-2 40 2 44 9C34 13 18 12 9 3Z" fill="${PALE}"/><path d="M4-7C14-17 29-15 36-4 36 6 22 11 11 6 7 4 5 0 4-7Z" fill="${MASK}"/>`,
  ) +
  `<path d="M-7-36.500H7L4-10H-4Z" fill="${FUR_DARK}" opacity=".75"/><path d="M0-4C8-4 15 6 17 14 15 25 8 30 0 30-8 30-15 25-17 14-15 6-8-4 0-4Z" fill="${PALE}"/>` +
  `<path d="M-6.500 7.500Q0 3.500 6.500 7.500 6 14 0 14.500-6 14-6.500 7.500Z" fill="${INK}"/><ellipse cx="-1.500" cy="8" rx="2" ry="1.100" fill="#fff" opacity=".5"/>` +
  eye(mood, -1) +
  eye(mood, 1) +
  MOUTHS[mood.mouth ?? "none"] +
  (mood.hat ? HAT : "");

/** An arm from the shoulder to the paw, by way of the elbow. */
export const arm = (path: string, paw: [x: number, y: number]): string =>
  `<path d="${path}" fill="none" stroke="${FUR}" stroke-width="15" stroke-linecap="round" stroke-linejoin="round"/>${pawAt(...paw)}`;

/**
 * Can be used without an arm, for a paw that shows above an edge. An arm doesn't work out where
 * its path ends, so the caller gives the paw the same point as the path's last one.
 */
export const pawAt = (x: number, y: number, turn = 0): string =>
  at(
    x,
    y,
    `<path d="M-8 3C-9-6-6-9-4-8-3-12 0-12 1-9 3-12 6-11 6-7 9-8 10-2 8 4 6 9-6 9-8 3Z" fill="${MASK}"/>`,
    1,
    turn,
  );

/** Head and chest, in an apron. */
export const raccoon = (mood: Mood = {}, tilt = 0): string =>
  `<path d="M-44 110C-46 60-34 34-14 28H14C34 34 46 60 44 110Z" fill="${FUR_DARK}"/><path d="M-22 110L-17 44Q0 52 17 44L22 110Z" fill="#f2dfc0"/><path d="M-17 44L-12 28M17 44L12 28" stroke="#f2dfc0" stroke-width="4"/>` +
  at(0, 0, raccoonHead(mood), 1, tilt);

/**
 * Head and paws; the ears and the body are darker, so the head stands out from the shoulders.
 */
const BEAR = "#5b3a2e";
/**
 * Ears, body, the lines between the toes, and the limbs of the sleeping bear.
 */
const BEAR_DARK = "#3a231f";
/**
 * The inside of the ears and the chest.
 */
const BEAR_LIGHT = "#8a5b44";

/**
 * Like the raccoon's mood but smaller. The head fills in what is left out: open eyes, a straight
 * look, no mouth.
 */
export interface BearMood {
  eyes?: "open" | "shut" | "glad";
  /**
   * Moves only the glint, since the bear's eyes are dark all over. It counts only while they are
   * open.
   */
  looks?: [x: number, y: number];
  /**
   * Shy is a short line that bends the other way from a smile.
   */
  mouth?: "none" | "smile" | "shy";
}

/**
 * The glint starts 2 to the right and 2.5 above the middle of each eye, and a look of 1 moves it 2
 * more. At 1, 0 it is 4.7 from the middle, and with its own radius of 2.4 it stays inside the
 * eye's 7.5. Closed eyes are lines from -11: glad ones bend up towards -20, shut ones down towards
 * -4. The line below the nose ends at 30, where the smile takes over.
 */
const bearHead = ({ eyes = "open", looks: [x, y] = [0, 0], mouth = "none" }: BearMood) =>
  both(
    `<circle cx="50" cy="-46" r="21" fill="${BEAR_DARK}"/><circle cx="49" cy="-43" r="12" fill="${BEAR_LIGHT}"/>`,
  ) +
  `<path d="M0-68C42-68 70-40 72-6 74 34 44 56 0 56-44 56-74 34-72-6-70-40-42-68 0-68Z" fill="${BEAR}"/>` +
  `<path d="M-40-54C-20-66 20-66 40-54 20-60-20-60-40-54Z" fill="#ffc98a" opacity=".35" ${blur(2)}/>` +
  `<path d="M0 0C22 0 36 14 36 28 36 44 20 52 0 52-20 52-36 44-36 28-36 14-22 0 0 0Z" fill="#c89a74"/>` +
  `<path d="M-13 9Q0 2 13 9 12 21 0 22-12 21-13 9Z" fill="${INK}"/><ellipse cx="-4" cy="10" rx="4" ry="2" fill="#fff" opacity=".45"/><path d="M0 22V30" stroke="${INK}" stroke-width="2.500"/>` +
  {
    none: "",
    smile: `<path d="M-15 30Q-8 39 0 31 8 39 15 30" fill="none" stroke="${INK}" stroke-width="3" stroke-linecap="round"/>`,
    shy: `<path d="M-9 36Q0 30 9 36" fill="none" stroke="${INK}" stroke-width="3" stroke-linecap="round"/>`,
  }[mouth] +
  both(`<ellipse cx="47" cy="14" rx="11" ry="6" fill="#d9705a" opacity=".35" ${blur(2)}/>`) +
  [-1, 1]
    .map((side) =>
      eyes === "open"
        ? `<circle cx="${side * 27}" cy="-12" r="7.500" fill="${INK}"/><circle cx="${side * 27 + 2 + x * 2}" cy="${-14.5 + y * 2}" r="2.400" fill="#fff"/>`
        : `<path d="M${side * 27 - 9}-11Q${side * 27} ${eyes === "glad" ? -20 : -4} ${side * 27 + 9}-11" fill="none" stroke="${INK}" stroke-width="3.600" stroke-linecap="round"/>`,
    )
    .join("");

/** As he sits at the counter, wet or with a towel around his shoulders. */
export const bear = (mood: BearMood, towel = false): string =>
  `<path d="M-150 130C-150 60-96 26-40 24H40C96 26 150 60 150 130V170H-150Z" fill="${BEAR_DARK}"/><path d="M-62 170C-62 96-34 62 0 62 34 62 62 96 62 170Z" fill="${BEAR_LIGHT}" opacity=".7"/>` +
  (towel
    ? `<path d="M-120 66C-70 26 70 26 120 66L132 112C70 66-70 66-132 112Z" fill="#e9f3ee"/><path d="M-112 76C-64 38 64 38 112 76M-122 94C-66 52 66 52 122 94" fill="none" stroke="#4fb5aa" stroke-width="5"/>`
    : "") +
  bearHead(mood);

/** A paw that lies on the counter. */
export const paw = (): string =>
  `<path d="M-38 24C-46-10-24-30 2-30 26-30 44-10 38 24 22 32-22 32-38 24Z" fill="${BEAR}"/><path d="M-14 26V8M2 27V8M18 26V8" stroke="${BEAR_DARK}" stroke-width="3" stroke-linecap="round"/>${[-25, -6, 10, 27].map((x) => `<path d="M${x - 4} 24Q${x} 38 ${x + 4} 24Z" fill="#f3e3c6"/>`).join("")}`;

/**
 * Seen at a slant, hence the ellipses. The darker one lies 3 lower and gives the coin its
 * thickness. The sparkle comes last and sits off the middle, on the upper right edge.
 */
export const coin = (paints: Paints): string =>
  `<circle r="30" fill="${paints.glow("#ffe9a0")}"/><ellipse cy="3" rx="14" ry="9" fill="#a8651c"/><ellipse rx="14" ry="9" fill="#ffd34d"/><ellipse rx="9" ry="5.500" fill="none" stroke="#c98a22" stroke-width="1.800"/><path d="M10-22L12-14 20-12 12-10 10-2 8-10 0-12 8-14Z" fill="#fffbe6"/>`;

/** Curled up on the ground, his head at the left. */
export const sleepingBear = (paints: Paints): string =>
  `<path d="M-120 0C-140-60-90-120 10-122 110-122 172-70 176-14 176-4 170 0 160 0Z" fill="${paints.down("#7a4f3c", BEAR, BEAR_DARK)}"/>` +
  `<path d="M-60-96C10-136 110-126 150-66L128-22C80-70 10-74-40-44Z" fill="#e9f3ee"/><path d="M-50-82C20-118 104-106 142-54M-44-60C14-92 90-84 132-36" fill="none" stroke="#4fb5aa" stroke-width="5"/>` +
  `<ellipse cx="150" cy="-16" rx="34" ry="18" fill="${BEAR_DARK}"/><ellipse cx="-120" cy="-8" rx="44" ry="15" fill="${BEAR_DARK}"/>` +
  at(-108, -50, bearHead({ eyes: "shut", mouth: "smile" }), 0.86, -8) +
  at(-122, -64, HAT, 1.5, -10);

/**
 * A paw in shadow: almost black, with a pink line along its top edge as if lit by neon. The four
 * claws are 14 apart and come last, over the paw. Their curve aims at 40 but turns halfway, so the
 * tips end at 30.
 */
export const bigPaw = (): string =>
  `<path d="M-34 22C-42-16-20-30 0-30 20-30 42-16 34 22 20 30-20 30-34 22Z" fill="#2a1a24"/><path d="M-34 0C-30-22-14-29 0-29 14-29 30-22 34 0" fill="none" stroke="#ff8aa8" stroke-width="2.500" opacity=".6"/>${[-21, -7, 7, 21].map((x) => `<path d="M${x - 4} 20Q${x} 40 ${x + 4} 20Z" fill="#f3e3c6"/>`).join("")}`;

/** Against the night, lit from below, with eyes that shine. */
export const bearShadow = (paints: Paints): string =>
  `<path d="M-170 150C-170 60-100 22-44 20H44C100 22 170 60 170 150Z" fill="#1a1020"/>` +
  both(`<circle cx="50" cy="-46" r="21" fill="#1a1020"/>`) +
  `<path d="M0-68C42-68 70-40 72-6 74 34 44 56 0 56-44 56-74 34-72-6-70-40-42-68 0-68Z" fill="${paints.down("#1a1020", "#2a1826", "#5b3036")}"/>` +
  `<path d="M0 4C22 4 34 16 34 28 34 42 20 50 0 50-20 50-34 42-34 28-34 16-22 4 0 4Z" fill="#7a4640"/><path d="M-13 13Q0 6 13 13 12 24 0 25-12 24-13 13Z" fill="#120a14"/>` +
  [-26, 26]
    .map(
      (x) =>
        `<circle cx="${x}" cy="-12" r="34" fill="${paints.glow("#ffe7a8")}"/><circle cx="${x}" cy="-12" r="10" fill="#fff6d8"/><circle cx="${x}" cy="-9" r="3.600" fill="${INK}"/>`,
    )
    .join("");

/** A cup of cocoa, standing at zero. */
export const cup = (steam = true): string =>
  `<path d="M-13-20H13C13-6 10 0 6 0H-6C-10 0-13-6-13-20Z" fill="#fff4df"/><path d="M3-20H13C13-6 10 0 6 0H1C5-6 4-14 3-20Z" fill="#d9b68f" opacity=".6"/><path d="M12-16C21-18 21-5 10-6" fill="none" stroke="#f0dcbc" stroke-width="3.500"/><ellipse cy="-20" rx="13" ry="2.600" fill="#6b3324"/>` +
  (steam
    ? `<g fill="none" stroke="#fff" stroke-width="2.500" stroke-linecap="round" opacity=".55" ${blur(1)}>${repeat(2, (n) => `<path d="M${n * 8 - 4}-26C${n * 8 - 10}-34 ${n * 8 + 3}-38 ${n * 8 - 3}-48"/>`)}</g>`
    : "");

/** From behind, with what shows above the counter. */
export const raccoonBack = (hat = false): string =>
  both(`<path d="M14-30C14-46 26-52 35-46 41-40 38-24 30-17Z" fill="#2c2026"/>`) +
  `<path d="M0-37C20-37 34-26 38-11L47-2 41 2 46 11 37 12V60H-37V12L-46 11-41 2-47-2-38-11C-34-26-20-37 0-37Z" fill="#3d2f33"/>` +
  `<path d="M-37-14C-32-27-18-35 0-35 18-35 32-27 37-14" fill="none" stroke="#ffc98a" stroke-width="2.500" opacity=".7"/>` +
  (hat ? HAT : "");
