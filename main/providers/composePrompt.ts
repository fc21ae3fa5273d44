import { CAMERA_PRESETS, LOOK_PRESETS } from "../../shared/show/presets.ts";

/** The words that go to a picture or clip model: the creator's, then those of the presets. */
export function composePrompt(prompt: string, camera?: string, look?: string): string {
  const lookWords = LOOK_PRESETS.find(({ id }) => id === look)?.direction;
  const move = CAMERA_PRESETS.find(({ id }) => id === camera);
  const cameraWords = move?.id === "static" ? move.direction : move && `Camera: ${move.direction}`;
  return [prompt.trim(), lookWords, cameraWords].filter(Boolean).join("\n\n");
}
