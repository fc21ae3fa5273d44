/** Serves the window's page: built files, or in development the server that builds them. */
import { createReadStream } from "node:fs";
import { realpath } from "node:fs/promises";
import { request as ask, type IncomingMessage, type ServerResponse } from "node:http";
import { basename, dirname, extname, join, sep } from "node:path";
import { pipeline } from "node:stream";
import { refuse } from "./server.ts";

/**
 * The keys are also the list of what fromFolder serves: a file with another ending gets 404, even
 * when it exists. The ending is compared as it stands, so ".PNG" finds nothing.
 */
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

export type ServePage = (request: IncomingMessage, response: ServerResponse, path: string) => void;

/** `page` is the path of the index file, or the http address of a development server. */
export function servePage(page: string, schemes: readonly string[]): ServePage {
  const built = !page.startsWith("http:");
  // Made once for the life of the handler, since neither the schemes nor the host change between
  // requests.
  const policy = contentPolicy(schemes, built ? null : new URL(page).host);
  const serve = built ? fromFolder(page) : fromServer(page);
  return (request, response, path) => {
    // Set before either way of serving runs: the later writeHead calls add their headers to this
    // one and don't replace it.
    response.setHeader("Content-Security-Policy", policy);
    if (request.method === "GET") serve(request, response, path);
    else refuse(response, 405);
  };
}

function contentPolicy(schemes: readonly string[], development: string | null): string {
  const media = schemes.join(" ");
  // The development server puts a script and styles into the page, and talks to it by a socket.
  const inline = development ? " 'unsafe-inline'" : "";
  const socket = development ? ` ws://${development}` : "";
  // A kind of content that isn't named falls back to 'none'. The last three directives have no
  // such fallback, so each has to be written out.
  return [
    "default-src 'none'",
    `script-src 'self'${inline}`,
    `style-src 'self'${inline}`,
    "style-src-attr 'unsafe-inline'",
    "font-src 'self' data:",
    `img-src 'self' data: blob: ${media}`,
    `media-src 'self' blob: ${media}`,
    `connect-src 'self'${socket}`,
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join("; ");
}

function fromFolder(index: string): ServePage {
  const folder = dirname(index);
  return async (_request, response, path) => {
    try {
      // An empty path means the index file, and "?v=2" counts as empty because the query is cut
      // off first. A malformed percent sequence throws here and ends as 404.
      const name = decodeURIComponent(path.replace(/\?.*/, "")) || basename(index);
      const file = await realpath(join(folder, name));
      const type = TYPES.get(extname(file));
      // Both sides are compared with their links resolved. The separator matters: for the folder
      // /app/page, /app/page-old/x.js begins alike but lies outside.
      if (!type || !file.startsWith((await realpath(folder)) + sep)) return refuse(response, 404);
      const content = createReadStream(file);
      // The 200 waits for the file to be open. Errors of the stream come as events that the catch
      // below never sees, so they end the connection instead.
      content.on("open", () => {
        response.writeHead(200, { "Content-Type": type, "Cache-Control": "no-cache" });
        pipeline(content, response, () => {});
      });
      content.on("error", () => response.destroy());
    } catch {
      refuse(response, 404);
    }
  };
}

function fromServer(origin: string): ServePage {
  return (request, response, path) => {
    const { accept = "*/*" } = request.headers;
    const asked = ask(new URL(`/${path}`, origin), { headers: { accept } }, (answer) => {
      const { "content-type": type = "text/plain" } = answer.headers;
      response.writeHead(answer.statusCode ?? 502, { "Content-Type": type });
      answer.pipe(response);
    });
    asked.on("error", () => response.destroy());
    asked.end();
  };
}
