/*
 * Gathers Runware's picture and clip calls into one adapter, where a clip is submitted first and
 * polled later.
 */
import type { MediaAdapter } from "../contracts.ts";
import { submitClip } from "./clip.ts";
import { readTask } from "./outcome.ts";
import { picture } from "./picture.ts";

export const runware: MediaAdapter = {
  id: "runware",
  pollEveryMs: 5000,
  refusals: "not-billed",
  intents: true,
  picture,
  clip: { submit: submitClip, poll: readTask },
};
