// The sign-in with OpenRouter in a real browser, against the stand-in for its service.
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { mockEndpoints } from "../main/providers/hosts.ts";
import { AUTH_URL, exchangeCode } from "../main/providers/openrouter/authorization.ts";
import { type SignIn, signInWithOpenRouter } from "../main/providers/signIn.ts";
import { tm } from "../main/strings/lookup.ts";
import { type Mock, startMock } from "../mock/server.ts";

/**
 * Runs `signInWithOpenRouter` with a real browser whose visits go to a local mock. `start` begins
 * an attempt and waits for the question, a test then answers by a link or lets it lapse, and
 * `attempt.done` gives the result. Mock and browser last for the whole file, page and attempt for
 * one test.
 */
let mock: Mock;
let browser: Browser;
let page: Page;
let attempt: SignIn;

beforeAll(async () => {
  mock = await startMock();
  const executablePath = process.env.MIVO_CHROMIUM ?? "chromium";
  // Here and for the page, 0 turns Playwright's own time limit off, which leaves the test runner's
  // limits to end a wait.
  browser = await chromium.launch({ executablePath, timeout: 0 });
});
beforeEach(async () => {
  page = await browser.newPage();
  page.setDefaultTimeout(0);
});
afterEach(async () => {
  // Runs after settled attempts too, so that none is left waiting when a test fails halfway.
  attempt.cancel();
  await page.close();
  vi.useRealTimers();
});
afterAll(async () => {
  // Either may be unset if `beforeAll` failed before reaching it.
  await browser?.close();
  await mock?.close();
});

/** Until the browser shows OpenRouter's question. */
async function start(): Promise<void> {
  attempt = signInWithOpenRouter({
    label: "Mivo",
    openBrowser: async (url) => {
      // Only the address of the service is swapped; the parameters that follow it reach the mock
      // as they were made.
      await page.goto(url.replace(AUTH_URL, `${mock.origin}/openrouter/auth`));
    },
    page: (message) => `<!doctype html><title>Mivo</title><p>${tm(`callback.${message}`)}`,
    exchange: exchangeCode(mockEndpoints(mock.origin).openrouter),
  });
  await page.getByText("An application asks for a key").waitFor();
}

const answer = (choice: "Authorize" | "Refuse") => page.getByRole("link", { name: choice }).click();
const says = (message: "done" | "noAuth") => page.getByText(tm(`callback.${message}`)).waitFor();

test("done: the desk has its key, and the browser says so", async () => {
  await start();
  await answer("Authorize");
  expect(await attempt.done).toEqual({ ok: true, key: expect.stringMatching(/^sk-or-v1-/) });
  await says("done");
});

test("refused by the creator", async () => {
  await start();
  await answer("Refuse");
  expect(await attempt.done).toEqual({ ok: false, code: "no_code" });
  await says("noAuth");
});

test("refused by OpenRouter", async () => {
  mock.script("openrouter", "exchange", { status: 403 });
  await start();
  await answer("Authorize");
  expect(await attempt.done).toEqual({ ok: false, code: "exchange_refused" });
});

test("cancelled: a creator who authorizes afterwards finds nobody", async () => {
  await start();
  attempt.cancel();
  expect(await attempt.done).toEqual({ ok: false, code: "cancelled" });
  // Forgets the requests that opening the question made, so the last check counts only what
  // follows the click.
  mock.requests.length = 0;
  await answer("Authorize");
  // The browser's own error page shows that nothing answers at the callback address any more.
  await page.waitForURL(/^chrome-error:/);
  expect(mock.requests).toEqual([]);
});

test("timed out: nobody answers in the browser for five minutes", async () => {
  // The timers are replaced before `start`, so that the attempt's own limit is set on the false
  // clock. That clock also moves along with real time, and the jump below adds 300,000 ms.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  await start();
  await vi.advanceTimersByTimeAsync(5 * 60_000);
  expect(await attempt.done).toEqual({ ok: false, code: "timeout" });
});
