/** One window's line to the page in it: the page's calls, and the events sent to it. */
import type { WebSocket } from "ws";
import { type Call, decode, encode, type News } from "../../../shared/wire.ts";

export interface Link {
  /** Takes the socket of a page that has just loaded; an earlier page's socket ends. */
  connect(socket: WebSocket): void;
  /** Ends the page's socket: what is sent from here on waits for the next page. */
  disconnect(): void;
  send(channel: string, payload: unknown): void;
}

type Answer = (channel: string, args: readonly unknown[]) => unknown;

export function createLink(answer: Answer): Link {
  let current: WebSocket | null = null;
  let waiting: Uint8Array[] = [];

  async function take(socket: WebSocket, [id, channel, args]: Call): Promise<void> {
    let news: Uint8Array;
    try {
      news = encode(["answer", id, await answer(channel, args)] satisfies News);
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      news = encode(["refusal", id, message] satisfies News);
    }
    socket.send(news);
  }

  function disconnect(): void {
    current?.terminate();
    current = null;
  }

  return {
    disconnect,

    connect(socket) {
      disconnect();
      current = socket;
      socket.on("message", (bytes: Buffer) => {
        const call = readCall(bytes);
        if (call) void take(socket, call);
        else socket.close();
      });
      socket.on("error", () => socket.terminate());
      socket.on("close", () => {
        if (current === socket) current = null;
      });
      for (const news of waiting) socket.send(news);
      waiting = [];
    },

    send(channel, payload) {
      const news = encode(["event", channel, payload] satisfies News);
      if (current) current.send(news);
      else waiting.push(news);
    },
  };
}

function readCall(bytes: Uint8Array): Call | null {
  let value: unknown;
  try {
    value = decode(bytes);
  } catch {
    return null;
  }
  if (!Array.isArray(value) || value.length !== 3) return null;
  const [id, channel, args] = value;
  const isCall = Number.isInteger(id) && typeof channel === "string" && Array.isArray(args);
  return isCall ? [id, channel, args] : null;
}
