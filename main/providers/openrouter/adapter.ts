import type { MediaAdapter } from "../contracts.ts";
import { readVideo, submitVideo } from "./clip.ts";
import { generateImage } from "./picture.ts";
import { generateMusic, speakOpenRouter } from "./sound.ts";

export const openRouter: MediaAdapter = {
  id: "openrouter",
  pollEveryMs: 8000,
  refusals: "not-billed",
  picture: generateImage,
  clip: { submit: submitVideo, poll: readVideo },
  speech: speakOpenRouter,
  music: generateMusic,
};
