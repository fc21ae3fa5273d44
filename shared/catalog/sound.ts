import type { MediaModel } from "./types.ts";

/** The clip models that make sound on every take, whatever is asked. */
const ALWAYS_SOUND: readonly string[] = ["heygen/heygen-video-1"];

type Sounding = Pick<MediaModel, "id" | "audio">;

export const soundAlways = (model: Pick<MediaModel, "id">): boolean =>
  ALWAYS_SOUND.includes(model.id);

/** The sound settings that a model allows, the one it falls back to first. */
function soundChoices(model: Sounding): boolean[] {
  if (soundAlways(model)) return [true];
  return model.audio ? [false, true] : [false];
}

export function soundOf(model: Sounding, asked: boolean): boolean {
  const choices = soundChoices(model);
  return choices.includes(asked) ? asked : choices[0] === true;
}
