import { join } from "node:path";
import { inParallel } from "../../shared/inParallel.ts";
import { showPath } from "../cut/showPath.ts";
import { inWorkFolder } from "../cut/workFolder.ts";
import type { PicturePart } from "../providers/textRun.ts";
import type { ShowHandlerDeps } from "./deps.ts";

/** The pictures that a check sends. They hold no data until they are extracted, which a price does without. */

export interface CheckPictures {
  /** A picture of the folder, or what a clip of it shows at that second. */
  of(path: string, atSec?: number): PicturePart;
  extract(): Promise<void>;
}

/** For each frame of a clip a program is started. */
const AT_ONCE = 6;

export function createCheckPictures(
  { cut, temp, watchImage }: Pick<ShowHandlerDeps, "cut" | "temp" | "watchImage">,
  root: string,
): CheckPictures {
  const wanted: { path: string; atSec: number | undefined; image: PicturePart }[] = [];
  return {
    of(path, atSec) {
      const image: PicturePart = { type: "image", mediaType: "image/jpeg", data: "" };
      wanted.push({ path, atSec, image });
      return image;
    },
    extract: () =>
      inWorkFolder(temp, "watch", async (folder) => {
        await inParallel(wanted, AT_ONCE, async ({ path, atSec, image }, index) => {
          let file = showPath(root, path);
          if (atSec !== undefined) {
            const frame = join(folder, `${index}.jpg`);
            await cut.still(file, atSec, frame);
            file = frame;
          }
          image.data = Buffer.from(await watchImage(file)).toString("base64");
        });
      }),
  };
}
