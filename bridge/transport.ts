/**
 * The page's end of the line to main. Nothing but the object that `expose` gives reaches the window:
 * what this file holds, the secret first of all, stays in the bridge script's own scope.
 */
import { type Call, createNewsDecoder, decode, encode } from "../shared/wire.ts";
import { secret } from "./host.ts";

interface Waiting {
  resolve(value: unknown): void;
  reject(error: Error): void;
}

type Listener = (payload: unknown) => void;

const CLOSED = "The line to Mivo is closed";

const socket = new WebSocket(`ws://${location.host}/`, ["mivo", secret]);
socket.binaryType = "arraybuffer";

const readNews = createNewsDecoder();
const waiting = new Map<number, Waiting>();
const listeners = new Map<string, Set<Listener>>();
let lastId = 0;
/** Calls made before the line is open, then none. */
let early: Uint8Array<ArrayBuffer>[] | null = [];
/** Events that came before the page listened to any, then none. */
let unheard: [channel: string, payload: unknown][] | null = [];

socket.onopen = () => {
  for (const call of early ?? []) socket.send(call);
  early = null;
};

socket.onmessage = ({ data }) => {
  const news = readNews(new Uint8Array(data));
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
};

socket.onclose = () => {
  early = null;
  for (const call of waiting.values()) call.reject(new Error(CLOSED));
  waiting.clear();
};

function tell(channel: string, payload: unknown): void {
  for (const listener of [...(listeners.get(channel) ?? [])]) listener(payload);
}

export function invoke(channel: string, ...args: unknown[]): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const id = ++lastId;
    const call = Uint8Array.from(encode([id, channel, args] satisfies Call));
    waiting.set(id, { resolve, reject });
    if (early) early.push(call);
    else if (socket.readyState === WebSocket.OPEN) socket.send(call);
    else reject(new Error(CLOSED));
  });
}

/** Tells the host something that asks for no answer. */
export function note(channel: string, ...args: unknown[]): void {
  // The last notes of a page that goes arrive nowhere.
  invoke(channel, ...args).catch(() => {});
}

/** Listens to a channel; the answer ends this subscription alone. */
export function on(channel: string, listener: Listener): () => void {
  const own: Listener = (payload) => listener(payload);
  listeners.set(channel, (listeners.get(channel) ?? new Set()).add(own));
  // The window's parts subscribe together; what came until then is for all of them.
  if (unheard) setTimeout(hearEarly);
  return () => void listeners.get(channel)?.delete(own);
}

function hearEarly(): void {
  const events = unheard ?? [];
  unheard = null;
  for (const [channel, payload] of events) tell(channel, payload);
}

/** Holds the page up until main has answered: for what the first frame can't do without. */
export function bootSync(channel: string): unknown {
  const request = new XMLHttpRequest();
  request.open("POST", `/boot/${encodeURIComponent(channel)}`, false);
  request.setRequestHeader("Authorization", secret);
  // A synchronous request gives text only: this type keeps each byte in one character.
  request.overrideMimeType("text/plain; charset=x-user-defined");
  request.send();
  if (request.status !== 200) throw new Error(`Mivo did not answer ${channel}`);
  return decode(bytesOf(request.responseText));
}

/** Counted by hand: a large show has millions of them, which an iterator takes a second for. */
function bytesOf(text: string): Uint8Array {
  const bytes = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) bytes[i] = text.charCodeAt(i);
  return bytes;
}

/** The path of a file or folder that was dropped on the window; "" for one the page made itself. */
export async function pathForFile(file: File): Promise<string> {
  const name = `mivo-${crypto.randomUUID()}`;
  Object.defineProperty(globalThis, name, { value: file, configurable: true });
  try {
    return String(await invoke("shell:file", name));
  } finally {
    Reflect.deleteProperty(globalThis, name);
  }
}

export function expose(name: string, object: object): void {
  Object.defineProperty(globalThis, name, { value: Object.freeze(object), enumerable: true });
}
