/** The one Chromium of this process: its start, its windows and its end. */
import { type ChildProcess, spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import {
  type AppWindow,
  type BrowserOptions,
  commandLine,
  DARK_FRAME,
  markOf,
} from "./commandLine.ts";
import { type Connection, connect, type Session } from "./pipe.ts";
import { prepareProfile } from "./profile.ts";

export interface Target {
  readonly id: string;
  readonly session: Session;
}

export interface Browser {
  /** `started` is told once a Chromium runs that will open it. */
  openWindow(window: AppWindow, started?: () => void): Promise<Target>;
  /** Opens a page that is never shown, in a context that lives in memory and ends with it. */
  openIsolated(): Promise<{ readonly session: Session; close(): void }>;
  closeTarget(target: Target): void;
  /** Lets Chromium save what its pages stored, then ends it. */
  end(): Promise<void>;
}

interface Running {
  readonly child: ChildProcess;
  readonly connection: Connection;
  readonly ended: Promise<void>;
}

/** Many containers let an ordinary user's Chromium build no sandbox, and it doesn't start without one. */
const WITHOUT_SANDBOX = `.
If it finds no usable sandbox, install the package chromium-sandbox. Where that doesn't help, "npm start -- --no-sandbox" opens Mivo without one: a harmful picture or clip in a show could then reach all your files`;

/** How long Chromium may take to save and end by itself. */
const ENDING_MS = 10_000;

export function createBrowser(options: () => BrowserOptions): Browser {
  let running: Running | null = null;
  let lastWindow = 0;
  /** Windows open one after another, or two would each start a Chromium on the one profile. */
  let before: Promise<unknown> = Promise.resolve();
  /** The windows asked for and not there yet, by the mark in their first address. */
  const opening = new Map<string, (target: Target) => void>();

  function start(args: readonly string[]): Running {
    const child = spawn(options().executable, [...args, "--remote-debugging-pipe"], {
      // A group of its own: an interrupt in the terminal is ours to answer, with the close guard.
      detached: true,
      env: { ...process.env, ...DARK_FRAME },
      stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"],
    });
    const ended = new Promise<void>((resolve, reject) => {
      child.on("exit", () => resolve());
      child.on("error", reject);
    });
    const connection = connect(child.stdio[3] as Writable, child.stdio[4] as Readable);
    const session = connection.browser;
    const own: Running = { child, connection, ended };
    running = own;
    const forget = () => {
      if (running === own) running = null;
    };
    ended.then(forget, forget);

    session.on("Target.attachedToTarget", ({ sessionId, targetInfo }) => {
      if (targetInfo.type !== "page") return;
      const target = { id: targetInfo.targetId, session: connection.session(sessionId) };
      const opened = opening.get(markOf(targetInfo.url));
      // A window that no one here opened is a page's attempt at one.
      if (opened) opened(target);
      else closeTarget(target);
      target.session.send("Runtime.runIfWaitingForDebugger").catch(() => {});
    });
    session
      .send("Target.setAutoAttach", {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: "page" }, { exclude: true }],
      })
      .catch(() => {});
    return own;
  }

  function closeTarget(target: Target): void {
    running?.connection.browser.send("Target.closeTarget", { targetId: target.id }).catch(() => {});
  }

  async function open(window: AppWindow, started: () => void): Promise<Target> {
    const mark = `window-${++lastWindow}`;
    const opened = new Promise<Target>((resolve) => opening.set(mark, resolve));
    const openedBefore = ({ ended }: Running) => Promise.race([opened, ended.then(() => null)]);
    const args = commandLine(options(), window, mark);
    let target: Target | null = null;
    if (running) {
      // A second start on the same profile hands its window to the Chromium that runs, and ends.
      const visitor = spawn(options().executable, args, { stdio: "ignore" });
      target = await openedBefore(running);
      // That one was closing its last window: the visitor would stay in its place, out of reach.
      if (!target) visitor.kill("SIGKILL");
    }
    if (!target) {
      await prepareProfile(options().profile);
      const own = start(args);
      started();
      target = await openedBefore(own);
    }
    opening.delete(mark);
    if (!target) {
      const { executable } = options();
      const advice = args.includes("--no-sandbox") ? "" : WITHOUT_SANDBOX;
      throw new Error(`Chromium ended at once; started by hand, ${executable} says why${advice}`);
    }
    return target;
  }

  return {
    openWindow(window, started = () => {}) {
      const opened = before.then(() => open(window, started));
      before = opened.catch(() => {});
      return opened;
    },

    async openIsolated() {
      if (!running) throw new Error("Chromium does not run: no window is open");
      const { connection } = running;
      const { browser } = connection;
      const { browserContextId } = await browser.send("Target.createBrowserContext", {
        disposeOnDetach: true,
      });
      const { targetId } = await browser.send("Target.createTarget", {
        url: "about:blank",
        browserContextId,
        hidden: true,
      });
      const { sessionId } = await browser.send("Target.attachToTarget", {
        targetId,
        flatten: true,
      });
      return {
        session: connection.session(sessionId),
        close: () => {
          // A page that is never shown outlives its context unless it is closed itself.
          browser.send("Target.closeTarget", { targetId }).catch(() => {});
          browser.send("Target.disposeBrowserContext", { browserContextId }).catch(() => {});
        },
      };
    },

    closeTarget,

    async end() {
      if (!running) return;
      const { child, connection, ended } = running;
      connection.browser.send("Browser.close").catch(() => {});
      const timer = setTimeout(() => child.kill("SIGKILL"), ENDING_MS);
      await ended;
      clearTimeout(timer);
    },
  };
}
