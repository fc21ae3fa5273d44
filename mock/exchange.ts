import type { IncomingHttpHeaders } from "node:http";
import type { Memory } from "./memory.ts";

/** What passes between the server, which speaks HTTP, and the services, each of which speaks its own protocol. */

export type Fields = Readonly<Record<string, unknown>>;

export interface Asked {
  method: string;
  /** Below the service's own part of the address: "/api/v1/images". */
  path: string;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** A JSON body, or a form's fields; empty when there is none. */
  body: unknown;
}

/** What a request is for, the same word for every service. */
export type Operation =
  | "picture"
  | "clip"
  | "speech"
  | "revoice"
  | "music"
  | "text"
  /** How a job stands. */
  | "poll"
  /** A finished output. */
  | "file"
  | "models"
  | "prices"
  | "voices"
  | "account"
  | "key"
  /** The page on which a creator signs in. */
  | "consent"
  /** A sign-in's code for a key. */
  | "exchange"
  /** A creator's note to the maker, what became of it, and its removal. */
  | "note"
  | "answer"
  | "removal"
  /** A month's usage counts. */
  | "month";

export type Reply =
  | { json: unknown; status?: number; headers?: Readonly<Record<string, string>> }
  | { bytes: Uint8Array; mediaType: string }
  /** Server-sent events, one after the other. */
  | { events: readonly string[] };

/**
 * How one request is to end, other than well. Members go together: a job can fail and cost something all
 * the same.
 */
export interface Turn {
  delayMs?: number;
  /** It is answered once this is done. */
  after?: Promise<unknown>;
  /**
   * "reset-before" drops the connection with nothing done; "reset-after", "cut" and "stall" do the work, then
   * drop it unanswered, drop it in the middle of the answer, or fall silent there; "silent" never answers.
   */
  ends?: "reset-before" | "reset-after" | "cut" | "stall" | "silent";
  /** An answer in place of the service's own: nothing is done. */
  status?: number;
  body?: unknown;
  headers?: Readonly<Record<string, string>>;
  redirect?: string;
  /** What a job comes to. A vanished one is no longer known to its service. */
  job?: "fails" | "vanishes";
  /** What the service reports to have charged, in place of its price. */
  costUsd?: number;
  /** What comes in place of the picture, clip or recording. */
  media?: Uint8Array;
  /** What a model writes in place of its own answer. */
  text?: string;
  /** The model reaches its length limit: without a `text` of its own after no more than thinking. */
  capped?: true;
  /** The model's filter ends its answer before the first word. */
  refuses?: true;
}

export interface Account {
  /** What was paid in, in USD. */
  credits: number;
  used: number;
  /** The most that the key may spend; null when it has no limit. */
  keyLimit: number | null;
}

/** One thing that a service took on, and what it charged. */
export interface Work {
  operation: Operation;
  model: string;
  prompt: string;
  costUsd: number;
}

/** What is to be made, at the service's price. */
export interface Order extends Omit<Work, "costUsd"> {
  usd: number;
}

export interface Frame {
  width: number;
  height: number;
}

export interface PictureOrder extends Frame {
  prompt: string;
  /** What else was asked for, behind the words at the foot. */
  note: string;
}

export interface ClipOrder extends PictureOrder {
  seconds: number;
  sound: boolean;
  /** The picture that the clip begins with. */
  firstFrame?: Uint8Array | undefined;
  /** A recording that is heard in it. */
  speech?: Uint8Array | undefined;
}

/** Work that a service does after it has answered: a picture, or a clip. */
export interface Job {
  id: string;
  costUsd: number;
  turn: Turn;
  order: PictureOrder | ClipOrder;
  readyAt: number;
}

export type JobState = "running" | "done" | "failed";

export interface Jobs {
  start(job: Omit<Job, "readyAt">): Job;
  /** Undefined: the service knows no such job, or no longer. */
  find(id: string): Job | undefined;
  stateOf(job: Job): Promise<JobState>;
  output(job: Job): Promise<Uint8Array>;
  /** The output as a download. */
  file(id: string): Promise<Reply>;
}

/** What the services share. */
export interface Desk {
  /** Where this service answers, without its own path. */
  origin: string;
  account: Account;
  jobs: Jobs;
  /** What creators wrote to the maker, by its id. */
  notes: Memory<Fields>;
  /** Books an order on the service's account, and answers its cost. */
  charge(order: Order, turn: Turn): number;
}

export interface Route {
  operation: Operation;
  answer: (turn: Turn) => Reply | Promise<Reply>;
}

/** Finds what answers a request. Undefined: the service has no such address. */
export type Service = (asked: Asked, desk: Desk) => Route | undefined;

const isFields = (value: unknown): value is Fields => typeof value === "object" && value !== null;

export const fields = (value: unknown): Fields => (isFields(value) ? value : {});
export const text = (value: unknown): string => (typeof value === "string" ? value : "");
export const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** The bytes that a data URL carries. */
export const dataOf = (url: unknown): Uint8Array =>
  Buffer.from(text(url).replace(/^data:[^,]*;base64,/, ""), "base64");

/** Ends a request with a service's own words of refusal. */
export class Refused extends Error {
  readonly status: number;
  readonly body: unknown;

  constructor(status: number, message: string, body: unknown = { error: { message } }) {
    super(message);
    this.status = status;
    this.body = body;
  }
}

export function bearer({ headers }: Asked): void {
  if (!/^Bearer \S+$/.test(headers.authorization ?? "")) {
    throw new Refused(401, "No API key was given.");
  }
}
