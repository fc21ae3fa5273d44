/** One window's line to the page in it: the page's calls, and the events sent to it. */
import type { WebSocket } from "ws";
import { type Call, createNewsEncoder, decode, type News } from "../../../shared/wire.ts";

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
  /** Of the page that is there, or else of the next one. */
  let encode = createNewsEncoder();
  /** What the next page is told first. */
  let waiting: Uint8Array[] = [];

  async function take(socket: WebSocket, [id, channel, args]: Call): Promise<void> {
    // An earlier page waits for nothing more.
    const tell = (news: News): void => {
      if (socket === current) socket.send(encode(news));
    };
    try {
      tell(["answer", id, await answer(channel, args)]);
    } catch (error) {
      tell(["refusal", id, error instanceof Error ? error.message : String(error)]);
    }
  }

  function disconnect(): void {
    const socket = current;
    if (!socket) return;
    current = null;
    encode = createNewsEncoder();
    socket.terminate();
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
        if (current === socket) disconnect();
      });
      for (const news of waiting) socket.send(news);
      waiting = [];
    },

    send(channel, payload) {
      const news = encode(["event", channel, payload]);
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
