/** The page's end of the line to main: its calls with their answers, and the events that it listens to. */
import { type Call, createNewsDecoder, decode, encode } from "../shared/wire.ts";
import type { Line } from "./host.ts";

interface Waiting {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

type Listener = (payload: unknown) => void;

export interface Transport {
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  /** Tells the host something that asks for no answer. */
  note(channel: string, ...args: unknown[]): void;
  /** Listens to a channel; the answer ends this subscription alone. */
  on(channel: string, listener: Listener): () => void;
  /** Holds the page up until main has answered: for what the first frame can't do without. */
  readSync(channel: string): unknown;
}

const CLOSED = "The line to Mivo is closed";

export function createTransport(line: Line): Transport {
  const readNews = createNewsDecoder();
  const waiting = new Map<number, Waiting>();
  const listeners = new Map<string, Set<Listener>>();
  let lastId = 0;
  let isClosed = false;
  /** Events that came before the page listened to any, then none. */
  let unheard: [channel: string, payload: unknown][] | null = [];

  line.listen(hear, () => {
    isClosed = true;
    for (const call of waiting.values()) call.reject(new Error(CLOSED));
    waiting.clear();
  });

  function hear(message: Uint8Array): void {
    const news = readNews(message);
    if (news[0] === "event") {
      const [, channel, payload] = news;
      if (unheard) unheard.push([channel, payload]);
      else tell(channel, payload);
      return;
    }
    const [outcome, id, value] = news;
    const call = waiting.get(id);
    waiting.delete(id);
    if (outcome === "answer") call?.resolve(value);
    else call?.reject(new Error(value));
  }

  function tell(channel: string, payload: unknown): void {
    for (const listener of [...(listeners.get(channel) ?? [])]) listener(payload);
  }

  function hearEarly(): void {
    const events = unheard ?? [];
    unheard = null;
    for (const [channel, payload] of events) tell(channel, payload);
  }

  function invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (isClosed) throw new Error(CLOSED);
      const id = ++lastId;
      const call = Uint8Array.from(encode([id, channel, args] satisfies Call));
      waiting.set(id, { resolve, reject });
      line.send(call);
    });
  }

  return {
    invoke,
    note(channel, ...args) {
      // The last notes of a page that goes arrive nowhere.
      invoke(channel, ...args).catch(() => {});
    },
    on(channel, listener) {
      const own: Listener = (payload) => listener(payload);
      listeners.set(channel, (listeners.get(channel) ?? new Set()).add(own));
      // The window's parts subscribe together; what came until then is for all of them.
      if (unheard) setTimeout(hearEarly);
      return () => void listeners.get(channel)?.delete(own);
    },
    readSync(channel) {
      const answer = line.read(channel);
      if (!answer) throw new Error(`Mivo did not answer ${channel}`);
      return decode(answer);
    },
  };
}
