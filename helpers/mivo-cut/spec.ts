/** Reads the document that describes a movie, and refuses one that does not. */
import { readFile } from "node:fs/promises";
import * as v from "valibot";
import type { RenderSpec } from "../../shared/renderSpec.ts";
import { CutError } from "./ffmpeg.ts";

/**
 * Zero passes, a negative number does not. `finite` is needed because JSON.parse turns a number
 * such as 1e999 into Infinity.
 */
const amount = v.pipe(v.number(), v.finite(), v.minValue(0));
const size = v.pipe(v.number(), v.integer(), v.minValue(16), v.maxValue(8192));
/** Absolute: a relative path would mean another file in each working folder. */
const path = v.pipe(v.string(), v.regex(/^\/[^\0]*$/));
/**
 * A flag is true or left out; an explicit false is refused.
 */
const yes = v.optional(v.literal(true));

/**
 * The rate must be above zero because the length of the fast stretch is divided by it.
 */
const fast = v.object({ fromSec: amount, toSec: amount, rate: v.pipe(amount, v.gtValue(0)) });

/**
 * `kind` chooses the one shape a part is checked against, so a complaint concerns that shape
 * alone.
 */
const picturePart = v.variant("kind", [
  v.object({
    kind: v.literal("clip"),
    path,
    inSec: amount,
    durationSec: amount,
    holdSec: amount,
    flip: yes,
    fast: v.optional(fast),
  }),
  v.object({
    kind: v.literal("still"),
    path,
    durationSec: amount,
    motion: v.picklist(["push", "none"]),
    flip: yes,
  }),
  v.object({ kind: v.literal("gap"), durationSec: amount, label: v.string() }),
  v.object({
    kind: v.literal("card"),
    title: v.string(),
    heading: v.optional(v.string()),
    lines: v.array(v.string()),
    durationSec: amount,
  }),
]);

/**
 * `gain` is a factor, while `db` in `giveWay` is a positive number of decibels to take away. Each
 * span is a start and an end in movie seconds.
 */
const soundEntry = v.object({
  path,
  atSec: amount,
  inSec: amount,
  durationSec: amount,
  gain: amount,
  fadeInSec: v.optional(amount),
  fadeOutSec: v.optional(amount),
  line: yes,
  clip: yes,
  muted: yes,
  duck: v.optional(path),
  fast: v.optional(fast),
  through: v.optional(v.picklist(["radio", "phone"])),
  loop: yes,
  endsOnCut: yes,
  giveWay: v.optional(
    v.object({
      db: amount,
      attackSec: amount,
      releaseSec: amount,
      spans: v.array(v.tuple([amount, amount])),
    }),
  ),
  sourceDurationSec: v.optional(amount),
});

/**
 * `fps` must be whole, since its product with the ticks of a frame becomes the movie's time scale.
 * `loudness` is in LUFS, hence zero at most.
 */
const renderSpec = v.object({
  version: v.literal(1),
  out: path,
  width: size,
  height: size,
  fps: v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(120)),
  picture: v.array(picturePart),
  sound: v.array(soundEntry),
  captions: v.optional(v.array(v.object({ startSec: amount, endSec: amount, text: v.string() }))),
  captionStyle: v.optional(
    v.object({ bottom: amount, size: amount, maxWidth: amount, outline: amount }),
  ),
  loudness: v.pipe(v.number(), v.finite(), v.maxValue(0)),
  evenLines: amount,
  evenClips: amount,
  letterboxBar: v.optional(v.pipe(v.number(), v.integer(), v.minValue(0))),
});

/**
 * Only tests the value: what is returned later is the parsed document itself, with keys the schema
 * doesn't know still in it.
 */
const isRenderSpec = (value: unknown): value is RenderSpec => v.is(renderSpec, value);

export async function readSpec(file: string): Promise<RenderSpec> {
  // A file that can't be read or isn't JSON fails here with its own error, not a CutError.
  const spec: unknown = JSON.parse(await readFile(file, "utf8"));
  if (isRenderSpec(spec)) return spec;
  // Checked a second time to learn the reason; the first problem is enough for the message. Its
  // place reads like `sound.2.gain`, and is null when the document as a whole has the wrong type.
  const [issue] = v.safeParse(renderSpec, spec).issues ?? [];
  const where = issue ? v.getDotPath(issue) : null;
  throw new CutError(
    `The render specification can't be used: ${where ?? "its text"}: ${issue?.message}`,
  );
}
