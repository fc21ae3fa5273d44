/** Frames that hold words alone: the closing card, and the number of a shot without a picture. */
import type { CardPart, GapPart, RenderSpec } from "../../../shared/renderSpec.ts";
import { type Block, fitText, LINE_HEIGHT, type Typesetter } from "./layout.ts";
import type { DrawnLine } from "./subtitles.ts";

/**
 * Works out the size, place and colour of each line on frames that hold only words; which frames
 * these are is left to the caller. Both functions get their fonts from the typesetter they are
 * handed, and the card also shrinks its texts until the column fits.
 */
type Frame = Pick<RenderSpec, "width" | "height" | "letterboxBar">;
type Words = Omit<DrawnLine, "from" | "to">;

export function drawGap(
  { label }: GapPart,
  { width, height }: Frame,
  setRuns: Typesetter,
): Words[] {
  const runs = setRuns(label);
  const size = Math.min(width, height) * 0.2;
  // The bottom lies 0.7 of the size below the middle: in a frame of 1920 by 1080 the size is 216,
  // and 540 + 151.2 rounds to 691.
  const bottom = Math.round(height / 2 + size * 0.7);
  return runs.length > 0
    ? [{ runs, size, x: width / 2, bottom, colour: "5f6368", outline: 0 }]
    : [];
}

/** The title, then the heading and its lines, as one column in the middle of the frame. */
export function drawCard(card: CardPart, frame: Frame, setRuns: Typesetter): Words[] {
  const { width, height, letterboxBar = 0 } = frame;
  const side = Math.min(width, height);
  const room = { width: width * 0.8, height: (height - 2 * letterboxBar) * 0.84 };
  const texts = [
    { text: card.title, size: side * 0.085, before: 0, colour: "ffffff" },
    { text: card.heading ?? "", size: side * 0.032, before: side * 0.075, colour: "9aa0a6" },
    ...card.lines.map((text, index) => ({
      text,
      size: side * 0.036,
      before: side * (index === 0 ? 0.03 : 0.02),
      colour: "dadce0",
    })),
  ].filter(({ text }) => text.trim() !== "");

  // Each text is fitted to the room on its own, so together they may still be too tall. Then all
  // sizes and gaps shrink by the same share, which ends at 0.94 to the 20th, about 0.29: that
  // column is taken even if it is too tall.
  for (let share = 1; ; share *= 0.94) {
    const blocks = texts.map(({ text, size, before, colour }) => ({
      block: fitText(text, setRuns, { ...room, size: size * share }),
      before: before * share,
      colour,
    }));
    const total = blocks.reduce((sum, { block, before }) => sum + before + heightOf(block), 0);
    if (total > room.height && share > 0.3) continue;
    let top = (height - total) / 2;
    return blocks.flatMap(({ block, before, colour }) => {
      top += before;
      return block.lines.map((runs) => {
        top += block.size * LINE_HEIGHT;
        return {
          runs,
          size: block.size,
          x: width / 2,
          bottom: Math.round(top),
          colour,
          outline: 0,
        };
      });
    });
  }
}

const heightOf = ({ lines, size }: Block): number => lines.length * size * LINE_HEIGHT;
