import type { PicturePart, RenderSpec } from "../../shared/renderSpec.ts";
import type { Tools } from "./ffmpeg.ts";
import type { Recording } from "./media.ts";

/** One render: what it makes, with what, and where it keeps what is needed only on the way. */
export interface RenderJob {
  spec: RenderSpec;
  tools: Tools;
  /** What a file holds. A clip is asked about for its picture and again for its sound. */
  recordingOf(path: string): Promise<Recording>;
  /** Ends everything that runs for the job. */
  stop: AbortController;
  /** A folder of its own, removed when the job ends. */
  folder: string;
  /** Where the fonts that ship with the program lie. */
  fonts: string;
}

export interface Stretch {
  part: PicturePart;
  index: number;
  /** The movie's frames that it covers, the last one not included. */
  from: number;
  to: number;
}
