/** Pictures read and made smaller by the browser's own decoders, and frames of films by ffmpeg. */
import { readFile } from "node:fs/promises";
import { setTimeout as sleep } from "node:timers/promises";
import type { Pictures } from "../types.ts";
import type { Pages } from "./page.ts";
import { frameOf } from "./pictures/frame.ts";
import { type Decoded, type JpegBounds, pictureProgram } from "./pictures/pictureProgram.ts";
import { encodePng } from "./pictures/png.ts";

/**
 * Counted from the moment the page is asked to decode; opening the page is not part of it.
 */
const DECODE_MS = 20_000;

export function createPictures({ pages }: { readonly pages: Pages }): Pictures {
  /** Null for whatever does not decode in time; the page that tried is gone in every case. */
  async function decode(
    bytes: Uint8Array,
    mediaType: string,
    bounds: JpegBounds | null,
  ): Promise<Decoded | null> {
    // A file that could not be read arrives here as no bytes, and is not worth a page.
    if (bytes.length === 0) return null;
    const page = await pages.openIsolated().catch(() => null);
    if (!page) return null;
    const { session, close } = page;
    try {
      return await pages.lend(bytes, mediaType, async (url) => {
        // The program travels as source text, so its arguments are written into it as JSON
        // literals. Returning by value brings back the result itself instead of a handle to an
        // object in the page.
        const answer = session.send("Runtime.evaluate", {
          expression: `(${pictureProgram})(globalThis, ${JSON.stringify(url)}, ${JSON.stringify(bounds)})`,
          awaitPromise: true,
          returnByValue: true,
        });
        // The race does not cancel a slow decode; closing the page below does. The unreferenced
        // timer does not keep the process alive.
        const decoded = await Promise.race([answer, sleep(DECODE_MS, null, { ref: false })]);
        // An exception inside the page comes as a normal answer with details, not as a rejection,
        // so it is checked apart.
        return decoded && !decoded.exceptionDetails ? decoded.result.value : null;
      });
    } catch {
      return null;
    } finally {
      close();
    }
  }

  async function decodeFile(file: string, bounds: JpegBounds | null): Promise<Decoded | null> {
    const bytes = await readFile(file).catch(() => new Uint8Array());
    return decode(bytes, "application/octet-stream", bounds);
  }

  return {
    readPicture: async (file) => sizeOf(await decodeFile(file, null)),
    async toJpeg(file, { longestSide, quality }) {
      // The page's program takes a fraction: a quality of 80 becomes 0.8.
      const decoded = await decodeFile(file, { longestSide, quality: quality / 100 });
      return decoded?.jpeg ? Buffer.from(decoded.jpeg, "base64") : null;
    },
    systemThumbnail: frameOf,
    encodePng: async (size, pixels) => encodePng(size, pixels),
    decodeIsolated: async (bytes, mediaType) => sizeOf(await decode(bytes, mediaType, null)),
  };
}

/**
 * Leaves out the JPEG and passes null through for what did not decode.
 */
const sizeOf = (decoded: Decoded | null) =>
  decoded && { width: decoded.width, height: decoded.height };
