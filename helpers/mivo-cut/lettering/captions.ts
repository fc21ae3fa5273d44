/** Where captions stand in the frame, and for which frames. */
import { type Caption, frameEdge, type RenderSpec } from "../../../shared/renderSpec.ts";
import { fitText, LINE_HEIGHT, type Typesetter } from "./layout.ts";
import type { DrawnLine } from "./subtitles.ts";

/** A caption keeps to this share of the frame's height, however much is said at once. */
const TALLEST = 0.3;

export function drawCaptions(spec: RenderSpec, setRuns: Typesetter): DrawnLine[] {
  const { captions, captionStyle: style, width, height, fps, letterboxBar = 0 } = spec;
  if (!captions || !style) return [];
  // On a letterboxed film they stand in the picture: a line half on the bar is hard to read.
  const foot = height - letterboxBar - (height - 2 * letterboxBar) * style.bottom;
  const placed: { from: number; to: number; top: number; bottom: number }[] = [];
  return [...captions].sort(byStart).flatMap(({ startSec, endSec, text }) => {
    const [from, to] = [frameEdge(startSec, fps), frameEdge(endSec, fps)];
    if (to <= from) return [];
    const block = fitText(text, setRuns, {
      width: width * style.maxWidth,
      height: height * TALLEST,
      size: height * style.size,
    });
    const lineHeight = block.size * LINE_HEIGHT;
    const tall = block.lines.length * lineHeight;
    // A line may still be heard when the next one begins: each takes the lowest place that is free.
    const bottom = placed
      .filter((other) => other.to > from)
      .sort((a, b) => b.bottom - a.bottom)
      .reduce(
        (free, other) => (other.bottom > free - tall ? Math.min(free, other.top) : free),
        foot,
      );
    placed.push({ from, to, top: bottom - tall, bottom });
    return block.lines.map((runs, index) => ({
      runs,
      size: block.size,
      x: Math.round(width / 2),
      bottom: Math.round(bottom - (block.lines.length - 1 - index) * lineHeight),
      colour: "ffffff",
      // The outline's width is that of a pen drawn along the letters' edge: half of it shows.
      outline: Math.round((block.size * style.outline * 10) / 2) / 10,
      from,
      to,
    }));
  });
}

const byStart = (a: Caption, b: Caption) => a.startSec - b.startSec;
