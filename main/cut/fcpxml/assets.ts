import { basename } from "node:path";
import { pathToFileURL } from "node:url";
import { type Attributes, element, empty } from "./markup.ts";
import { time } from "./times.ts";

/** The files of the timeline. Each use has an asset of its own; the answer is its id. */
export interface Assets {
  picture(path: string, durationSec: number): string;
  sound(path: string, durationSec: number): string;
  markup(): readonly string[];
}

/** The id of the timeline's one format. */
export const FORMAT = "r1";

export function createAssets(fps: number): Assets {
  const written: string[] = [];
  const add = (path: string, durationSec: number, carries: Attributes): string => {
    const id = `r${written.length + 2}`;
    const file = empty("media-rep", { kind: "original-media", src: pathToFileURL(path).href });
    const duration = time(durationSec, fps);
    const asset = { id, name: basename(path), start: "0s", duration, ...carries };
    written.push(element("asset", asset, file));
    return id;
  };
  const picture = { hasVideo: 1, hasAudio: 0, format: FORMAT };
  const sound = { hasVideo: 0, hasAudio: 1, audioSources: 1, audioChannels: 2 };
  return {
    picture: (path, durationSec) => add(path, durationSec, picture),
    sound: (path, durationSec) => add(path, durationSec, sound),
    markup: () => written,
  };
}
