/**
 * Stands in for Electron, whose program runs on a Mac alone: it starts an application as Electron's documentation says,
 * fails where that one would, and holds the window's page without drawing it. Those who start it tell it what to do.
 */
import { EventEmitter } from "node:events";
import { existsSync, readFileSync } from "node:fs";
import { register } from "node:module";
import { join, resolve } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { pathToFileURL } from "node:url";
import { createContext, runInContext } from "node:vm";
import { MessageChannel, type MessagePort } from "node:worker_threads";

type Handler = (request: Request) => Response | Promise<Response>;
type Callable = (...args: unknown[]) => unknown;

/**
 * Behind the program and this file come the application's folder and then its switches.
 * `commandLine` reads and changes this same list of words.
 */
const [, , folder = "", ...words] = process.argv;
// Set before the main module is imported at the end, so that it already sees a Mac while it loads.
// A plain assignment would not do, as the property is read-only.
Object.defineProperty(process, "platform", { value: "darwin" });
Object.assign(process.versions, { electron: "0.0.0" });
// Whoever imports `electron` gets what this file exports.
const own = JSON.stringify(import.meta.url);
// Gives the name `electron` the address of this very module, so the application and the code here
// share one instance and its state. Other names go on to the usual resolution. It has to be
// registered before the main module is imported.
register(
  `data:text/javascript,${encodeURIComponent(`export const resolve = (name, context, next) =>
    name === "electron" ? { url: ${own}, shortCircuit: true } : next(name, context);`)}`,
);

/**
 * Turns true once and never back. Some calls below are allowed only before that, others only
 * after.
 */
let ready = false;
/** What the application asked of the system, and the answers of the person who sits there. */
export const asked: unknown[][] = [];
/**
 * Taken from the front, one for each message box.
 */
export const answers: number[] = [];

function only(isTrue: boolean, words: string): void {
  if (!isTrue) throw new Error(words);
}

/** An event that a listener may prevent. */
function goesOn(emitter: EventEmitter, name: string): boolean {
  let prevented = false;
  // emit runs the listeners at once, so the answer is known when it returns. A listener that
  // prevents only after an await comes too late.
  emitter.emit(name, {
    preventDefault: () => {
      prevented = true;
    },
  });
  return !prevented;
}

class App extends EventEmitter {
  readonly commandLine = {
    // The part before "=" is compared, so "--lang=de" and a bare "--lang" both count as the switch
    // "lang".
    hasSwitch: (name: string) => words.some((word) => word.split("=")[0] === `--${name}`),
    // The 3 stands for the two dashes and the equals sign: for "lang", 7 characters fall away and
    // "--lang=de" leaves "de". A switch that is missing or has no value gives the empty string.
    getSwitchValue: (name: string) =>
      words.find((word) => word.startsWith(`--${name}=`))?.slice(name.length + 3) ?? "",
    appendSwitch: (name: string, value = "") => void words.push(`--${name}=${value}`),
    removeSwitch(name: string) {
      const others = words.filter((word) => word.split("=")[0] !== `--${name}`);
      // Changed in place, because the methods above read this same list.
      words.splice(0, words.length, ...others);
    },
  };
  setName(): void {}
  setAboutPanelOptions(): void {}
  setPath(name: string, path: string): void {
    // The folder must already exist, and the call must come before ready; else it throws.
    only(!ready && existsSync(path), `setPath: ${name}`);
  }
  isReady = () => ready;
  show(): void {}
  focus(): void {}
  isQuitting = false;
  /**
   * Asks the application first and then the windows, one after the other. The first window that
   * stays open ends the attempt and sets isQuitting back, while those closed before it remain
   * closed. "will-quit" comes only when all have gone.
   */
  quit(): void {
    this.isQuitting = goesOn(this, "before-quit");
    if (!this.isQuitting) return;
    // The loop runs over the list as it was at the start: destroy puts a new list in its place and
    // leaves this one whole.
    for (const window of BrowserWindow.open) {
      window.close();
      this.isQuitting = window.isDestroyed();
      if (!this.isQuitting) return;
    }
    this.emit("will-quit");
    process.exit();
  }
  /**
   * Ends at once: no window is asked and neither quit event is sent.
   */
  exit = (code: number) => process.exit(code);
}
export const app = new App();

const registered: string[] = [];
class Protocol {
  readonly handlers = new Map<string, Handler>();
  registerSchemesAsPrivileged(schemes: readonly { readonly scheme: string }[]): void {
    // All schemes go into one call, since a second one throws once a scheme is registered.
    only(!ready && registered.length === 0, "registerSchemesAsPrivileged: once, before ready");
    registered.push(...schemes.map(({ scheme }) => scheme));
  }
  handle(scheme: string, handler: Handler): void {
    // The registered schemes are one list for all sessions, but each Protocol has handlers of its
    // own. A scheme can thus be handled once for each session.
    only(ready && registered.includes(scheme) && !this.handlers.has(scheme), `handle: ${scheme}`);
    this.handlers.set(scheme, handler);
  }
}
export const protocol = new Protocol();

class Session {
  readonly protocol: Protocol;
  constructor(protocol: Protocol) {
    this.protocol = protocol;
  }
  /**
   * Neither a request filter nor the permission handlers below have any effect: fetch asks the
   * scheme's handler directly.
   */
  readonly webRequest = { onBeforeRequest: () => {} };
  setPermissionCheckHandler(): void {}
  setPermissionRequestHandler(): void {}
  /** As a page of it would. */
  async fetch(url: string, headers = {}): Promise<Response> {
    // The protocol of an address ends with a colon, which the handlers' names lack: "tarn:"
    // becomes "tarn". Nothing goes to the network; an address without a handler throws.
    const answer = this.protocol.handlers.get(new URL(url).protocol.slice(0, -1));
    if (!answer) throw new Error(`Nothing answers ${url}`);
    return answer(new Request(url, { headers }));
  }
}
export const session = {
  defaultSession: new Session(protocol),
  // Each call gives a new session without handlers, even for a name that was used before.
  fromPartition: () => new Session(new Protocol()),
};

/** Main's end of a channel. */
class MessagePortMain extends EventEmitter {
  private readonly port: MessagePort;
  constructor(port: MessagePort) {
    super();
    this.port = port;
    port.on("close", () => this.emit("close"));
  }
  start(): void {
    // Node holds messages back until a "message" listener is there, so what arrives before start
    // is delivered then. The data is wrapped because listeners in main get an event.
    this.port.on("message", (data) => this.emit("message", { data }));
  }
  postMessage(message: unknown): void {
    this.port.postMessage(message);
  }
  close(): void {
    this.port.close();
  }
}

/** What crosses between the preload script and the page: functions by reference, everything else as a copy. */
function bridged(value: unknown): unknown {
  if (typeof value === "function") {
    // The arguments are bridged on the way in and the result on the way out, at each call.
    return (...args: unknown[]) => bridged((value as Callable)(...args.map(bridged)));
  }
  // An object is taken member by member, since structuredClone throws on a function inside it.
  // Plain values and views of bytes are copied whole.
  const isPlain = typeof value === "object" && value !== null && !ArrayBuffer.isView(value);
  if (!isPlain) return structuredClone(value);
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, bridged(member)]));
}

/**
 * A new context has the language's own globals but no timers or text coders. The byte types are
 * handed in as well, so that instanceof holds for bytes that come from outside the page.
 */
const SHARED = [
  "ArrayBuffer",
  "DataView",
  "TextDecoder",
  "TextEncoder",
  "Uint8Array",
  "setTimeout",
];

/** Decoders that take a text for a picture, and draw it as it is. */
const DECODERS = {
  // A blob with the text "abc" becomes a picture that carries "abc"; drawing it keeps the text,
  // and toDataURL gives it back as base64, "YWJj". A test can so follow a picture through the page
  // without real pixels.
  createImageBitmap: async (source: Blob | { text: string }) => ({
    width: 1,
    height: 1,
    text: source instanceof Blob ? await source.text() : source.text,
  }),
  document: {
    createElement() {
      let drawn = "";
      return {
        getContext: () => ({
          drawImage({ text }: { text: string }) {
            drawn = text;
          },
        }),
        toDataURL: () => `data:image/jpeg;base64,${btoa(drawn)}`,
      };
    },
  },
};

class WebContents extends EventEmitter {
  readonly session: Session;
  readonly ipc = new EventEmitter();
  /**
   * The page's globals. Each load that succeeds and each crash puts a new context here, so nothing
   * set in the old page lasts.
   */
  private page = createContext({});
  private url = "";
  private loads = 0;
  private readonly preload: string | undefined;
  /**
   * The session is renamed on the way in, because its default needs the module's own `session`.
   */
  constructor({ preload, session: own = session.defaultSession }: WebPreferences) {
    super();
    this.preload = preload;
    this.session = own;
  }

  async load(url: string): Promise<void> {
    this.url = url;
    // Numbered before the wait. If another load begins meanwhile, the counter has moved on, say to
    // 2, and load 1 fails as aborted instead of overwriting the newer page.
    const load = ++this.loads;
    const { status } = await this.session.fetch(url);
    if (load !== this.loads) throw Object.assign(new Error(url), { code: "ERR_ABORTED" });
    only(status === 200, `${url} answers ${status}`);
    // Made only after a good answer, so a failed load leaves the old page in place. The answer's
    // body is not read: no script of the page itself runs.
    this.page = createContext({
      ...DECODERS,
      navigator: { platform: "MacIntel" },
      fetch: (address: string) => this.session.fetch(address),
      ...Object.fromEntries(SHARED.map((name) => [name, Reflect.get(globalThis, name)])),
    });
    if (this.preload) {
      // The preload script becomes the body of a function and gets just these two names handed in,
      // so it has to be a single CommonJS file. It runs outside the page's context and before
      // "did-finish-load".
      const script = new Function("require", "MessageChannel", readFileSync(this.preload, "utf8"));
      script((name: string) => {
        only(name === "electron", `A sandboxed script can't require ${name}`);
        return this.renderer();
      }, MessageChannel);
    }
    this.emit("did-finish-load");
  }

  /** The module `electron` as the preload script has it. */
  private renderer() {
    return {
      contextBridge: {
        // The function is turned into its source and compiled again inside the page, so it can use
        // its arguments and the page's globals but nothing from the scope it was written in.
        executeInMainWorld: ({ func, args }: { func: Callable; args: unknown[] }) =>
          runInContext(`(${func})`, this.page)(...args.map(bridged)),
      },
      ipcRenderer: {
        // The ports reach main wrapped, as main knows them; the message itself is dropped.
        postMessage: (channel: string, _message: null, ports: MessagePort[]) =>
          this.ipc.emit(channel, { ports: ports.map((port) => new MessagePortMain(port)) }),
        sendSync: (channel: string, ...args: unknown[]) => {
          const event = { returnValue: undefined };
          // The listener must set returnValue before it returns, as it is read right after. With
          // no listener the answer is undefined.
          this.ipc.emit(channel, event, ...args);
          return structuredClone(event.returnValue);
        },
      },
      webUtils: { getPathForFile: () => "" },
    };
  }

  setWindowOpenHandler(): void {}
  isLoadingMainFrame = () => false;
  reload(): void {
    // Electron tells those who wait for the first load alone.
    this.load(this.url).catch(() => {});
  }
  /**
   * Being async, it turns an error in the expression into a rejection instead of throwing at the
   * caller.
   */
  executeJavaScript = async (expression: string) => runInContext(expression, this.page);
  undo = () => void asked.push(["undo in the page"]);
  crash(): void {
    // The old globals are gone before the listeners hear of it. The address is kept, so a reload
    // can bring the page back.
    this.page = createContext({});
    this.emit("render-process-gone", {}, { reason: "crashed" });
  }
}

interface WebPreferences {
  readonly preload?: string;
  readonly session?: Session;
}

export class BrowserWindow extends EventEmitter {
  /**
   * The windows that still live; being in this list is what isDestroyed goes by.
   */
  static open: BrowserWindow[] = [];
  readonly webContents: WebContents;
  private isShown = false;

  constructor({ webPreferences }: { webPreferences: WebPreferences }) {
    super();
    only(ready, "a window before ready");
    this.webContents = new WebContents(webPreferences);
    // Comes after each load, so a reload sends it again.
    this.webContents.on("did-finish-load", () => this.emit("ready-to-show"));
    BrowserWindow.open.push(this);
  }
  loadURL = (url: string): Promise<void> => this.webContents.load(url);
  isDestroyed = () => !BrowserWindow.open.includes(this);
  /**
   * Lets an answer through only while the window lives, as calls on a destroyed one throw.
   */
  private ask<T>(answer: T): T {
    only(!this.isDestroyed(), "Object has been destroyed");
    return answer;
  }
  isVisible = () => this.ask(this.isShown);
  isMinimized = () => this.ask(false);
  isFocused = () => this.ask(this.isShown);
  show(): void {
    this.isShown = this.ask(true);
    this.emit("focus");
  }
  close(): void {
    // Listeners may prevent a close; destroy asks nobody.
    if (goesOn(this, "close")) this.destroy();
  }
  destroy(): void {
    if (this.isDestroyed()) return;
    // Taken from the list first, so a listener for "closed" already finds the window destroyed.
    // During a quit "window-all-closed" is left out, as quit goes on by itself.
    BrowserWindow.open = BrowserWindow.open.filter((window) => window !== this);
    this.emit("closed");
    if (BrowserWindow.open.length === 0 && !app.isQuitting) app.emit("window-all-closed");
  }
}

export const Menu = {
  buildFromTemplate: (items: unknown) => items,
  setApplicationMenu: (items: unknown) => void asked.push(["menu", items]),
  sendActionToFirstResponder: (action: string) => void asked.push([`${action} in a panel`]),
};
export const dialog = {
  async showMessageBox(...box: unknown[]) {
    // The options come last, whether or not a window is given before them.
    asked.push(["message", box.at(-1)]);
    // With no answer waiting, the person has chosen no button: -1.
    return { response: answers.shift() ?? -1 };
  },
};
export class Notification extends EventEmitter {
  static isSupported = () => false;
}
export const nativeTheme = {};
export const powerMonitor = new EventEmitter();
export const safeStorage = {
  isEncryptionAvailable: () => true,
  // Reversed bytes, so that stored text differs from what was put in: "ab" is kept as "ba".
  encryptString: (text: string) => Buffer.from(text).reverse(),
  // Copied first, because reverse works in place and would turn the caller's bytes around.
  decryptString: (bytes: Buffer) => Buffer.from(bytes).reverse().toString(),
};
export const shell = {};
export const systemPreferences = { registerDefaults: () => {} };

/** Runs a few lines with what stands above in reach, and tells what became of them. */
process.on("message", async ({ id, lines }: { id: number; lines: string }) => {
  // These names become the parameters of the function below, and the same order of keys and values
  // matches each to its object.
  const names = { app, BrowserWindow, session, asked, answers, sleep };
  try {
    // The lines are the body of an async function: they may use await, and need a return to give a
    // value.
    const run = new Function(...Object.keys(names), `return (async () => { ${lines} })()`);
    // The id lets the asker match an answer to its question. Without a channel to a parent process
    // there is no `send`.
    process.send?.({ id, value: await run(...Object.values(names)) });
  } catch (error) {
    process.send?.({ id, error: String(error) });
  }
});

const { main } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
// Ready when the main module has run to its end, not before. Not awaited here: that module imports this one.
void import(pathToFileURL(resolve(folder, main)).href).then(() => {
  // Set before the event, so that its listeners may already open windows and handle schemes.
  ready = true;
  app.emit("ready");
});
