/**
 * What travels between the window and the main process, as bytes. Not JSON: a member or an argument
 * that is there without a value means something else than one that is absent, and both arrive.
 */
import { Encoder } from "cbor-x";

// Without records the library writes plain maps, and compiles no code, which the window forbids.
const codec = new Encoder({ useRecords: false });

export function encode(value: unknown): Uint8Array {
  return codec.encode(value);
}

export function decode(bytes: Uint8Array): unknown {
  return codec.decode(bytes);
}

/** From the window: a call, and the number that its answer carries. */
export type Call = readonly [id: number, channel: string, args: readonly unknown[]];

/** From main: how a call ended, or an event on a channel. */
export type News =
  | readonly ["answer", id: number, value: unknown]
  | readonly ["refusal", id: number, message: string]
  | readonly ["event", channel: string, payload: unknown];
