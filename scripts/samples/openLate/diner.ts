/*
 * Draws the diner from three sides: the whole house from the street, the room as guests see it,
 * and the view out from behind the counter. The house is drawn around its own zero, to be placed
 * and scaled by the caller, while the two walls fill a picture of 640 by 360 and belong at the
 * very back. Figures go between the layers: the house takes them as a string and clips them to its
 * windows, and the wall and counter pieces are separate so that somebody can stand between them.
 * The clock's hands are made apart from its face and passed in.
 */
import { at, blur, type Paints, repeat } from "../drawing.ts";

/** The diner from outside, 448 wide, with the middle of its floor at zero. */
export const diner = (
  paints: Paints,
  { inside = "", open = true }: { inside?: string; open?: boolean } = {},
): string => {
  // Open or closed changes colours only, apart from the neon, so both versions have the same
  // outline. The room is the backmost layer of the windows. What is passed as inside comes over it
  // in the house's own coordinates, shows between -200 and 200 across and -122 and -42 down, and
  // is then covered from -50 by the counter and by the window bars.
  const room = open
    ? paints.down("#ffe6ae", "#f9b264", "#cf6f41")
    : paints.down("#3b3346", "#55434f", "#6d4c4c");
  // A burning tube is drawn twice on the same path: a blurred line four times as wide, 16 for a
  // width of 4, and the sharp one over it. A tube that is off gets one dull line and ignores its
  // colour. The steam over the neon cup is left out altogether when the diner is closed.
  const neon = (path: string, colour: string, width: number) =>
    open
      ? `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width * 4}" opacity=".4" ${blur(4)}/><path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round"/>`
      : `<path d="${path}" fill="none" stroke="#6b5665" stroke-width="${width}" stroke-linecap="round"/>`;
  return (
    `<path d="M-224 0V-128C-224-146-212-156-194-156H194C212-156 224-146 224-128V0Z" fill="${paints.down("#35213d", "#24162b", "#170e1d")}"/>` +
    `<path d="M-200-122H200V-42H-200Z" fill="${room}"/>` +
    `<g stroke="#5a2c2a" stroke-width="2">${[-140, 0, 140].map((x) => `<path d="M${x}-122V-108"/><path d="M${x - 12}-98C${x - 10}-110 ${x + 10}-110 ${x + 12}-98Z" fill="${open ? "#7a2f35" : "#38262f"}"/>`).join("")}</g>` +
    `<clipPath id="panes"><path d="M-200-122H200V-42H-200Z"/></clipPath><g clip-path="url(#panes)">${inside}</g>` +
    `<path d="M-200-50H200V-36H-200Z" fill="${open ? "#7a2f35" : "#3a2630"}"/>` +
    `<path d="M-67-122V-42M67-122V-42M-200-122H200V-42H-200Z" fill="none" stroke="#160d1a" stroke-width="5"/>` +
    `<path d="M-196-118L-150-118-186-46H-196ZM-60-118H-30L-58-60Z" fill="#fff" opacity=".12"/>` +
    neon("M-216-24H216", "#ff5a86", 4) +
    neon("M-216-138C-214-146-208-149-196-149H196C208-149 214-146 216-138", "#6fe0d4", 3.4) +
    `<path d="M-50-156V-165H50V-156Z" fill="#160d1a"/>` +
    at(
      0,
      -165,
      neon(
        "M-24-42H20V-24C20-10 12-4-2-4-16-4-24-10-24-24ZM20-36C36-38 36-18 20-18",
        "#ff8aa8",
        5,
      ) + (open ? neon("M-12-54C-16-60-8-62-12-68M2-54C-2-60 6-62 2-68", "#ffd9c4", 3.2) : ""),
    )
  );
};

/** The wall behind the counter: shelves with cups, lamps, and a clock. */
export const backWall = (paints: Paints, clock: string): string =>
  `<rect width="640" height="360" fill="${paints.down("#8f3f36", "#c8683f", "#e08a4b")}"/>` +
  `<g fill="#000" opacity=".07">${repeat(16, (n) => `<rect x="${n * 40}" width="20" height="360"/>`)}</g>` +
  [92, 150]
    .map(
      (y, row) =>
        `<rect x="20" y="${y}" width="600" height="7" fill="#5b2726"/><rect x="20" y="${y + 7}" width="600" height="5" fill="#000" opacity=".2"/>` +
        repeat(13, (n) => {
          // Thirteen places, 46 apart, from 44 to 596.
          const x = 44 + n * 46;
          // Leaves room for the clock, which hangs at 320 with a radius of 44 and reaches below
          // the upper shelf. The places at 274, 320 and 366 stay empty; the lower shelf begins
          // deep enough to keep all of its own.
          if (row === 0 && x > 262 && x < 380) return "";
          // The shift of 3 for the second shelf keeps equal colours from standing above each
          // other.
          const colour = ["#f6e3c2", "#7fb8ad", "#e9b15c", "#f6e3c2"][(n + row * 3) % 4];
          // Now and then a taller jar with a lid replaces the cup: at n 4 and 9 on the upper
          // shelf, and at 3 and 8 on the lower. Both stand with their foot on the shelf's top
          // edge.
          return (n + row) % 5 === 4
            ? `<path d="M${x - 9} ${y}V${y - 26}H${x + 9}V${y}Z" fill="${colour}"/><path d="M${x - 7} ${y - 26}V${y - 31}H${x + 7}V${y - 26}Z" fill="#5b2726"/>`
            : `<path d="M${x - 11} ${y - 17}H${x + 9}C${x + 9} ${y - 5} ${x + 6} ${y} ${x + 3} ${y}H${x - 5}C${x - 8} ${y} ${x - 11} ${y - 5} ${x - 11} ${y - 17}Z" fill="${colour}"/>`;
        }),
    )
    .join("") +
  at(
    320,
    60,
    `<circle r="44" fill="#5b2726"/><circle r="37" fill="#fff2d6"/>${repeat(12, (n) => `<path d="M0-32V-27" stroke="#5b2726" stroke-width="${n % 3 ? 2 : 4}" transform="rotate(${n * 30})"/>`)}${clock}<circle r="3.500" fill="#ff5a86"/>`,
  );

/** Clock hands. */
export const time = (hour: number, minute: number): string =>
  `<path d="M0 5V-17" stroke="#2a1418" stroke-width="5" stroke-linecap="round" transform="rotate(${hour * 30 + minute / 2})"/><path d="M0 6V-27" stroke="#2a1418" stroke-width="3" stroke-linecap="round" transform="rotate(${minute * 6})"/>`;

/**
 * The shade's lower edge is 4 below y. The cord goes up 200 from y, so it reaches the top of the
 * picture only while y is at most 200. The glow comes first and stays behind the shade, but it
 * lies over whatever was drawn before the lamp.
 */
export const lamp = (paints: Paints, x: number, y: number): string =>
  at(
    x,
    y,
    `<circle cy="14" r="120" fill="${paints.glow("#ffdf9e")}" opacity=".75"/><path d="M0-200V-24" stroke="#2a1418" stroke-width="3"/><path d="M-30 4C-28-16-14-24 0-24 14-24 28-16 30 4Z" fill="#7a2f35"/><path d="M-30 4C-28-16-14-24 0-24-8-20-16-10-17 4Z" fill="#a5474a"/><ellipse cy="4" rx="30" ry="4" fill="#fff3cf"/>`,
  );

/**
 * Fills the picture from y down to its lower edge at 360, so y has to be less than that. For the
 * pink line to be seen as well, 40 below the edge, y must stay under 320. With y at 250 the front
 * is 110 high. Whoever stands behind the counter has to be drawn before it.
 */
export const counter = (paints: Paints, y: number): string =>
  `<rect y="${y}" width="640" height="${360 - y}" fill="${paints.down("#a23c40", "#6d2530", "#3d1520")}"/><rect y="${y}" width="640" height="13" fill="#ffe3b5"/><rect y="${y + 13}" width="640" height="6" fill="#000" opacity=".3"/><path d="M0 ${y + 40}H640" stroke="#ff8aa8" stroke-width="3" opacity=".7"/>`;

/**
 * The seat lies around y and the post goes 120 down, so from a y of 240 the foot is at or below
 * the picture's edge. The seat is painted after the post and hides its upper end.
 */
export const stool = (paints: Paints, x: number, y: number): string =>
  at(
    x,
    y,
    `<path d="M-5 0H5V120H-5Z" fill="#8c8794"/><path d="M-5 0H-1V120H-5Z" fill="#d5d0da"/><path d="M-46-12C-46-22 46-22 46-12V0C46 9-46 9-46 0Z" fill="${paints.across("#4fb5aa", "#2b7d7a", "#154a4e")}"/><ellipse cy="-13" rx="46" ry="9" fill="#7fd6cb"/>`,
  );

/** What is seen of the street from behind the counter: the large windows, and the night in them. */
export const street = (paints: Paints): string =>
  `<rect width="640" height="360" fill="${paints.down("#7a3430", "#a24f38", "#c06c42")}"/>` +
  [18, 224, 430]
    .map(
      (x) =>
        `<rect x="${x}" y="46" width="192" height="196" rx="6" fill="${paints.down("#12102a", "#2b1f48", "#55305a")}"/><g stroke="#dfe6ff" stroke-width="1.200" opacity=".35">${repeat(14, (n) => `<path d="M${x + 16 + ((n * 53) % 170)} ${60 + ((n * 71) % 150)}l-5 18"/>`)}</g><path d="M${x + 30} 46H${x + 70}L${x + 20} 242H${x}V170Z" fill="#fff" opacity=".06"/><rect x="${x}" y="46" width="192" height="196" rx="6" fill="none" stroke="#3d1520" stroke-width="7"/>`,
    )
    .join("");

/** The counter from the side of those who work there. */
export const counterTop = (paints: Paints, y: number): string =>
  `<rect y="${y - 12}" width="640" height="34" fill="${paints.down("#ffeccb", "#eebf86")}"/><rect y="${y + 22}" width="640" height="8" fill="#8e3a34"/><rect y="${y + 30}" width="640" height="${360 - y}" fill="${paints.down("#54202a", "#2b1019")}"/>`;
