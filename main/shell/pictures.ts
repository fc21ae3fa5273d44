/** Pictures read and made smaller by the web view's own decoders, and frames of films by ffmpeg. */
import { readFile } from "node:fs/promises";
import { setTimeout as sleep } from "node:timers/promises";
import { frameOf } from "./pictures/frame.ts";
import { type Decoded, type JpegBounds, pictureProgram } from "./pictures/pictureProgram.ts";
import { encodePng } from "./pictures/png.ts";
import type { Pictures } from "./types.ts";

/** A page that is never shown, in a session of its own that sees and keeps nothing. */
export interface WorkPage {
  /** Runs an expression that reads the bytes at an address which answers them for so long; a throw rejects. */
  run(expression: (url: string) => string, bytes: Uint8Array, mediaType: string): Promise<Decoded>;
  /** Drops the page with everything it held, and what still runs there. */
  close(): void;
}

const DECODE_MS = 20_000;

export function createPictures(openWorkPage: () => Promise<WorkPage>): Pictures {
  /** Null for whatever does not decode in time; the page that tried is gone in every case. */
  async function decode(
    bytes: Uint8Array,
    mediaType: string,
    bounds: JpegBounds | null,
  ): Promise<Decoded | null> {
    if (bytes.length === 0) return null;
    const page = await openWorkPage().catch(() => null);
    if (!page) return null;
    const program = (url: string) =>
      `(${pictureProgram})(globalThis, ${JSON.stringify(url)}, ${JSON.stringify(bounds)})`;
    try {
      const decoded = page.run(program, bytes, mediaType);
      return await Promise.race([decoded, sleep(DECODE_MS, null, { ref: false })]);
    } catch {
      return null;
    } finally {
      page.close();
    }
  }

  async function decodeFile(file: string, bounds: JpegBounds | null): Promise<Decoded | null> {
    const bytes = await readFile(file).catch(() => new Uint8Array());
    return decode(bytes, "application/octet-stream", bounds);
  }

  return {
    readPicture: async (file) => sizeOf(await decodeFile(file, null)),
    async toJpeg(file, { longestSide, quality }) {
      const decoded = await decodeFile(file, { longestSide, quality: quality / 100 });
      return decoded?.jpeg ? Buffer.from(decoded.jpeg, "base64") : null;
    },
    systemThumbnail: frameOf,
    encodePng: async (size, pixels) => encodePng(size, pixels),
    decodeIsolated: async (bytes, mediaType) => sizeOf(await decode(bytes, mediaType, null)),
  };
}

const sizeOf = (decoded: Decoded | null) =>
  decoded && { width: decoded.width, height: decoded.height };
