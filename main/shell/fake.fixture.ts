/**
 * A shell for unit tests. What main asks of it is recorded, and each answer can be scripted:
 * `shell.message.mockResolvedValueOnce(1)`. What the person and the system do, a test tells it:
 * `shell.events.emit("resume")`, `window.events.emit("focus")`.
 */
import { tmpdir } from "node:os";
import { join } from "node:path";
import { vi } from "vitest";
import { createChannels } from "./channels.ts";
import { Emitter, goesOn } from "./emitter.ts";
import { createQuit } from "./quit.ts";
import type {
  Application,
  ApplicationEvents,
  Dialogs,
  Facts,
  MediaScheme,
  Menu,
  MenuItem,
  Notifications,
  Paths,
  Pictures,
  Shell,
  ShellWindow,
  Updates,
  WindowEvents,
  WindowOptions,
  Windows,
} from "./types.ts";

/**
 * Each field given replaces that one default and leaves the others as they are.
 */
export interface FakeOptions {
  readonly facts?: Partial<Facts>;
  readonly paths?: Partial<Paths>;
  /** The switches of the command line. */
  readonly switches?: readonly string[];
}

export type FakeShell = ReturnType<typeof createFakeShell>;
export type FakeWindow = ReturnType<typeof createFakeWindow>;

/**
 * Only a path: nothing here creates the folder, so a test that writes below it has to make it
 * first.
 */
const HOME = join(tmpdir(), "mivo-fake-home");

const FACTS: Facts = {
  platform: "darwin",
  packaged: false,
  name: "Mivo",
  version: "1.0.0",
  arch: "arm64",
  systemVersion: "15.1",
  kernelRelease: "24.1.0",
  processor: "A processor",
  memoryBytes: 16 * 2 ** 30,
  bootSession: "00000000-0000-4000-8000-000000000000",
  locale: "en-US",
  preferredLanguages: ["en-US"],
};

/**
 * These are fixed values, not derived from one another: a test that gives another `appData` still
 * has `userData` below the old one, and setName moves no folder.
 */
const PATHS: Paths = {
  appData: join(HOME, "data"),
  userData: join(HOME, "data", "Mivo"),
  home: HOME,
  documents: join(HOME, "Documents"),
  downloads: join(HOME, "Downloads"),
  videos: join(HOME, "Videos"),
  temp: tmpdir(),
  appPath: join(HOME, "app"),
  resourcesPath: join(HOME, "app", "resources"),
  executable: join(HOME, "app", "mivo"),
};

export function createFakeShell({ facts, paths, switches = [] }: FakeOptions = {}) {
  const events = new Emitter<ApplicationEvents>();
  const opened: FakeWindow[] = [];
  // Destroyed windows stay in `opened` and are filtered out at each call, so the answer is right
  // even while a window is closing.
  const windows = () => opened.filter((window) => !window.isDestroyed());
  const channels = createChannels();
  const given = new Set(switches);
  let ownFacts: Facts = { ...FACTS, ...facts };
  let ownPaths: Paths = { ...PATHS, ...paths };
  let menu: readonly MenuItem[] = [];
  let ready = false;
  // Nothing here emits "ready"; the test does. This listener is the first one added, so those that
  // hear the event after it already find isReady() true.
  events.on("ready", () => {
    ready = true;
  });
  // It shares the emitter and the live list of windows with the test. The last argument does
  // nothing, so what is called through it can't end the test's process.
  const { quit, allClosed } = createQuit(events, windows, () => {});

  return {
    events,
    /** A call of the page on a channel. */
    call: async (channel: string, ...args: unknown[]): Promise<unknown> =>
      channels.call(channel, args),
    /** The page's synchronous read of a channel. */
    read: channels.read,

    // A getter, since setName and setUserData put a new object in place of the old one. Facts that
    // were read earlier keep their old name, and a spread of the shell would keep the old facts.
    get facts() {
      return ownFacts;
    },
    get paths() {
      return ownPaths;
    },
    on: (event, listener) => events.on(event, listener),
    setName(name) {
      ownFacts = { ...ownFacts, name };
    },
    setUserData(userData) {
      ownPaths = { ...ownPaths, userData };
    },
    // Reads the set that appendSwitch adds to, so a switch appended later counts like one from the
    // options. Only names are kept, no values.
    hasSwitch: (name) => given.has(name),
    appendSwitch: vi.fn<Application["appendSwitch"]>((name) => void given.add(name)),
    setSystemDefault: vi.fn<Application["setSystemDefault"]>(),
    lockInstance: vi.fn<Application["lockInstance"]>(() => true),
    isReady: () => ready,
    quit: vi.fn<Application["quit"]>(quit),
    exit: vi.fn<Application["exit"]>(),
    showApp: vi.fn<Application["showApp"]>(),
    focusApp: vi.fn<Application["focusApp"]>(),
    setDockIcon: vi.fn<Application["setDockIcon"]>(),
    inApplicationsFolder: vi.fn<Application["inApplicationsFolder"]>(() => true),
    moveToApplicationsFolder: vi.fn<Application["moveToApplicationsFolder"]>(() => false),
    openExternal: vi.fn<Application["openExternal"]>(async () => {}),
    revealFile: vi.fn<Application["revealFile"]>(async () => {}),
    openFolder: vi.fn<Application["openFolder"]>(async () => {}),
    blockRequests: vi.fn<Application["blockRequests"]>(),

    prepareWindow: vi.fn<Windows["prepareWindow"]>(),
    open(options: WindowOptions): FakeWindow {
      // Runs once the window counts as destroyed, so the list leaves it out by then. Of two open
      // windows the first to go leaves a length of 1 and nothing happens; the second leaves 0 and
      // allClosed is called.
      const window = createFakeWindow(options, () => {
        if (windows().length === 0) allClosed();
      });
      opened.push(window);
      return window;
    },
    windows,

    handle: channels.handle,
    answerSync: channels.answerSync,

    setMenu: vi.fn<Menu["setMenu"]>((items) => {
      menu = items;
    }),
    menuItems: () => menu,

    // Nobody is there to choose: a box is dismissed and a sheet cancelled.
    message: vi.fn<Dialogs["message"]>(async (_window, box) => box.cancelId ?? 0),
    openFiles: vi.fn<Dialogs["openFiles"]>(async () => null),
    saveFile: vi.fn<Dialogs["saveFile"]>(async () => null),

    notificationsSupported: vi.fn<Notifications["notificationsSupported"]>(() => true),
    notify: vi.fn<Notifications["notify"]>(),

    registerScheme: vi.fn<MediaScheme["registerScheme"]>(),
    handleScheme: vi.fn<MediaScheme["handleScheme"]>(),

    canEncrypt: vi.fn(() => true),
    // The bytes are reversed, not the letters, so text beyond ASCII survives the way back: "é" is
    // C3 A9, is kept as A9 C3 and decrypts to "é" again.
    encrypt: (text) => Buffer.from(text).reverse(),
    decrypt: (bytes) => Buffer.from(bytes).reverse().toString(),

    updater: vi.fn<Updates["updater"]>(() => null),

    toJpeg: vi.fn<Pictures["toJpeg"]>(async () => null),
    systemThumbnail: vi.fn<Pictures["systemThumbnail"]>(async () => null),
    encodePng: vi.fn<Pictures["encodePng"]>(async () => new Uint8Array()),
    decodeIsolated: vi.fn<Pictures["decodeIsolated"]>(async () => null),
  } satisfies Shell & Record<string, unknown>;
}

/** A window that loads at once and shows nothing. */
function createFakeWindow(options: WindowOptions, closed: () => void) {
  const events = new Emitter<WindowEvents>();
  // Focus is kept apart from this state. A minimized window is neither visible nor hidden.
  let state: "visible" | "hidden" | "minimized" | "destroyed" = options.show ? "visible" : "hidden";
  let focused = false;
  // Focus changes through the events alone, so a test that emits "focus" or "blur" changes
  // isFocused() as show() and focus() do.
  events.on("focus", () => {
    focused = true;
  });
  events.on("blur", () => {
    focused = false;
  });

  // The state changes before anyone is told: a listener of "closed" finds the window destroyed,
  // and a second destroy() from there returns at once. The window's own listeners hear of it
  // before the shell looks whether it was the last.
  function destroy(): void {
    if (state === "destroyed") return;
    state = "destroyed";
    focused = false;
    events.emit("closed");
    closed();
  }

  return {
    events,
    options,
    on: (event, listener) => events.on(event, listener),
    show() {
      state = "visible";
      if (!focused) events.emit("focus");
    },
    // Leaves the focus alone: unless the test emits "blur", a show() after it emits no second
    // "focus".
    hide() {
      state = "hidden";
      events.emit("hide");
    },
    minimize() {
      state = "minimized";
    },
    focus() {
      if (!focused) events.emit("focus");
    },
    // Only a minimized window comes back; a hidden one stays hidden until show().
    restore() {
      if (state === "minimized") state = "visible";
    },
    // Asks the listeners first, and one that calls prevent() keeps the window. destroy() skips
    // that question.
    close() {
      if (state !== "destroyed" && goesOn((event) => events.emit("close", event))) destroy();
    },
    destroy,
    reload: vi.fn<ShellWindow["reload"]>(),
    isDestroyed: () => state === "destroyed",
    isVisible: () => state === "visible",
    isMinimized: () => state === "minimized",
    isFocused: () => focused,
    // Loading takes no time here, and "loaded" and "readyToShow" come only when a test emits them.
    isLoading: () => false,
    evaluate: vi.fn<ShellWindow["evaluate"]>(async () => undefined),
    send: vi.fn<ShellWindow["send"]>(),
  } satisfies ShellWindow & Record<string, unknown>;
}
