/** Main's side of the bridge: the line to the page of each window, and which page may ask. */
import type { IncomingMessage } from "node:http";
import { type WebSocket, WebSocketServer } from "ws";
import { encode } from "../../../shared/wire.ts";
import { createChannels } from "../channels.ts";
import { createLink, type Link, type PageEnd } from "../link.ts";
import type { Bridge } from "../types.ts";
import { drawSecret, isSecret, ORIGIN, refuse, refuseUpgrade, type Server } from "./server.ts";

/** What the bridge script tells the host itself, by channel. */
type OwnChannels = Readonly<Record<string, (...args: readonly unknown[]) => unknown>>;

interface Line extends Link {
  /** Known to the bridge script of one window alone. */
  readonly secret: string;
  end(): void;
}

export interface BridgeHost extends Bridge {
  /** Whether a request carries the secret of a window's bridge script. */
  isFromPage(request: IncomingMessage): boolean;
  openLine(own: OwnChannels): Line;
}

export function createBridge(server: Server): BridgeHost {
  const channels = createChannels();
  const lines = new Set<Line>();
  // A pasted script or a whole project passes in one message.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 0 });

  const lineOf = (secret: string | undefined) =>
    [...lines].find((line) => isSecret(line.secret, secret));

  const isFromPage = (request: IncomingMessage) =>
    lineOf(request.headers.authorization) !== undefined;

  server.route("boot", (request, response, rest) => {
    // A page sends its origin with every POST.
    const ours = request.method === "POST" && request.headers.origin === ORIGIN;
    if (!ours || !isFromPage(request)) return refuse(response, 403);
    const answer = channels.read(decodeURIComponent(rest));
    if (answer === undefined) return refuse(response, 404);
    // First: one that can't be sent is refused, which a head that has left would forbid.
    const bytes = encode(answer);
    response.writeHead(200, { "Cache-Control": "no-store" }).end(bytes);
  });

  server.onUpgrade((request, socket, head) => {
    // A page can't add a header to this request, but it can name protocols.
    const [, secret] = request.headers["sec-websocket-protocol"]?.split(", ") ?? [];
    const line = lineOf(secret);
    if (!line) return refuseUpgrade(socket);
    sockets.handleUpgrade(request, socket, head, (page) => line.connect(endOf(page)));
  });

  return {
    isFromPage,
    handle: channels.handle,
    answerSync: channels.answerSync,

    openLine(own) {
      const link = createLink((channel, args) => {
        const answer = Object.hasOwn(own, channel) ? own[channel] : undefined;
        return answer ? answer(...args) : channels.call(channel, args);
      });
      const line: Line = {
        ...link,
        secret: drawSecret(),
        end() {
          lines.delete(line);
          link.disconnect();
        },
      };
      lines.add(line);
      return line;
    },
  };
}

function endOf(socket: WebSocket): PageEnd {
  socket.on("error", () => socket.terminate());
  return {
    post: (message) => socket.send(message),
    close: () => socket.terminate(),
    listen(hear, closed) {
      socket.on("message", (message: Buffer) => hear(message));
      socket.on("close", closed);
    },
  };
}
