/*
 * Keeps the wording that describes each style to the picture models, in a table looked up by style
 * id. The list of ids beside it also supplies the `style` rule in schemas.ts, so a new style has
 * to be entered in both.
 */
import type { StyleId } from "../records.ts";

/** A show's look as the picture models are told of it. */
export interface LookSpec {
  /**
   * Repeats the key of the entry in `STYLES`, so a spec handed on alone still tells its style. The
   * types accept any `StyleId` here, so a mismatch with the key still compiles.
   */
  style: StyleId;
  direction: string;
  /** Draws the look in a design of the show's own, in place of the one that its genre brings to mind. */
  designed?: string;
}

/**
 * The type refuses an unknown id but does not notice one that is left out: the table would
 * compile, yet the `style` rule would not know the style.
 */
export const STYLE_IDS: readonly StyleId[] = [
  "photoreal",
  "anime",
  "animation3d",
  "stopmotion",
  "noir",
  "painted",
];

/**
 * The record type demands an entry for each `StyleId`. `photoreal` and `noir` have no `designed`
 * text, so a reader of that member has to handle undefined.
 */
export const STYLES: Readonly<Record<StyleId, LookSpec>> = {
  photoreal: {
    style: "photoreal",
    direction:
      "A frame from a live-action film: natural skin and materials, motivated practical light, shallow depth of field and fine grain.",
  },
  anime: {
    style: "anime",
    direction:
      "A frame from a hand-drawn anime feature: clean line art, cel shading, richly painted backgrounds and cinematic framing.",
    designed:
      "2D animation drawn in the show's own line: brush-ink contours that thicken and thin, flat colour with a single shadow tone, a limited palette, and characters whose heads, limbs and eyes keep proportions of their own.",
  },
  animation3d: {
    style: "animation3d",
    direction:
      "A frame from a stylised 3D animated feature: soft global illumination, appealing characters of its own design, rich textures.",
    designed:
      "3D animation in the show's own design language: simple bold shapes, exaggerated and asymmetric proportions, matte materials that look good to touch, three or four colours in a scene, and a graphic rim light that lifts each figure off the background.",
  },
  stopmotion: {
    style: "stopmotion",
    direction:
      "Stop-motion with handmade puppets of fabric and clay, miniature sets, practical light and a slight jitter from frame to frame.",
    designed:
      "Stop-motion with puppets of the show's own design: visible seams and stitches, sets built of real wood, card, cloth and metal, small practical lights in the set, and a slight jitter from frame to frame.",
  },
  noir: {
    style: "noir",
    direction:
      "Black-and-white film noir: hard low-key light, deep shadows, the pattern of window blinds, wet streets and high contrast.",
  },
  painted: {
    style: "painted",
    direction:
      "A painterly storybook picture: visible brush strokes, a limited palette in harmony, and soft edges between shapes.",
    designed:
      "An illustration painted in the show's own hand: gouache strokes left visible, characters built from flat graphic shapes, and a limited palette that changes with the hour.",
  },
};
