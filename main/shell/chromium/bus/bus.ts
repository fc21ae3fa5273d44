/**
 * A line to the desktop's message bus (D-Bus), where its services answer calls. By our own hand, since
 * `dbus-native` asks for Node.js 22 and its forks leave callers waiting when the bus goes away.
 */
import { once } from "node:events";
import { createConnection, type Socket } from "node:net";
import { type BusValue, decode, encode, Variant } from "./marshal.ts";

export interface Bus {
  /**
   * Resolves with the answer's values; rejects on an error answer, after ten seconds of silence,
   * or when the line closes.
   */
  call(target: Target, signature?: string, args?: readonly BusValue[]): Promise<BusValue[]>;
  /** The next signal of this name from an object. */
  signal(path: string, member: string): Promise<BusValue[]>;
  close(): void;
}

export interface Target {
  readonly destination: string;
  readonly path: string;
  readonly interface: string;
  readonly member: string;
}

/** A service that is there answers much sooner, even when it has to start first. */
const ANSWER_MS = 10_000;

const CALL = 1;
const ERROR = 3;
const SIGNAL = 4;
const FIELD = { path: 1, interface: 2, member: 3, replyTo: 5, destination: 6, signature: 8 };

interface Message {
  readonly type: number;
  readonly fields: ReadonlyMap<number, BusValue>;
  readonly body: BusValue[];
}

interface Waiting {
  resolve(body: BusValue[]): void;
  reject(error: Error): void;
}

/** Where the session's bus listens, as the environment tells; null where there is none. */
export function busAddress(env: NodeJS.ProcessEnv): string | null {
  for (const address of (env.DBUS_SESSION_BUS_ADDRESS ?? "").split(";")) {
    // Other keys may stand before the path, and a comma ends it: "unix:guid=ab,path=/run/my%20bus"
    // gives "/run/my bus".
    const [, kind, path] = /^unix:(?:.*,)?(path|abstract)=([^,]*)/.exec(address) ?? [];
    if (path) return (kind === "abstract" ? "\0" : "") + decodeURIComponent(path);
  }
  return env.XDG_RUNTIME_DIR ? `${env.XDG_RUNTIME_DIR}/bus` : null;
}

/**
 * Connects, signs in with lines of text, then attaches the reader of binary messages and says
 * Hello. The reader must come after the sign-in, or it would take the text answer for a message's
 * header.
 */
export async function connectBus(address: string): Promise<Bus> {
  const socket = createConnection(address);
  await once(socket, "connect");
  await signIn(socket);

  const waiting = new Map<number, Waiting>();
  const signals = new Map<string, Waiting>();
  let serial = 0;

  function receive({ type, fields, body }: Message): void {
    if (type === SIGNAL) {
      const name = `${fields.get(FIELD.path)} ${fields.get(FIELD.member)}`;
      signals.get(name)?.resolve(body);
      // `resolve` only queues the waiter's next step, so this runs before the waiter can ask for
      // the same name again.
      signals.delete(name);
      return;
    }
    // A message that answers nothing gives NaN here, which no call has as its serial.
    const id = Number(fields.get(FIELD.replyTo));
    const call = waiting.get(id);
    waiting.delete(id);
    if (type === ERROR) call?.reject(new Error(String(body[0] ?? "The call failed.")));
    else call?.resolve(body);
  }
  readMessages(socket, receive);
  // Node.js throws an error event that nobody listens to; the close event that follows rejects
  // whoever still waits.
  socket.on("error", () => {});
  socket.on("close", () => {
    for (const { reject } of [...waiting.values(), ...signals.values()]) {
      reject(new Error("The message bus has closed."));
    }
  });

  const bus: Bus = {
    call(target, signature = "", args = []) {
      const id = ++serial;
      socket.write(writeCall(id, target, signature, args));
      return new Promise((resolve, reject) => {
        waiting.set(id, { resolve, reject });
        // Keeps running after an answer, when its rejection has no effect; `unref` stops it from
        // holding the process open.
        setTimeout(
          () => reject(new Error(`${target.destination} does not answer.`)),
          ANSWER_MS,
        ).unref();
      });
    },
    // Holds one waiter for each path and member, without a time limit, and asks the bus for
    // nothing: `AddMatch` is the caller's part.
    signal: (path, member) =>
      new Promise((resolve, reject) => signals.set(`${path} ${member}`, { resolve, reject })),
    close: () => void socket.destroy(),
  };
  // The bus wants this call before any other.
  await bus.call(onBus("Hello"));
  return bus;
}

export const onBus = (member: string): Target => ({
  destination: "org.freedesktop.DBus",
  path: "/org/freedesktop/DBus",
  interface: "org.freedesktop.DBus",
  member,
});

/** The bus knows the process's user from the socket itself. */
async function signIn(socket: Socket): Promise<void> {
  // The user's number as decimal digits, each written in hex: 1000 becomes 31303030.
  const user = Buffer.from(String(process.getuid?.() ?? 0)).toString("hex");
  socket.write(`\0AUTH EXTERNAL ${user}\r\n`);
  const [answer] = await once(socket, "data", { signal: AbortSignal.timeout(ANSWER_MS) });
  if (!String(answer).startsWith("OK")) throw new Error("The message bus refuses this user.");
  socket.write("BEGIN\r\n");
}

function writeCall(
  serial: number,
  target: Target,
  signature: string,
  args: readonly BusValue[],
): Buffer {
  const body = encode(signature, args);
  const fields: BusValue[] = [
    [FIELD.path, new Variant("o", target.path)],
    [FIELD.interface, new Variant("s", target.interface)],
    [FIELD.member, new Variant("s", target.member)],
    [FIELD.destination, new Variant("s", target.destination)],
  ];
  if (signature) fields.push([FIELD.signature, new Variant("g", signature)]);
  const little = "l".charCodeAt(0);
  const header = encode("yyyyuua(yv)", [little, CALL, 0, 1, body.length, serial, fields]);
  // Zeros bring the header to a multiple of 8, where the body has to start: 61 bytes get -61 & 7 =
  // 3 more.
  return Buffer.concat([header, Buffer.alloc(-header.length & 7), body]);
}

/**
 * The part of a message that has a fixed size. The body's length at 4 and the field list's length
 * at 12 tell where the message ends.
 */
const HEAD = 16;

function readMessages(socket: Socket, receive: (message: Message) => void): void {
  let pending = Buffer.alloc(0);
  socket.on("data", (chunk: Buffer) => {
    pending = Buffer.concat([pending, chunk]);
    // One chunk may hold several messages or a piece of one; an unfinished rest stays in `pending`
    // until more arrives.
    while (pending.length >= HEAD) {
      // With a field list of 15 bytes, 16 + 15 + 7 = 38 is rounded down to 32, which steps over
      // one byte of padding.
      const bodyAt = (HEAD + pending.readUInt32LE(12) + 7) & ~7;
      const end = bodyAt + pending.readUInt32LE(4);
      if (pending.length < end) return;
      receive(readMessage(pending.subarray(0, bodyAt), pending.subarray(bodyAt, end)));
      pending = pending.subarray(end);
    }
  });
}

function readMessage(header: Buffer, body: Buffer): Message {
  const [, type, , , , , list] = decode("yyyyuua(yv)", header);
  const fields = new Map<number, BusValue>();
  for (const field of Array.isArray(list) ? list : []) {
    const [code, variant] = Array.isArray(field) ? field : [];
    if (variant instanceof Variant) fields.set(Number(code), variant.value);
  }
  const signature = String(fields.get(FIELD.signature) ?? "");
  return { type: Number(type), fields, body: decode(signature, Buffer.from(body)) };
}
