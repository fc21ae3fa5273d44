/**
 * The server on this machine's own address that the windows load from. Everything but the page
 * itself asks for a secret; the address and its port are no secret, so whoever else finds them
 * gets the window's empty page and nothing more.
 */
import { randomBytes, timingSafeEqual } from "node:crypto";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { type Duplex, Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import type { ReadableStream } from "node:stream/web";

/** Takes the requests of one path, given what follows it in the address. */
type Route = (request: IncomingMessage, response: ServerResponse, rest: string) => void;

export interface Server {
  /** The port it listens on, another at each start; from `listen()` on. */
  readonly port: number;
  /** Whoever needs the port may ask: it listens once. */
  listen(): Promise<void>;
  /** Serves what begins with `/name/`; the name "" serves every other path. */
  route(name: string, take: Route): void;
  /** Takes the one upgrade there is, already checked to come from a page of this origin. */
  onUpgrade(take: (request: IncomingMessage, socket: Duplex, head: Buffer) => void): void;
}

/**
 * What the windows know this server as, whatever its port: Chromium leads them there. What a page
 * stores belongs to its address, and has to be there at the next start.
 */
export const ORIGIN = "http://127.0.0.1:6486";

export function createLoopbackServer(): Server {
  const routes = new Map<string, Route>();
  let port = 0;
  let listening: Promise<void> | undefined;
  const ours = (request: IncomingMessage) => `http://${request.headers.host}` === ORIGIN;

  const server = createServer((request, response) => {
    response.setHeader("X-Content-Type-Options", "nosniff");
    response.setHeader("Referrer-Policy", "no-referrer");
    const path = (request.url ?? "/").slice(1);
    const [, name = "", rest = ""] = /^([^/]+)\/(.*)$/.exec(path) ?? [];
    const route = routes.get(name);
    // Another host name that leads here is a foreign page's way around the browser's own rules.
    if (!ours(request)) return refuse(response, 403);
    try {
      if (name && route) route(request, response, rest);
      else routes.get("")?.(request, response, path);
    } catch (error) {
      // One answer that fails must not end the desk with everything that runs in it.
      console.error(error);
      refuse(response, 500);
    }
  });

  return {
    get port() {
      return port;
    },
    listen() {
      listening ??= new Promise((resolve, reject) => {
        server.on("error", reject);
        server.listen(0, "127.0.0.1", () => {
          port = (server.address() as AddressInfo).port;
          resolve();
        });
      });
      return listening;
    },
    route: (name, take) => void routes.set(name, take),
    onUpgrade(take) {
      server.on("upgrade", (request, socket, head) => {
        if (ours(request) && request.headers.origin === ORIGIN) take(request, socket, head);
        else refuseUpgrade(socket);
      });
    },
  };
}

/** Passes an answer on to the page, as it comes; one that breaks off does so there too. */
export async function pass(given: Response, response: ServerResponse): Promise<void> {
  response.writeHead(given.status, Object.fromEntries(given.headers));
  if (!given.body) return void response.end();
  const body = Readable.fromWeb(given.body as ReadableStream);
  await pipeline(body, response).catch(() => response.destroy());
}

export function refuse(response: ServerResponse, status: 403 | 404 | 405 | 500): void {
  response.writeHead(status).end();
}

export function refuseUpgrade(socket: Duplex): void {
  // Nobody else listens by now, and a visitor that has gone already must not end the desk.
  socket.on("error", () => {});
  socket.end("HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n");
}

export function drawSecret(): string {
  return randomBytes(32).toString("hex");
}

export function isSecret(secret: string, given: string | undefined): boolean {
  const expected = Buffer.from(secret);
  const actual = Buffer.from(given ?? "");
  return expected.length === actual.length && timingSafeEqual(expected, actual);
}
