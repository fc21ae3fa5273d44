import { createHash } from "node:crypto";
import { existsSync, type Stats, statSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { createLine } from "../runner/line.ts";
import type { Pictures } from "../shell/types.ts";
import { PRIVATE, replaceFile } from "../store/recordFiles.ts";
import { inside } from "../store/within.ts";
import { decoded, refuse, typeOf } from "./media.ts";

/** Small pictures that stand for a folder's pictures and clips, each made once and kept in the profile. */

/** The longer side, in pixels. */
const POSTER_SIZE = 384;
const QUALITY = 82;
/** Raised when posters are made in another way, so that each is made anew. */
const RECIPE = 2;
const AT_ONCE = 2;
/** How long a file that did not become a poster is left alone. Each further failure doubles it. */
const FIRST_REST_MS = 60_000;

export interface Posters {
  /** The poster's file. Null for what has none, and for what did not become one a short while ago. */
  posterOf(root: string, path: string): Promise<string | null>;
}

/** Answers a JPEG whose longer side is at most `size`, or null. */
export type Thumbnail = (file: string, size: number) => Promise<Uint8Array | null>;

function posterKind(path: string): "image" | "video" | null {
  const type = typeOf(path) ?? "";
  if (type.startsWith("video/")) return "video";
  return type.startsWith("image/") ? "image" : null;
}

export const thumbnailBy =
  ({ toJpeg, systemThumbnail }: Pick<Pictures, "toJpeg" | "systemThumbnail">): Thumbnail =>
  async (file, longestSide) => {
    const options = { longestSide, quality: QUALITY };
    const picture = posterKind(file) === "image" ? await toJpeg(file, options) : null;
    return picture ?? systemThumbnail(file, options);
  };

/** A file that is written anew gets a poster of its own. */
const keyOf = (file: string, { size, mtimeMs }: Stats): string =>
  createHash("sha1")
    .update([RECIPE, file, size, Math.round(mtimeMs)].join("\0"))
    .digest("hex");

export function createPosters(cache: string, thumbnail: Thumbnail, now = Date.now): Posters {
  const making = new Map<string, Promise<string | null>>();
  const resting = new Map<string, { ms: number; until: number }>();
  const joinLine = createLine(Number.POSITIVE_INFINITY);

  async function make(file: string, key: string, poster: string): Promise<string | null> {
    const place = joinLine({ way: "posters", atOnce: AT_ONCE, bytes: 0 });
    try {
      await place.turn;
      const jpeg = await thumbnail(file, POSTER_SIZE);
      if (!jpeg?.length) throw new Error("no picture");
      replaceFile(poster, jpeg, PRIVATE);
      return poster;
    } catch {
      const ms = Math.max(FIRST_REST_MS, 2 * (resting.get(key)?.ms ?? 0));
      resting.set(key, { ms, until: now() + ms });
      return null;
    } finally {
      making.delete(key);
      place.leave();
    }
  }

  /** The medium as it is now, or null. */
  function mediumIn(root: string, path: string): { file: string; stats: Stats } | null {
    try {
      const file = inside(root, path);
      const stats = file === null ? undefined : statSync(file);
      return file !== null && stats?.isFile() ? { file, stats } : null;
    } catch {
      return null;
    }
  }

  return {
    async posterOf(root, path) {
      const medium = posterKind(path) && mediumIn(root, path);
      if (!medium) return null;
      const key = keyOf(medium.file, medium.stats);
      const poster = join(cache, key.slice(0, 2), `${key}.jpg`);
      if (existsSync(poster)) return poster;
      if (now() < (resting.get(key)?.until ?? 0)) return null;
      const made = making.get(key) ?? make(medium.file, key, poster);
      making.set(key, made);
      return made;
    },
  };
}

/** Answers with the poster of the file that the address names. */
export async function servePoster(
  request: Request,
  root: string | null,
  { posterOf }: Posters,
): Promise<Response> {
  const { host, pathname } = new URL(request.url);
  if (root === null || host !== "thumb") return refuse(404, "no project");
  const path = decoded(pathname.slice(1));
  if (path === null) return refuse(400, "not a path");
  const poster = await posterOf(root, path);
  const jpeg = poster === null ? null : await readFile(poster).catch(() => null);
  if (jpeg === null) return refuse(404, "no poster");
  return new Response(jpeg, {
    headers: { "Content-Type": "image/jpeg", "Cache-Control": "no-cache" },
  });
}
