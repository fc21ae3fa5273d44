/** The desk's windows, each with a page that can go nowhere. */
import { BrowserWindow, type Session, type WebContents } from "electron";
import { Emitter } from "../emitter.ts";
import type { Link } from "../link.ts";
import type { ShellWindow, WindowEvents, WindowOptions, Windows } from "../types.ts";
import { tellPreventable } from "./preventable.ts";
import { INDEX } from "./schemes.ts";

export interface WindowDeps {
  readonly preload: string;
  openLink(contents: WebContents): Link;
  servePage(page: string): void;
}

export interface WindowsHost extends Windows {
  /** Whether a window has opened: from then on the desk is there for the creator, if only in the Dock. */
  hasOpened(): boolean;
  /** Null too for a window that has closed. */
  nativeOf(window: ShellWindow | null): BrowserWindow | null;
}

export function createWindows(deps: WindowDeps): WindowsHost {
  const natives = new Map<ShellWindow, BrowserWindow>();
  let hasLoaded = false;

  /** A window whose page can't be had would never be shown. */
  async function load(native: BrowserWindow): Promise<void> {
    try {
      await native.loadURL(INDEX);
    } catch (error) {
      // Closed while it loaded.
      if (native.isDestroyed()) return;
      if (!isReplaced(error)) {
        native.destroy();
        throw error;
      }
    }
    hasLoaded = true;
  }

  return {
    // Electron draws them itself, and runs already.
    prepareWindow: async () => {},
    open(options) {
      deps.servePage(options.page);
      const native = openNative(options, deps.preload);
      const window = createWindow(native, deps.openLink(native.webContents));
      natives.set(window, native);
      window.on("closed", () => natives.delete(window));
      void load(native);
      return window;
    },
    windows: () => [...natives.keys()],
    hasOpened: () => hasLoaded || natives.size > 0,
    nativeOf: (window) => (window && natives.get(window)) ?? null,
  };
}

/** Whether the page loaded itself anew before it was there, as the development server has it do. */
const isReplaced = (error: unknown): boolean =>
  error instanceof Error && "code" in error && error.code === "ERR_ABORTED";

function openNative(options: WindowOptions, preload: string): BrowserWindow {
  const { titleBar, buttons, background, page: _page, ...rest } = options;
  const native = new BrowserWindow({
    ...rest,
    titleBarStyle: titleBar === "hidden" ? "hidden" : "default",
    trafficLightPosition: { ...buttons },
    backgroundColor: background,
    webPreferences: { preload, sandbox: true, contextIsolation: true },
  });
  permitOnly(native.webContents.session, "fullscreen");
  return native;
}

/** A film's own controls fill the screen with it; the page asks for nothing else. */
export function permitOnly(session: Session, ...permitted: string[]): void {
  session.setPermissionCheckHandler((_contents, permission) => permitted.includes(permission));
  session.setPermissionRequestHandler((_contents, permission, answer) =>
    answer(permitted.includes(permission)),
  );
}

function createWindow(native: BrowserWindow, link: Link): ShellWindow {
  const events = new Emitter<WindowEvents>();
  const { webContents } = native;
  // A closed window throws at nearly everything.
  const isThere = () => !native.isDestroyed();
  const whileThere = (act: () => void) => () => {
    if (isThere()) act();
  };

  native.once("ready-to-show", () => events.emit("readyToShow"));
  native.on("focus", () => events.emit("focus"));
  native.on("blur", () => events.emit("blur"));
  native.on("hide", () => events.emit("hide"));
  native.on("close", (event) => tellPreventable(event, (own) => events.emit("close", own)));
  native.on("closed", () => {
    link.disconnect();
    events.emit("closed");
  });
  webContents.on("did-finish-load", () => events.emit("loaded"));
  webContents.on("render-process-gone", (_event, { reason }) => {
    link.disconnect();
    const isOwn = reason === "clean-exit" || reason === "killed";
    // In the next turn: until then Chromium is still taking the page down, and a reload would fall into that.
    setImmediate(() => events.emit("pageGone", { reason: isOwn ? reason : "crashed" }));
  });
  webContents.setWindowOpenHandler(({ url }) => {
    events.emit("newWindow", url);
    return { action: "deny" };
  });
  // The page may only load itself anew, as the development server has it do.
  webContents.on("will-frame-navigate", (event) => {
    if (event.url !== INDEX) event.preventDefault();
  });

  return {
    on: (event, listener) => events.on(event, listener),
    show: whileThere(() => native.show()),
    hide: whileThere(() => native.hide()),
    focus: whileThere(() => native.focus()),
    restore: whileThere(() => native.restore()),
    close: whileThere(() => native.close()),
    destroy: whileThere(() => native.destroy()),
    reload: whileThere(() => {
      link.disconnect();
      webContents.reload();
    }),
    isDestroyed: () => native.isDestroyed(),
    isVisible: () => isThere() && native.isVisible(),
    isMinimized: () => isThere() && native.isMinimized(),
    isFocused: () => isThere() && native.isFocused(),
    isLoading: () => isThere() && webContents.isLoadingMainFrame(),
    evaluate: async (expression) => webContents.executeJavaScript(expression, true),
    send: (channel, payload) => link.send(channel, payload),
  };
}
