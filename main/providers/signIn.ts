import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import type { SignInEnd } from "../../shared/connections.ts";
import {
  authorizeUrl,
  callbackUrlFor,
  type Exchange,
  exchangeBody,
  newState,
  pkce,
  readCallback,
} from "./openrouter/authorization.ts";

/**
 * Connects an OpenRouter account without a key to copy: the browser signs the creator in and comes back to a server
 * that the desk runs on this Mac for as long as the attempt lasts.
 */

const WINDOW_MS = 5 * 60_000;
const EXCHANGE_MS = 30_000;

export type SignInOutcome = { ok: true; key: string } | { ok: false; code: SignInEnd };

/** What the browser shows when it comes back. */
export type CallbackMessage = "done" | "already" | "noAuth" | "unknown";

export interface SignInPorts {
  /** The name of the key in the creator's account. */
  label: string;
  openBrowser(url: string): Promise<void>;
  /** The page for a message. */
  page(message: CallbackMessage): string;
  exchange: Exchange;
}

export interface SignIn {
  done: Promise<SignInOutcome>;
  cancel(): void;
}

/** Starts one attempt. */
export function signInWithOpenRouter(ports: SignInPorts): SignIn {
  const { label, openBrowser, page, exchange } = ports;
  const { verifier, challenge } = pkce();
  const state = newState();
  const ending = new AbortController();
  const server = createServer(answer);
  let settle = (_outcome: SignInOutcome): void => {};
  const done = new Promise<SignInOutcome>((resolve) => {
    settle = resolve;
  });
  let answered = false;
  let strangers = false;
  let timer = failAfter(WINDOW_MS, () => (strangers ? "state_mismatch" : "timeout"));

  function end(outcome: SignInOutcome): void {
    if (ending.signal.aborted) return;
    ending.abort();
    clearTimeout(timer);
    server.close();
    server.closeAllConnections();
    settle(outcome);
  }

  const fail = (code: SignInEnd): void => end({ ok: false, code });

  function failAfter(ms: number, code: () => SignInEnd): NodeJS.Timeout {
    return setTimeout(() => fail(code()), ms).unref();
  }

  async function askCreator(): Promise<void> {
    const { port } = server.address() as AddressInfo;
    const callbackUrl = callbackUrlFor(`http://127.0.0.1:${port}`, state);
    try {
      await openBrowser(authorizeUrl(callbackUrl, challenge, label));
    } catch {
      fail("cancelled");
    }
  }

  async function trade(code: string): Promise<void> {
    try {
      const key = await exchange(exchangeBody(code, verifier), ending.signal);
      end(key === null ? { ok: false, code: "exchange_refused" } : { ok: true, key });
    } catch {
      fail("exchange_uncertain");
    }
  }

  function answer({ method, url = "" }: IncomingMessage, response: ServerResponse): void {
    const show = (status: number, message: CallbackMessage): ServerResponse =>
      response.writeHead(status, { "Content-Type": "text/html; charset=utf-8" }).end(page(message));

    if (method !== "GET") {
      response.writeHead(405, { Allow: "GET" }).end();
      return;
    }
    const callback = readCallback(url, state);
    // What follows from a callback waits until its page is out: an ending closes the browser's connections.
    if (callback.ok && answered) {
      show(200, "already");
    } else if (callback.ok) {
      answered = true;
      clearTimeout(timer);
      timer = failAfter(EXCHANGE_MS, () => "exchange_uncertain");
      show(200, "done").once("close", () => trade(callback.code));
    } else if (callback.code === "no_code" && !answered) {
      answered = true;
      show(400, "noAuth").once("close", () => fail("no_code"));
    } else {
      strangers ||= callback.code === "state_mismatch";
      show(400, "unknown");
    }
  }

  server.once("error", () => fail("cancelled"));
  server.listen(0, "127.0.0.1", askCreator).unref();
  return { done, cancel: () => fail("cancelled") };
}
