/** Reads the document that describes a movie, and refuses one that does not. */
import { readFile } from "node:fs/promises";
import * as v from "valibot";
import type { CaptionStyle, RenderSpec } from "../../shared/renderSpec.ts";
import {
  amount,
  amountOf,
  anyText,
  fits,
  listOf,
  maybe,
  open,
  pick,
  type RulesOf,
  wholeOf,
} from "../../shared/rules.ts";

/**
 * A flag is either left out or true; a written false is refused.
 */
const yes = maybe(v.literal(true));
/** Absolute: a relative path would mean another file in each working folder. */
const path = v.pipe(v.string(), v.regex(/^\/[^\0]*$/));
const side = wholeOf(16, 8192);
/**
 * Shared by clips and sounds. The picture's filters divide by the rate, so it must never be zero;
 * a rate of 1 saves no time.
 */
const fast = maybe(open({ fromSec: amount, toSec: amount, rate: amountOf(1, 8) }));

/**
 * The kind decides which object the part is checked against, and an unknown kind is refused. Keys
 * that aren't listed pass.
 */
const picturePart = v.variant("kind", [
  v.looseObject({
    kind: v.literal("clip"),
    path,
    inSec: amount,
    durationSec: amount,
    holdSec: amount,
    flip: yes,
    fast,
  }),
  v.looseObject({
    kind: v.literal("still"),
    path,
    durationSec: amount,
    motion: pick(["push", "none"]),
    flip: yes,
  }),
  v.looseObject({ kind: v.literal("gap"), durationSec: amount, label: anyText }),
  v.looseObject({
    kind: v.literal("card"),
    title: anyText,
    heading: maybe(anyText),
    lines: listOf(anyText),
    durationSec: amount,
  }),
]);

/**
 * Here duck is a file and not a flag, so it must be an absolute path like the entry's own.
 */
const soundEntry = open({
  path,
  atSec: amount,
  inSec: amount,
  durationSec: amount,
  gain: amount,
  fadeInSec: maybe(amount),
  fadeOutSec: maybe(amount),
  line: yes,
  clip: yes,
  muted: yes,
  duck: maybe(path),
  fast,
  through: maybe(pick(["radio", "phone"])),
  loop: yes,
  endsOnCut: yes,
  giveWay: maybe(
    open({
      db: amount,
      attackSec: amount,
      releaseSec: amount,
      spans: listOf(v.tuple([amount, amount])),
    }),
  ),
  sourceDurationSec: maybe(amount),
});

const captionStyle = open({
  bottom: amount,
  size: amount,
  maxWidth: amount,
  outline: amount,
} satisfies RulesOf<CaptionStyle>);

/**
 * The satisfies clause is checked only when types are, and does nothing at run time. A whole fps
 * matters to the encoder's settings, which use it as the keyframe distance and multiply it into
 * the time scale.
 */
const renderSpec = open({
  version: v.literal(1),
  out: path,
  width: side,
  height: side,
  fps: wholeOf(1, 120),
  picture: listOf(picturePart),
  sound: listOf(soundEntry),
  captions: maybe(listOf(open({ startSec: amount, endSec: amount, text: anyText }))),
  captionStyle: maybe(captionStyle),
  loudness: amountOf(-70, 0),
  evenLines: amountOf(0, 1),
  evenClips: amountOf(0, 1),
  letterboxBar: maybe(wholeOf(0)),
} satisfies RulesOf<RenderSpec>);

const isRenderSpec = (value: unknown): value is RenderSpec => fits(renderSpec, value);

/**
 * An unreadable file or broken JSON rejects with its own error before any rule is applied. What
 * passes is returned just as it was parsed, with nothing filled in or dropped.
 */
export async function readSpec(file: string): Promise<RenderSpec> {
  const spec: unknown = JSON.parse(await readFile(file, "utf8"));
  if (isRenderSpec(spec)) return spec;
  // The guard above answers only yes or no, so the rules run again to learn the reason. Only the
  // first issue is told.
  const [issue] = v.safeParse(renderSpec, spec).issues ?? [];
  // Names the place, such as picture.0.inSec for a bad in point in the first part. An issue with
  // the document as a whole has no path, and the message then says "its text".
  const where = issue ? v.getDotPath(issue) : null;
  throw new Error(
    `The render specification can't be used: ${where ?? "its text"}: ${issue?.message}`,
  );
}
