/** The one Chromium of this process: its command line, its start and end, and its windows. */
import { type ChildProcess, spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";
import { type Connection, connect, type Session } from "./pipe.ts";

export interface BrowserOptions {
  readonly executable: string;
  /** Chromium's own folder; another Chromium on the same one would take this one's windows. */
  readonly profile: string;
  /** What the application adds to the command line. */
  readonly switches: readonly string[];
}

/** What a window shows before its page has drawn anything. */
export interface Ground {
  readonly title: string;
  readonly width: number;
  readonly height: number;
  readonly background: string;
}

export interface Target {
  readonly id: string;
  readonly session: Session;
}

export interface Browser {
  /** Opens an application window that shows its ground alone. */
  openWindow(ground: Ground): Promise<Target>;
  /** Opens a page that is never shown, in a context that lives in memory and ends with it. */
  openIsolated(): Promise<Target & { close(): void }>;
  closeTarget(target: Target): void;
  /** Lets Chromium save what its pages stored, then ends it. */
  end(): Promise<void>;
}

interface Running {
  readonly child: ChildProcess;
  readonly connection: Connection;
  readonly ended: Promise<void>;
}

/** How long Chromium may take to save and end by itself. */
const ENDING_MS = 3000;

/** The window needs no outside address, and Chromium asks for many unless told not to. */
const OFFLINE = [
  "--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1",
  "--no-proxy-server",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-client-side-phishing-detection",
  "--disable-domain-reliability",
  "--disable-sync",
  "--disable-breakpad",
  "--no-pings",
];

/** An application's window, without what only a browser offers. */
const PLAIN = [
  "--class=Mivo",
  "--no-first-run",
  "--no-default-browser-check",
  "--hide-crash-restore-bubble",
  "--disable-extensions",
  "--disable-default-apps",
  "--disable-pinch",
  "--overscroll-history-navigation=0",
  "--disable-features=Translate,MediaRouter,AutofillServerCommunication,OptimizationHints",
  "--autoplay-policy=no-user-gesture-required",
  // Chromium keeps no password for us, and must not ask the desktop's key ring for one.
  "--password-store=basic",
  "--use-mock-keychain",
];

export function createBrowser(options: () => BrowserOptions): Browser {
  let running: Running | null = null;
  let lastWindow = 0;
  /** The windows asked for and not there yet, by the mark in their first address. */
  const opening = new Map<string, (target: Target) => void>();

  function commandLine(ground: Ground, mark: string): string[] {
    const { profile, switches } = options();
    return [
      `--app=${groundUrl(ground, mark)}`,
      `--window-size=${ground.width},${ground.height}`,
      `--user-data-dir=${profile}`,
      ...PLAIN,
      ...OFFLINE,
      ...switches,
      // Chromium's sandbox does not run as root; --test-type hides the warning bar about it.
      ...(process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []),
    ];
  }

  function start(args: readonly string[]): Running {
    const child = spawn(options().executable, [...args, "--remote-debugging-pipe"], {
      // A group of its own: an interrupt in the terminal is ours to answer, with the close guard.
      detached: true,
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

  return {
    async openWindow(ground) {
      const mark = `window-${++lastWindow}`;
      const opened = new Promise<Target>((resolve) => opening.set(mark, resolve));
      const args = commandLine(ground, mark);
      // A second start on the same profile hands its window to the Chromium that runs, and ends.
      if (running) spawn(options().executable, args, { stdio: "ignore" });
      const { ended } = running ?? start(args);
      const failed = ended.then(() => {
        throw new Error("Chromium ended before it opened a window");
      });
      return Promise.race([opened, failed]).finally(() => opening.delete(mark));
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
        id: targetId,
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

function groundUrl({ title, background }: Ground, mark: string): string {
  const page = `<title>${title}</title><body style="background:${background}">`;
  return `data:text/html,${encodeURIComponent(page)}#${mark}`;
}

function markOf(url: string): string {
  return url.slice(url.lastIndexOf("#") + 1);
}
