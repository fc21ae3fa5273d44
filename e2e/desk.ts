/** The built desk in a process of its own, started as a creator starts it, and the page in its window. */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { type Browser, chromium, type Page } from "playwright-core";
import type { Bridge, CHANNELS } from "../shared/bridge.ts";

export const ROOT = join(import.meta.dirname, "..");

type Calls = Pick<Bridge<unknown>, keyof typeof CHANNELS>;

export interface Desk {
  readonly process: ChildProcess;
  readonly page: Page;
  /** What main answers to a call of the page. */
  call<Method extends keyof Calls>(
    method: Method,
    ...args: Parameters<Calls[Method]>
  ): ReturnType<Calls[Method]>;
  /** The words of the question that is over the page, if any. */
  question(): Promise<unknown>;
  /** Loads the page anew, and waits until the old one is gone. */
  reload(): Promise<void>;
  /** Finds the window's page again after its process died. */
  lookAgain(): Promise<void>;
  /** Quits it in order, as from a terminal; nothing when it has ended. */
  quit(): Promise<void>;
}

export const start = (profile: string, ...switches: string[]): ChildProcess =>
  spawn(process.execPath, ["scripts/run.mjs", "start", `--user-data-dir=${profile}`, ...switches], {
    cwd: ROOT,
    stdio: ["ignore", "inherit", "inherit"],
  });

const hasEnded = ({ exitCode, signalCode }: ChildProcess) => (exitCode ?? signalCode) !== null;

export async function openDesk(profile: string): Promise<Desk> {
  const portFile = join(profile, "chromium", "DevToolsActivePort");
  rmSync(portFile, { force: true });
  const desk = start(profile, "--remote-debugging-port=0");
  let browser: Browser;
  let page: Page;

  async function toCome<T>(look: () => T | undefined): Promise<T> {
    for (;;) {
      const found = look();
      if (found) return found;
      if (hasEnded(desk)) throw new Error("The desk ended before its window was there.");
      await sleep(50);
    }
  }
  /** Chromium writes there which port it took. */
  const debuggingPort = () =>
    existsSync(portFile) ? readFileSync(portFile, "utf8").split("\n")[0] : undefined;
  const windowPage = () =>
    browser
      .contexts()
      .flatMap((context) => context.pages())
      .find((one) => one.url().startsWith("http://127.0.0.1:"));

  async function look(): Promise<void> {
    const port = await toCome(debuggingPort);
    browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { timeout: 0 });
    page = await toCome(windowPage);
    page.setDefaultTimeout(0);
    // The desk answers its own dialogs; without a listener they would be dismissed from here.
    page.on("dialog", () => {});
  }

  await look();
  return {
    process: desk,
    get page() {
      return page;
    },
    call(method, ...args) {
      const answer = page.evaluate(`mivo.${method}(...${JSON.stringify(args)})`);
      // A test that fails before it awaits the answer has failed once, not twice.
      answer.catch(() => {});
      return answer as ReturnType<Calls[typeof method]>;
    },
    async question() {
      const words = "document.hasFocus() ? document.querySelector('#panel')?.innerText : ''";
      const panel = page.frames().at(-1);
      return panel?.evaluate(words).catch(() => "");
    },
    async reload() {
      // After the answer: one that is still under way when its page goes may never come.
      await page.evaluate("before = document; void setTimeout(() => location.reload())");
      const isGone = () => page.evaluate("typeof before === 'undefined'").catch(() => false);
      while (!(await isGone())) await sleep(50);
    },
    async lookAgain() {
      await browser.close();
      await look();
    },
    async quit() {
      if (hasEnded(desk)) return;
      const ended = once(desk, "exit");
      desk.kill("SIGTERM");
      await ended;
    },
  };
}
