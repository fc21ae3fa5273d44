/** What the samples' stills are drawn with: SVG by hand, lit and finished alike. */

export interface Size {
  width: number;
  height: number;
}

/** Colours that run into each other. Each answers the value of a `fill`. */
export interface Paints {
  /** From top to bottom, at even distances. */
  down(...colours: string[]): string;
  /** From left to right. */
  across(...colours: string[]): string;
  /** From the middle outwards. */
  round(...colours: string[]): string;
  /** Light that fades out. */
  glow(colour: string): string;
}

export type Still = (paints: Paints) => string;

const BLURS = [1, 2, 4, 8] as const;
/** How much of a light is left, from its middle outwards. */
const FADES = [
  [0, 0.9],
  [0.28, 0.42],
  [0.55, 0.15],
  [0.8, 0.04],
  [1, 0],
] as const;

/** Where a blur of these many units is found. */
export const blur = (units: (typeof BLURS)[number]) => `filter="url(#blur${units})"`;

/** A whole picture: the drawing, darker towards its edges. It has no grain, which would cost its movie most of its room. */
export function drawStill({ width, height }: Size, still: Still): string {
  const gradients: string[] = [];
  const define = (tag: string, place: string, stops: string) => {
    const id = `paint${gradients.length}`;
    gradients.push(`<${tag} id="${id}" ${place}>${stops}</${tag}>`);
    return `url(#${id})`;
  };
  const even = (colours: string[]) =>
    colours
      .map((colour, n) => `<stop offset="${n / (colours.length - 1)}" stop-color="${colour}"/>`)
      .join("");
  const fading = (colour: string) =>
    FADES.map(
      ([at, light]) => `<stop offset="${at}" stop-color="${colour}" stop-opacity="${light}"/>`,
    ).join("");
  const drawn = still({
    down: (...colours) => define("linearGradient", 'x2="0" y2="1"', even(colours)),
    across: (...colours) => define("linearGradient", 'x2="1" y2="0"', even(colours)),
    round: (...colours) => define("radialGradient", "", even(colours)),
    glow: (colour) => define("radialGradient", "", fading(colour)),
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><defs>
${gradients.join("\n")}
${BLURS.map((units) => `<filter id="blur${units}" filterUnits="userSpaceOnUse" x="-640" y="-640" width="1920" height="1920"><feGaussianBlur stdDeviation="${units}"/></filter>`).join("\n")}
<radialGradient id="edges" cy=".47" r=".8"><stop offset=".5" stop-opacity="0"/><stop offset="1" stop-opacity=".5"/></radialGradient>
</defs>${drawn}<rect width="${width}" height="${height}" fill="url(#edges)"/></svg>`;
}

/** The same numbers at every drawing, between 0 and 1, without a pattern that shows. */
export function scatter(count: number, seed = 1): { x: number; y: number; size: number }[] {
  let state = seed * 7919 + 17;
  const next = () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
  return Array.from({ length: count }, () => ({ x: next(), y: next(), size: next() }));
}

export const repeat = (count: number, draw: (n: number) => string): string =>
  Array.from({ length: count }, (_, n) => draw(n)).join("");

/** A drawing at its place: its own zero stands at `x`, `y`. */
export const at = (x: number, y: number, drawing: string, scale = 1, turn = 0): string =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${drawing}</g>`;

export const mirrored = (drawing: string): string => `<g transform="scale(-1 1)">${drawing}</g>`;

export const stars = ({ width, height }: Size, count: number, seed = 1): string =>
  scatter(count, seed)
    .map(
      ({ x, y, size }) =>
        `<circle cx="${(x * width).toFixed(1)}" cy="${(y * height).toFixed(1)}" r="${(0.4 + size * size * 1.3).toFixed(2)}" fill="#fbf3df" opacity="${(0.3 + size * 0.6).toFixed(2)}"/>`,
    )
    .join("");
