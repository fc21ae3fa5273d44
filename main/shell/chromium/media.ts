/**
 * Schemes of the application's own. Chromium can't be taught one from outside, so a request for
 * such an address is held up and sent on to a secret path of the server on this machine, where
 * players may seek and stream as on any web server.
 */
import type { IncomingMessage, ServerResponse } from "node:http";
import { MEDIA_POLICY } from "../contentPolicy.ts";
import type { MediaScheme } from "../types.ts";
import { drawSecret, isSecret, ORIGIN, pass, refuse, type Server } from "./server.ts";

export interface Media extends MediaScheme {
  /** The registered schemes, as "tarn:". */
  schemes(): readonly string[];
  /** Where a request for an address of such a scheme is sent on to. */
  forward(url: string): string;
}

type Answer = (request: Request) => Response | Promise<Response>;

export function createMedia(
  server: Server,
  isFromPage: (request: IncomingMessage) => boolean,
): Media {
  const secret = drawSecret();
  const answers = new Map<string, Answer | null>();

  async function serve(request: IncomingMessage, response: ServerResponse, path: string) {
    const url = decodeURIComponent(path);
    const answer = answers.get(new URL(url).protocol);
    if (!answer) return refuse(response, 404);
    const { range } = request.headers;
    const gone = new AbortController();
    response.on("close", () => gone.abort());
    const given = await answer(
      new Request(url, { headers: range ? { Range: range } : {}, signal: gone.signal }),
    );
    given.headers.set("Content-Security-Policy", MEDIA_POLICY);
    await pass(given, response);
  }

  server.route("media", (request, response, rest) => {
    const [given, url = ""] = rest.split("/");
    if (!isSecret(secret, given)) return refuse(response, 403);
    // A player drops a request whenever it seeks, and a file may end under the reader.
    serve(request, response, url).catch(() => response.destroy());
  });
  // The page's own `fetch` knows no such address, so its bridge script asks here.
  server.route("fetched", (request, response, url) => {
    if (!isFromPage(request)) return refuse(response, 403);
    serve(request, response, url).catch(() => response.destroy());
  });

  return {
    registerScheme: (scheme) => void answers.set(`${scheme}:`, null),
    handleScheme: (scheme, answer) => void answers.set(`${scheme}:`, answer),
    schemes: () => [...answers.keys()],
    forward: (url) => `${ORIGIN}/media/${secret}/${encodeURIComponent(url)}`,
  };
}
