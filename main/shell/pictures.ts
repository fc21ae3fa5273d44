/** Pictures read and made smaller by the web view's own decoders, and frames of films by ffmpeg. */
import { readFile, stat } from "node:fs/promises";
import { setTimeout as sleep } from "node:timers/promises";
import { MOST_PICTURE_BYTES } from "../../shared/takes/ownPictures.ts";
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
/** How long a page waits for the next picture to make smaller. */
const LINGER_MS = 1000;

async function contentOf(file: string): Promise<Uint8Array> {
  const { size } = await stat(file);
  return size > MOST_PICTURE_BYTES ? new Uint8Array() : readFile(file);
}

/** Null for whatever does not decode in time. */
async function decodeOn(
  page: WorkPage | null,
  bytes: Uint8Array,
  mediaType: string,
  bounds: JpegBounds | null,
): Promise<Decoded | null> {
  const program = (url: string) =>
    `(${pictureProgram})(globalThis, ${JSON.stringify(url)}, ${JSON.stringify(bounds)})`;
  try {
    const decoded = page?.run(program, bytes, mediaType) ?? null;
    return await Promise.race([decoded, sleep(DECODE_MS, null, { ref: false })]);
  } catch {
    return null;
  }
}

interface SharedPage {
  readonly page: Promise<WorkPage | null>;
  users: number;
}

export function createPictures(openWorkPage: () => Promise<WorkPage>): Pictures {
  const open = () => openWorkPage().catch(() => null);

  /** Pictures made smaller one after another share a page: opening one takes longer than most of them do. */
  let shared: SharedPage | null = null;

  function closeUnused(used: SharedPage): void {
    if (used.users > 0) return;
    if (shared === used) shared = null;
    used.page.then((page) => page?.close());
  }

  async function makeSmaller(bytes: Uint8Array, bounds: JpegBounds): Promise<Decoded | null> {
    if (bytes.length === 0) return null;
    shared ??= { page: open(), users: 0 };
    const used = shared;
    used.users++;
    const decoded = await decodeOn(await used.page, bytes, "application/octet-stream", bounds);
    used.users--;
    // What doesn't decode may have harmed its page: those beside it finish there, the next one gets another.
    if (!decoded && shared === used) shared = null;
    setTimeout(closeUnused, LINGER_MS, used).unref();
    return decoded;
  }

  return {
    async toJpeg(file, { longestSide, quality }) {
      const bytes = await contentOf(file).catch(() => new Uint8Array());
      const decoded = await makeSmaller(bytes, { longestSide, quality: quality / 100 });
      return decoded?.jpeg ? Buffer.from(decoded.jpeg, "base64") : null;
    },
    systemThumbnail: frameOf,
    encodePng: async (size, pixels) => encodePng(size, pixels),
    async decodeIsolated(bytes, mediaType) {
      if (bytes.length === 0) return null;
      const page = await open();
      const decoded = await decodeOn(page, bytes, mediaType, null);
      page?.close();
      return decoded && { width: decoded.width, height: decoded.height };
    },
  };
}
