/** One window: its state as its page and Chromium tell it, and its close guard. */
import { Emitter, goesOn } from "../emitter.ts";
import type { ShellWindow, WindowEvents, WindowOptions } from "../types.ts";
import { boundsOf, setBounds } from "./bounds.ts";
import type { BridgeHost } from "./bridge.ts";
import type { Browser, Target } from "./browser.ts";
import { colorOf } from "./commandLine.ts";
import type { Page } from "./page.ts";
import { type Session, sessionOf } from "./pipe.ts";

export interface WindowDeps {
  /** The Chromium window that it is to be; it asks for its index as it opens. */
  readonly opening: Promise<Target>;
  closeTarget: Browser["closeTarget"];
  readonly bridge: BridgeHost;
  /** The address of the window's index. */
  readonly index: string;
  /** The script that runs before the window's own, given the secret of its line. */
  bridgeScript(secret: string): string;
  /** What else the host does with a page before it loads. */
  prepare(page: Page): Promise<unknown>;
  /** Told after the window's own listeners. */
  closed(window: ShellWindow): void;
}

/** A page without anything to draw is shown this long after it loaded. */
const NO_PAINT_MS = 500;

/** `prepared` settles when the window may have its index. */
export function openWindow(
  options: WindowOptions,
  deps: WindowDeps,
): { readonly page: Page; readonly prepared: Promise<void> } {
  const { opening, bridge, index } = deps;
  const events = new Emitter<WindowEvents>();
  const session = sessionOf(opening);
  let destroyed = false;
  let visible = options.show;
  let minimized = false;
  let focused = false;
  /** The loader of the index in the window now; none while it still holds an empty document. */
  let loader: string | null = null;
  let loading = true;
  let shownReady = false;
  /** The host's own reload leaves the page without asking. */
  let leaving = false;
  let gone = false;

  const line = bridge.openLine({
    "shell:focus": (on) => setFocused(on === true),
    "shell:visibility": () => followState(),
    "shell:newWindow": (url) => events.emit("newWindow", String(url)),
    "shell:resized": () => keepLargeEnough(),
    "shell:file": (name) => pathOf(session, String(name)),
  });

  function setFocused(on: boolean): void {
    if (on === focused) return;
    focused = on;
    events.emit(on ? "focus" : "blur");
  }

  function finish(): void {
    if (destroyed) return;
    destroyed = true;
    line.end();
    focused = false;
    events.emit("closed");
    deps.closed(window);
  }

  function drawn(): void {
    if (shownReady || destroyed) return;
    shownReady = true;
    events.emit("readyToShow");
  }

  async function followState(): Promise<void> {
    const was = minimized;
    minimized = (await boundsOf(session)).windowState === "minimized";
    // Chromium may bring a window back that does not hear the keys.
    if (was && !minimized) window.focus();
  }

  async function keepLargeEnough(): Promise<void> {
    const { width = 0, height = 0 } = await boundsOf(session);
    const { minWidth, minHeight } = options;
    if (width >= minWidth && height >= minHeight) return;
    await setBounds(session, {
      width: Math.max(width, minWidth),
      height: Math.max(height, minHeight),
    });
  }

  const nextLoad = () =>
    new Promise<void>((resolve) => {
      const stop = events.on("loaded", () => {
        stop();
        resolve();
      });
    });

  function listen(): void {
    session.on("Page.frameNavigated", ({ frame }) => {
      if (frame.parentId || !frame.url.startsWith(index)) return;
      loader = frame.loaderId;
      leaving = false;
    });
    session.on("Page.lifecycleEvent", ({ name, loaderId }) => {
      if (name === "firstPaint" && loaderId === loader) drawn();
    });
    session.on("Page.loadEventFired", () => {
      if (!loader) return;
      loading = false;
      // Chromium asks a page before closing it only when the person has touched the page.
      quietly(session.send("Runtime.evaluate", { expression: "0", userGesture: true }));
      setTimeout(drawn, NO_PAINT_MS).unref();
      events.emit("loaded");
    });
    session.on("Page.javascriptDialogOpening", ({ type }) => {
      if (type !== "beforeunload") return;
      let accept = leaving;
      leaving = false;
      try {
        accept ||= goesOn((event) => events.emit("close", event));
      } finally {
        // The page stands still until it is answered, also after a listener that failed.
        quietly(session.send("Page.handleJavaScriptDialog", { accept }));
      }
    });
    session.on("Page.windowOpen", ({ url }) => events.emit("newWindow", url));
    session.on("Inspector.targetCrashed", () => {
      gone = true;
      loading = false;
      line.disconnect();
      events.emit("pageGone", { reason: "crashed" });
    });
    // A window that never opened is told by `prepare`, with the reason.
    opening.then(() => session.ended).then(finish, () => {});
  }

  async function prepare(): Promise<void> {
    const source = deps.bridgeScript(line.secret);
    await opening;
    if (destroyed) return;
    await Promise.all([
      session.send("Page.enable"),
      session.send("Runtime.enable"),
      session.send("DOM.enable"),
      session.send("Inspector.enable"),
      session.send("Page.setLifecycleEventsEnabled", { enabled: true }),
      // Between two documents the page is blank, which would flash in white.
      session.send("Emulation.setDefaultBackgroundColorOverride", {
        color: colorOf(options.background),
      }),
      session.send("Page.addScriptToEvaluateOnNewDocument", { source }),
      deps.prepare(page),
    ]);
  }

  const window: ShellWindow = {
    on: (event, listener) => events.on(event, listener),
    show() {
      visible = true;
      if (minimized) this.restore();
      this.focus();
    },
    hide() {
      if (!visible) return;
      visible = false;
      // Chromium can't take a window off the screen, only put it away.
      quietly(setBounds(session, { windowState: "minimized" }));
      events.emit("hide");
    },
    focus: () => quietly(session.send("Page.bringToFront")),
    restore: () => quietly(setBounds(session, { windowState: "normal" })),
    close() {
      if (!destroyed && goesOn((event) => events.emit("close", event))) this.destroy();
    },
    destroy() {
      opening.then(deps.closeTarget, () => {});
      finish();
    },
    reload() {
      leaving = true;
      loading = true;
      gone = false;
      line.disconnect();
      quietly(session.send("Page.reload"));
    },
    isDestroyed: () => destroyed,
    isVisible: () => visible && !destroyed,
    isMinimized: () => visible && minimized,
    isFocused: () => focused,
    isLoading: () => loading,
    async evaluate(expression) {
      if (loading) await nextLoad();
      return evaluate(session, expression);
    },
    send(channel, payload) {
      if (!destroyed) line.send(channel, payload);
    },
  };
  const page: Page = { window, session, isGone: () => gone };

  listen();
  const prepared = prepare().catch((error: Error) => {
    if (destroyed) return;
    console.error(`The window could not open: ${error.message}.`);
    process.exitCode = 1;
    window.destroy();
  });
  return { page, prepared };
}

/** Runs an expression in a page; a promise is awaited, a throw rejects. */
export async function evaluate(session: Session, expression: string) {
  const { result, exceptionDetails } = await session.send("Runtime.evaluate", {
    expression,
    awaitPromise: true,
    returnByValue: true,
    userGesture: true,
  });
  if (!exceptionDetails) return result.value;
  throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
}

/** The path of a file that the page holds under a name for the length of this question. */
async function pathOf(session: Session, name: string): Promise<string> {
  const { result } = await session.send("Runtime.evaluate", {
    expression: `globalThis[${JSON.stringify(name)}]`,
  });
  if (!result.objectId) return "";
  const { objectId } = result;
  const { path } = await session.send("DOM.getFileInfo", { objectId });
  return path;
}

/** A window may go at any moment, and then nobody waits for this answer. */
function quietly(sent: Promise<unknown>): void {
  sent.catch(() => {});
}
