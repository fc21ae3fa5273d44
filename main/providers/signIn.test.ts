/*
 * Plays the browser's part in an OpenRouter sign-in: start catches the address that would be
 * opened, and its calls function sends callbacks to the local address named in it. Most tests pass
 * an exchange function of their own, while the last table runs exchangeCode against the mock
 * server. The current attempt is shared through one variable, so each start replaces it and the
 * hook after each test cancels it.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest";
import type { Turn } from "../../mock/exchange.ts";
import { type Mock, startMock } from "../../mock/server.ts";
import { mockEndpoints } from "./hosts.ts";
import { type Exchange, exchangeCode } from "./openrouter/authorization.ts";
import { type SignIn, type SignInOutcome, signInWithOpenRouter } from "./signIn.ts";

let mock: Mock;
let attempt: SignIn;
beforeAll(async () => {
  mock = await startMock();
});
// Cancelling also an attempt that has already ended is fine, and it keeps an open one from
// reaching into the next test. Real timers must come back, as some tests fake them.
afterEach(() => {
  attempt.cancel();
  vi.useRealTimers();
});
afterAll(() => mock.close());

const KEY = "sk-or-v1-made";
const makesKey: Exchange = async () => KEY;

/** Starts an attempt, and answers what the browser would open and how a callback is taken. */
async function start(exchange: Exchange = makesKey) {
  // Resolves once the browser would open, by which time attempt is assigned, so tests can use
  // attempt.done as soon as start returns.
  const opened = await new Promise<URL>((resolve) => {
    attempt = signInWithOpenRouter({
      label: "Mivo",
      openBrowser: async (url) => resolve(new URL(url)),
      // The page is just its message, so a callback's answer reads as status and message, such as
      // "200 done".
      page: (message) => message,
      exchange,
    });
  });
  const callbackUrl = new URL(opened.searchParams.get("callback_url") ?? "");
  // Starts from the callback address as it was given, so its other parameters stay. A null removes
  // one: { state: null } sends a callback without a state.
  const calls = async (change: Record<string, string | null>, init?: RequestInit) => {
    const url = new URL(callbackUrl);
    for (const [name, value] of Object.entries(change)) {
      if (value === null) url.searchParams.delete(name);
      else url.searchParams.set(name, value);
    }
    const response = await fetch(url, init);
    return `${response.status} ${await response.text()}`;
  };
  return { opened, callbackUrl, calls };
}

const GOOD = { code: "a code" };

test("the creator is asked at OpenRouter, and the code that comes back is worth a key once", async () => {
  // Replaced by the promise's resolve when the exchange is called, so the test decides when the
  // key arrives and can send a second callback while the first exchange is still open.
  let answer = (_key: string): void => {};
  const exchange = vi.fn<Exchange>(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  const { opened, callbackUrl, calls } = await start(exchange);
  expect(opened.origin + opened.pathname).toBe("https://openrouter.ai/auth");
  // A SHA-256 digest has 32 bytes, which make 43 characters of base64url without padding.
  expect(Object.fromEntries(opened.searchParams)).toEqual({
    callback_url: callbackUrl.href,
    code_challenge: expect.stringMatching(/^[\w-]{43}$/),
    code_challenge_method: "S256",
    key_label: "Mivo",
  });
  expect(callbackUrl.hostname).toBe("127.0.0.1");

  expect(await calls(GOOD)).toBe("200 done");
  expect(await calls({ code: "another code" })).toBe("200 already");
  await expect.poll(() => exchange).toHaveBeenCalledOnce();
  answer(KEY);
  expect(await attempt.done).toEqual({ ok: true, key: KEY });
  expect(exchange.mock.lastCall?.[0].code).toBe(GOOD.code);
  // Once the attempt is done, its address no longer takes connections.
  await expect(fetch(callbackUrl)).rejects.toThrow("fetch failed");
});

test("requests that belong to no attempt change nothing", async () => {
  const { callbackUrl, calls } = await start();
  expect((await fetch(new URL("/favicon.ico", callbackUrl))).status).toBe(400);
  expect(await calls({ state: "of another attempt", ...GOOD })).toBe("400 unknown");
  expect(await calls({ state: null })).toBe("400 unknown");
  const posted = await fetch(callbackUrl, { method: "POST", body: "code=stolen" });
  expect([posted.status, posted.headers.get("allow"), await posted.text()]).toEqual([
    405,
    "GET",
    "",
  ]);
  // The good callback still succeeds, which shows that none of the requests before it ended the
  // attempt or used it up.
  expect(await calls(GOOD)).toBe("200 done");
  expect(await attempt.done).toEqual({ ok: true, key: KEY });
});

test("coming back without a code ends the attempt, and the browser still gets its page", async () => {
  const { calls } = await start();
  expect(await calls({ code: "" })).toBe("400 noAuth");
  expect(await attempt.done).toEqual({ ok: false, code: "no_code" });
});

const WINDOW_MS = 5 * 60_000;

test.each([
  ["timeout", {}],
  ["state_mismatch", { state: "of another attempt" }],
])("after five minutes the attempt ends as %s", async (code, change) => {
  // Only these two timer functions are faked.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const { calls } = await start();
  // A foreign state does not end the attempt at once; it only changes the code given when the time
  // runs out.
  if ("state" in change) await calls(change);
  const ended = vi.fn();
  attempt.done.then(ended);
  // At 299,999 ms the attempt must still be open; the one millisecond after that ends it.
  await vi.advanceTimersByTimeAsync(WINDOW_MS - 1);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ended).toHaveBeenCalledWith({ ok: false, code });
});

test("an exchange has thirty seconds, and is stopped after them", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const asked = vi.fn<Exchange>(() => new Promise(() => {}));
  const { calls } = await start(asked);
  // The code arrives 1 ms before the window closes, and then thirty seconds pass. Ending as
  // exchange_uncertain, not as timeout, shows that the window no longer counts once an exchange
  // has begun.
  await vi.advanceTimersByTimeAsync(WINDOW_MS - 1);
  await calls(GOOD);
  await expect.poll(() => asked).toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await attempt.done).toEqual({ ok: false, code: "exchange_uncertain" });
  expect(asked.mock.lastCall?.[1].aborted).toBe(true);
});

test("an attempt that is cancelled, or whose browser did not open, ends as cancelled", async () => {
  await start();
  attempt.cancel();
  // The second cancel must neither throw nor change the outcome.
  attempt.cancel();
  expect(await attempt.done).toEqual({ ok: false, code: "cancelled" });
  attempt = signInWithOpenRouter({
    label: "Mivo",
    openBrowser: () => Promise.reject(new Error("no browser")),
    page: String,
    exchange: makesKey,
  });
  expect(await attempt.done).toEqual({ ok: false, code: "cancelled" });
});

const made = { ok: true, key: expect.stringMatching(/^sk-or-v1-/) };
const refused: SignInOutcome = { ok: false, code: "exchange_refused" };
const uncertain: SignInOutcome = { ok: false, code: "exchange_uncertain" };

// Refused stands for an exchange that surely gave no key, uncertain for one whose answer was lost
// on the way, when a key may have been made.
test.each<[string, Turn, unknown]>([
  ["a key", {}, made],
  ["401", { status: 401 }, refused],
  ["no key in the answer", { status: 200, body: { key: "" } }, refused],
  ["a redirect", { redirect: "/openrouter/api/v1/auth/keys" }, refused],
  ["a connection lost after sending", { ends: "reset-after" }, uncertain],
  ["half an answer", { ends: "cut" }, uncertain],
])("an exchange that ends with %s", async (_, turn, outcome) => {
  // The mock server is shared by all rows, so its list is emptied for the count at the end to
  // cover this exchange alone.
  mock.requests.length = 0;
  mock.script("openrouter", "exchange", turn);
  const { opened, calls } = await start(exchangeCode(mockEndpoints(mock.origin).openrouter));
  await calls({ code: opened.searchParams.get("code_challenge") });
  expect(await attempt.done).toEqual(outcome);
  // One request in every case: the redirect is not followed and a lost answer is not asked for
  // again.
  expect(mock.requests).toHaveLength(1);
});
