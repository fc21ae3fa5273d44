/*
 * Holds the limits and checks that requests for Seedream and Seedance share. The two checks return
 * nothing and throw a Refusal at the first broken rule, so they have to run before a request is
 * sent; the size lookup gives undefined for an unlisted pair and leaves the fallback to its
 * caller.
 */
import { own } from "../../shared/values.ts";
import type { ClipAsk } from "./contracts.ts";
import { Refusal } from "./failures.ts";

/** What ByteDance's models take, whichever service runs them. */

export const SEEDREAM_REFERENCES_MAX = 10;

/** The size that a table lists by resolution and ratio. */
export const listedSize = (
  sizes: Readonly<Record<string, Readonly<Record<string, string>>>>,
  resolution: string,
  ratio: string,
): string | undefined => own(own(sizes, resolution) ?? {}, ratio);

/** `end` closes each sentence. */
export function checkScene({ prompt, durationSec }: ClipAsk, end: string): void {
  if (prompt.trim() === "") throw new Refusal(`Seedance needs a scene description${end}`);
  // Both ends are allowed: 4 and 30 pass, while 3, 31 and 7.5 are refused.
  if (!Number.isInteger(durationSec) || durationSec < 4 || durationSec > 30) {
    throw new Refusal(`Seedance 2.5 takes 4 to 30 seconds${end}`);
  }
}

export function checkFrames({ frames, references, assetIds }: ClipAsk): void {
  const first = frames.filter(({ role }) => role === "first_frame").length;
  // Every frame that is not a first one counts as a last one.
  const last = frames.length - first;
  if (frames.length > 0 && references.length + assetIds.length > 0) {
    throw new Refusal("Seedance takes either endpoint frames or reference images, not both.");
  }
  if (first > 1 || last > 1) throw new Refusal("One first frame and one last frame at most.");
  // By now each count is 0 or 1, so this catches just the lone last frame.
  if (last > first) throw new Refusal("A last frame needs a first frame.");
}
