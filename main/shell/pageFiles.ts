/** Answers for the window's page and what belongs to it: built files, or in development the server that builds them. */
import { readFile, realpath } from "node:fs/promises";
import { basename, dirname, extname, join, sep } from "node:path";
import { contentPolicy } from "./contentPolicy.ts";

const TYPES = new Map([
  [".html", "text/html; charset=utf-8"],
  [".js", "text/javascript; charset=utf-8"],
  [".css", "text/css; charset=utf-8"],
  [".json", "application/json"],
  [".svg", "image/svg+xml"],
  [".png", "image/png"],
  [".jpg", "image/jpeg"],
  [".webp", "image/webp"],
  [".woff2", "font/woff2"],
  [".mp4", "video/mp4"],
  [".mp3", "audio/mpeg"],
]);

/** Given what follows the page's address, and the `Accept` of the request. */
export type AnswerPage = (path: string, accept: string) => Promise<Response>;

/** `page` is the path of the index file, or the http address of a development server. */
export function pageAnswers(page: string, schemes: readonly string[]): AnswerPage {
  const built = !page.startsWith("http:");
  const policy = contentPolicy(schemes, built ? null : new URL(page).host);
  const answer = built ? fromFolder(page) : fromServer(page);
  return async (path, accept) => {
    const given = await answer(path, accept);
    given.headers.set("Content-Security-Policy", policy);
    return given;
  };
}

function fromFolder(index: string): AnswerPage {
  const folder = dirname(index);
  return async (path) => {
    try {
      const name = decodeURIComponent(path.replace(/\?.*/, "")) || basename(index);
      const file = await realpath(join(folder, name));
      const type = TYPES.get(extname(file));
      if (type && file.startsWith((await realpath(folder)) + sep)) {
        const headers = { "Content-Type": type, "Cache-Control": "no-cache" };
        return new Response(await readFile(file), { headers });
      }
    } catch {
      // Nothing there that can be read.
    }
    return new Response(null, { status: 404 });
  };
}

function fromServer(origin: string): AnswerPage {
  return async (path, accept) => {
    const { status, headers, body } = await fetch(new URL(`/${path}`, origin), {
      headers: { accept },
    });
    const type = headers.get("Content-Type") ?? "text/plain";
    return new Response(body, { status, headers: { "Content-Type": type } });
  };
}

/** A document that holds nothing, for pages that only work for main. */
export const emptyPage = (): Response =>
  new Response("<!doctype html><title>Mivo</title>", {
    headers: {
      "Content-Type": "text/html; charset=utf-8",
      "Content-Security-Policy": "default-src 'none'; connect-src 'self'",
    },
  });
