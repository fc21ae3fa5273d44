/*
 * Builds the pieces of the town as SVG strings: houses in rows, street lamps, moon, clouds and two
 * animals. Most pieces are drawn around their own zero, and the caller places them; rows and
 * clouds take their position themselves. Light is a matter of arguments, so the same lamp, moon or
 * house serves for dark and for lit scenes. Within a piece the order of the shapes matters, with
 * glows first and outlines last.
 */
import { at, blur, type Paints, repeat, scatter } from "../drawing.ts";

/** The town and its sky. */

interface House {
  /**
   * The left edge of the wall. The roof's shadow sticks out 5 further on both sides.
   */
  x: number;
  /**
   * Decides how many windows stand side by side, one for each full 26 and at least one.
   */
  width: number;
  /**
   * From the base to the ridge, with the roof included.
   */
  height: number;
  /** How much of its height is roof. */
  roof?: number;
  /**
   * Dark and lit differ in the colour and strength of the panes; none leaves the wall bare.
   */
  windows?: "dark" | "lit" | "none";
}

/**
 * Y grows downwards, so heights are taken away from the base. The chimney has the wall's colour
 * and comes after the roof's shadow.
 */
const house = (
  { x, width, height, roof = 0.32, windows = "dark" }: House,
  base: number,
  colour: string,
): string => {
  // Where wall and roof meet. With a base of 560, a height of 120 and a roof of 0.32, it is 560 -
  // 120 * 0.68 = 478.4.
  const eaves = base - height * (1 - roof);
  const columns = Math.max(1, Math.floor(width / 26));
  // One row for each full 40 of wall, and at least one. Rows are drawn 38 apart from 14 below the
  // eaves, so the last pane ends 38 * rows - 9 below them and stays above the base. A wall of 81.6
  // gets two.
  const rows = windows === "none" ? 0 : Math.max(1, Math.floor((base - eaves) / 40));
  const pane = windows === "lit" ? "#ffc978" : "#0d1530";
  return (
    `<path d="M${x} ${base}V${eaves}L${x + width / 2} ${base - height}L${x + width} ${eaves}V${base}Z" fill="${colour}"/><path d="M${x - 5} ${eaves + 4}L${x + width / 2} ${base - height - 4}L${x + width + 5} ${eaves + 4}L${x + width / 2} ${base - height + 6}Z" fill="#000" opacity=".25"/>` +
    `<path d="M${x + width * 0.7} ${base - height * 0.86}h9v${height * 0.2}h-9Z" fill="${colour}"/>` +
    repeat(rows * columns, (n) => {
      // The middle of the window's column, less half the pane's width of 10.
      const left = x + (width / columns) * ((n % columns) + 0.5) - 5;
      const top = eaves + 14 + Math.floor(n / columns) * 38;
      return `<path d="M${left} ${top + 15}V${top + 5}a5 5 0 0 1 10 0v10Z" fill="${pane}" opacity="${windows === "lit" ? 0.9 : 0.55}"/>`;
    })
  );
};

/** A row of houses, side by side, that stand on this line. */
export const row = (
  base: number,
  colour: string,
  { seed, height, windows }: { seed: number; height: number } & Pick<House, "windows">,
): string => {
  // Starts left of the picture, so that the first house is cut by the edge. Each house needs the
  // end of the one before it, so the map has to run in order. For scattered values from 0 to 1,
  // even ten houses of the least width, 48, reach -20 + 10 * 46 = 440, past the picture's 360.
  let x = -20;
  return scatter(10, seed)
    .map(({ x: wide, size }) => {
      const width = 48 + wide * 36;
      const drawn = house(
        { x, width, height: height * (0.7 + size * 0.6), ...(windows && { windows }) },
        base,
        colour,
      );
      // Neighbours overlap by 2, so no sky shows between them.
      x += width - 2;
      return drawn;
    })
    .join("");
};

/** 150 high, standing at zero. */
export const streetLamp = (paints: Paints, lit: boolean): string =>
  (lit
    ? `<circle cy="-128" r="110" fill="${paints.glow("#ffc873")}" opacity=".9"/><ellipse cy="2" rx="70" ry="12" fill="#ffc873" opacity=".28" ${blur(4)}/>`
    : "") +
  `<path d="M-9 0L-4-12H4L9 0ZM-2.500-10H2.500V-108H-2.500Z" fill="#0b1024"/><path d="M-10-108H10L13-138H-13Z" fill="${lit ? "#fff0c0" : "#27345a"}"/><path d="M-10-108H10L13-138H-13ZM0-108V-138" fill="none" stroke="#0b1024" stroke-width="2.500"/><path d="M-16-138H16L6-150H-6Z" fill="#0b1024"/><circle cy="-152" r="3" fill="#0b1024"/>`;

/**
 * Across, down and size, each as a share of the moon's radius, so the pattern grows with the moon.
 * Distance from the middle plus size stays below 0.8 for each crater, which keeps them all on the
 * disc.
 */
const CRATERS = [
  [-0.35, -0.3, 0.2],
  [0.3, -0.45, 0.13],
  [0.42, 0.12, 0.22],
  [-0.15, 0.4, 0.16],
  [-0.6, 0.2, 0.11],
  [0.08, -0.05, 0.09],
  [0.15, 0.68, 0.1],
] as const;

/** The moon, of this radius. */
export const moon = (paints: Paints, r: number, lit: boolean): string => {
  // The arc runs along the lower rim of the crater and catches the light. Its width follows the
  // radius but never falls below 1: a moon of 250 gets 5.5, while one of 17 would get 0.37 and
  // gets 1.
  const craters = CRATERS.map(
    ([x, y, size]) =>
      `<circle cx="${x * r}" cy="${y * r}" r="${size * r}" fill="${lit ? "#e7cf95" : "#0b1126"}" opacity="${lit ? 0.7 : 0.8}"/><path d="M${(x - size * 0.8) * r} ${(y + size * 0.45) * r}A${size * r} ${size * r} 0 0 0 ${(x + size * 0.8) * r} ${(y + size * 0.45) * r}" fill="none" stroke="${lit ? "#fffbe8" : "#46557f"}" stroke-width="${Math.max(1, r * 0.022)}" opacity=".8"/>`,
  ).join("");
  // A lit moon shines far beyond its disc, to 338 for a radius of 130. An unlit one gets a thin
  // rim instead, drawn 0.8 inside the edge with a width of 1.6, so that it ends exactly at the
  // radius.
  return lit
    ? `<circle r="${r * 2.6}" fill="${paints.glow("#ffeebb")}"/><circle r="${r}" fill="${paints.round("#fffbe6", "#fff3cb", "#f7dfa0")}"/>${craters}`
    : `<circle r="${r}" fill="${paints.down("#2a3558", "#1a2242", "#121830")}"/>${craters}<circle r="${r - 0.8}" fill="none" stroke="#7688b8" stroke-width="1.600" opacity=".8"/>`;
};

/**
 * The shape is taken as 110 wide, and its height grows along with the width asked for: 130 gives a
 * scale of about 1.18. Its flat underside lies at y.
 */
export const cloud = (x: number, y: number, width: number, colour: string, opacity = 1): string =>
  at(
    x,
    y,
    `<path d="M-50 0C-66 0-66-18-50-18-50-32-28-36-20-26-12-44 18-42 20-24 34-34 54-24 48-12 62-12 62 0 48 0Z" fill="${colour}" opacity="${opacity}"/>`,
    width / 110,
  );

/** A cat that sits and looks up, 40 high. */
export const cat = (colour = "#0b1024"): string =>
  `<path d="M-12 0C-16-16-8-24-4-26L-7-38-1-34 5-36 5-41 10-35C14-30 10-24 6-23 12-14 12-6 12 0Z" fill="${colour}"/><path d="M-11-2C-24-2-26-14-20-18" fill="none" stroke="${colour}" stroke-width="4" stroke-linecap="round"/>`;

/** A cock that has come to crow and finds no sun, 40 high. */
export const cock = (colour: string): string =>
  `<path d="M-16-12C-26-20-30-34-22-40-20-30-14-24-6-22 2-20 4-28 4-36 6-42 14-42 15-36L22-33 15-30C16-16 8-8-2-8L-4 0H-8L-6-8C-10-8-14-9-16-12Z" fill="${colour}"/><path d="M5-40C4-47 9-47 9-42 11-48 15-46 13-40ZM14-30C18-28 17-24 14-25Z" fill="#b5493c"/>`;
