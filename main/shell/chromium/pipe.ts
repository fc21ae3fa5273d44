/** Chromium's debugging protocol over the two pipes that only its parent process holds. */
import type { Readable, Writable } from "node:stream";
import { Emitter } from "../emitter.ts";
import type { Emits } from "../types.ts";
import type { Protocol } from "./protocol.ts";

type Method = keyof Protocol.CommandParameters & keyof Protocol.CommandReturnValues;
type ProtocolEvents = Protocol.EventMap;

/** One target's own conversation: a page, or the browser itself. */
export interface Session extends Emits<ProtocolEvents> {
  /** Rejects with Chromium's words, or when the target or the browser has gone. */
  send<M extends Method>(
    method: M,
    params?: Protocol.CommandParameters[M],
  ): Promise<Protocol.CommandReturnValues[M]>;
  /** Settles when the target or the whole browser has gone. */
  readonly ended: Promise<void>;
}

export interface Connection {
  /** The browser's own session. */
  readonly browser: Session;
  /** The session of a target that was attached under this id. */
  session(id: string): Session;
}

interface Waiting {
  readonly sessionId: string | undefined;
  resolve(result: unknown): void;
  reject(error: Error): void;
}

interface Open {
  readonly events: Emitter<ProtocolEvents>;
  end(): void;
}

interface Message {
  readonly id?: number;
  readonly sessionId?: string;
  readonly method?: string;
  readonly params?: unknown;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
}

const END = 0;

export function connect(input: Writable, output: Readable): Connection {
  const waiting = new Map<number, Waiting>();
  const sessions = new Map<string | undefined, Open>();
  let lastId = 0;

  function open(sessionId: string | undefined): Session {
    const events = new Emitter<ProtocolEvents>();
    const ended = new Promise<void>((end) => sessions.set(sessionId, { events, end }));
    return {
      ended,
      on: (event, listener) => events.on(event, listener),
      send: <M extends Method>(method: M, params?: Protocol.CommandParameters[M]) =>
        new Promise<Protocol.CommandReturnValues[M]>((resolve, reject) => {
          if (!input.writable || !sessions.has(sessionId)) {
            reject(new Error(`${method}: the page has closed`));
            return;
          }
          const id = ++lastId;
          waiting.set(id, {
            sessionId,
            resolve: (result) => resolve(result as Protocol.CommandReturnValues[M]),
            reject,
          });
          input.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
        }),
    };
  }

  /** Ends the commands that no answer will come for. */
  function drop(gone: (sessionId: string | undefined) => boolean): void {
    for (const [id, command] of waiting) {
      if (!gone(command.sessionId)) continue;
      waiting.delete(id);
      command.reject(new Error("the page has closed"));
    }
    for (const [sessionId, session] of sessions) {
      if (!gone(sessionId)) continue;
      sessions.delete(sessionId);
      session.end();
    }
  }

  function receive(message: Message): void {
    if (message.id !== undefined) {
      const command = waiting.get(message.id);
      waiting.delete(message.id);
      if (message.error) command?.reject(new Error(message.error.message));
      else command?.resolve(message.result);
      return;
    }
    // Chromium is the only writer of this pipe, and the types are those of its version.
    const event = message.method as keyof ProtocolEvents;
    const params = [message.params] as ProtocolEvents[typeof event];
    sessions.get(message.sessionId)?.events.emit(event, ...params);
    if (event === "Target.detachedFromTarget") {
      const { sessionId } = message.params as Protocol.Target.detachedFromTargetPayload;
      drop((id) => id === sessionId);
    }
  }

  let pending: Buffer[] = [];
  output.on("data", (chunk: Buffer) => {
    let start = 0;
    for (let end = chunk.indexOf(END); end >= 0; end = chunk.indexOf(END, start)) {
      const text = Buffer.concat([...pending, chunk.subarray(start, end)]).toString("utf8");
      pending = [];
      start = end + 1;
      receive(JSON.parse(text));
    }
    if (start < chunk.length) pending.push(chunk.subarray(start));
  });
  output.on("close", () => drop(() => true));
  // The browser may end between two writes; its end is told by the process itself.
  input.on("error", () => {});
  output.on("error", () => {});

  return { browser: open(undefined), session: open };
}

/** A session that can be used before its target is there: what is sent waits for it. */
export function sessionOf(opening: Promise<{ readonly session: Session }>): Session {
  return {
    on(event, listener) {
      let stop: (() => void) | null = () => {};
      opening.then(
        ({ session }) => {
          if (stop) stop = session.on(event, listener);
        },
        () => {},
      );
      return () => {
        stop?.();
        stop = null;
      };
    },
    send: async (method, params) => (await opening).session.send(method, params),
    ended: opening.then(
      ({ session }) => session.ended,
      () => {},
    ),
  };
}
