import { type FileHandle, open, stat } from "node:fs/promises";
import { extname } from "node:path";
import { Readable } from "node:stream";
import { MOST_PICTURE_BYTES } from "../../shared/takes/ownPictures.ts";
import { inside } from "../store/within.ts";

/** What the window's pictures and players get from files, by addresses of the media scheme. */

const TYPES = new Map([
  [".jpg", "image/jpeg"],
  [".jpeg", "image/jpeg"],
  [".png", "image/png"],
  [".webp", "image/webp"],
  [".mp4", "video/mp4"],
  [".webm", "video/webm"],
  [".mov", "video/quicktime"],
  [".mp3", "audio/mpeg"],
  [".wav", "audio/wav"],
  [".m4a", "audio/mp4"],
  [".aac", "audio/aac"],
  [".flac", "audio/flac"],
  [".aif", "audio/aiff"],
  [".aiff", "audio/aiff"],
]);

/** The media type that a file's name tells; none for a file that is no medium. */
export const typeOf = (name: string): string | undefined => TYPES.get(extname(name).toLowerCase());

export interface ByteRange {
  start: number;
  /** The last byte, included. */
  end: number;
}

/** The part of a file that a `Range` header asks for; none asks for the whole file. */
export function parseRange(header: string | null, size: number): ByteRange | "invalid" | null {
  if (header === null) return null;
  const [, first = "", last = ""] = /^bytes=(\d*)-(\d*)$/.exec(header.trim()) ?? [];
  if (first === "" && last === "") return "invalid";
  const range =
    first === ""
      ? { start: Math.max(0, size - Number(last)), end: size - 1 }
      : { start: Number(first), end: last === "" ? size - 1 : Math.min(Number(last), size - 1) };
  return range.start > range.end ? "invalid" : range;
}

/** Answers with the file of the open folder that the address names. */
export async function serveMedia(request: Request, root: string | null): Promise<Response> {
  const { host, pathname } = new URL(request.url);
  if (root === null || host !== "project") return refuse(404, "no project");
  const path = decoded(pathname.slice(1));
  return path === null ? refuse(400, "bad path") : serveFile(request, root, path);
}

/** Answers with a medium that lies in the folder. */
export async function serveFile(request: Request, root: string, path: string): Promise<Response> {
  const type = typeOf(path);
  if (!type) return refuse(403, "not a medium");
  const file = await openFile(root, path);
  if (file === null) return refuse(404, "not found");
  return answer(file, type, request.headers.get("range"));
}

async function openFile(root: string, name: string): Promise<FileHandle | null> {
  try {
    const file = inside(root, name);
    // Looked at before it is opened: opening a pipe would wait for its writer.
    return file !== null && (await stat(file)).isFile() ? await open(file) : null;
  } catch {
    return null;
  }
}

async function answer(file: FileHandle, type: string, asked: string | null): Promise<Response> {
  const { size } = await file.stat();
  if (type.startsWith("image/") && size > MOST_PICTURE_BYTES) {
    await file.close();
    return refuse(413, "too large");
  }
  const range = parseRange(asked, size);
  const headers = {
    "Content-Type": type.startsWith("image/") && (await isJpeg(file)) ? "image/jpeg" : type,
    "Accept-Ranges": "bytes",
    "Cache-Control": "no-cache",
  };
  if (range === "invalid") {
    await file.close();
    return new Response(null, {
      status: 416,
      headers: { ...headers, "Content-Range": `bytes */${size}` },
    });
  }
  const { start, end } = range ?? { start: 0, end: size - 1 };
  // An empty file has no last byte to read to.
  const content = file.createReadStream(size === 0 ? {} : { start, end });
  return new Response(Readable.toWeb(content) as ReadableStream, {
    status: range ? 206 : 200,
    headers: {
      ...headers,
      "Content-Length": String(end - start + 1),
      ...(range && { "Content-Range": `bytes ${start}-${end}/${size}` }),
    },
  });
}

/** Providers send JPEGs under other names too. */
async function isJpeg(file: FileHandle): Promise<boolean> {
  const { buffer } = await file.read(Buffer.alloc(3), 0, 3, 0);
  return buffer.equals(Buffer.from([0xff, 0xd8, 0xff]));
}

export function decoded(path: string): string | null {
  try {
    return decodeURIComponent(path);
  } catch {
    return null;
  }
}

export const refuse = (status: number, words: string): Response => new Response(words, { status });
