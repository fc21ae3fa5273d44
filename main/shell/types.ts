/**
 * What Mivo asks of the desktop shell it runs in.
 *
 * The names, the events and their order are those of a desktop application shell with one web
 * view per window, so that a host is a thin file over such a shell. Nobody else asks the
 * operating system anything: a fact of the machine comes from `facts` and `paths`.
 */

/** Takes a listener for an event; the answer removes exactly that listener. */
export interface Emits<Events extends { [E in keyof Events]: unknown[] }> {
  on<E extends keyof Events>(event: E, listener: (...args: Events[E]) => void): () => void;
}

/** An event whose consequence a listener may stop, while it is being told. */
export interface Preventable {
  prevent(): void;
}

// Application

export interface Facts {
  readonly platform: "darwin" | "linux";
  /** Whether the shell runs a packaged application, not a source tree. */
  readonly packaged: boolean;
  readonly name: string;
  readonly version: string;
  /** As Node.js names it: "arm64", "x64". */
  readonly arch: string;
  /** The operating system's own version: digits and dots. */
  readonly systemVersion: string;
  readonly kernelRelease: string;
  /** The first processor's model. */
  readonly processor: string;
  readonly memoryBytes: number;
  /** Another text after each start of the machine, where the system tells one. */
  readonly bootSession?: string;
  /** The system's locale, as "fr-FR". */
  readonly locale: string;
  /** The languages the person asks for in the system's settings, the best first. */
  readonly preferredLanguages: readonly string[];
}

export interface Paths {
  /** Where applications keep their data; the profile is a folder of it. */
  readonly appData: string;
  /** The profile folder. */
  readonly userData: string;
  readonly home: string;
  readonly documents: string;
  readonly downloads: string;
  readonly videos: string;
  readonly temp: string;
  /** The application's own folder: in a source tree, the one that holds package.json. */
  readonly appPath: string;
  readonly resourcesPath: string;
  readonly executable: string;
}

export interface ApplicationEvents {
  /** Once: from here on there may be windows, a menu and dialogs. */
  ready: [];
  /** The application was asked to the front with no window of its own in question (the dock). */
  activate: [];
  /** A second launch with the same profile; that process has already ended. */
  secondInstance: [];
  /** A quit begins; preventing it keeps every window open. */
  beforeQuit: [event: Preventable];
  /** Every window is closed and the process ends after this. */
  willQuit: [];
  /** The last window closed, outside a quit. */
  windowAllClosed: [];
  /** The machine woke from sleep. */
  resume: [];
}

export interface Application extends Emits<ApplicationEvents> {
  readonly facts: Facts;
  readonly paths: Paths;

  // Before ready
  setName(name: string): void;
  setUserData(folder: string): void;
  hasSwitch(name: string): boolean;
  appendSwitch(name: string, value?: string): void;
  /** A default of the system's own settings for this application (macOS); elsewhere nothing. */
  setSystemDefault(name: string, value: boolean): void;
  /** False when another process of this profile runs: that one is told `secondInstance`. */
  lockInstance(): boolean;

  isReady(): boolean;
  /** `beforeQuit`, each window's `close` and `closed`, `willQuit`, end. */
  quit(): void;
  /** Ends at once: nobody is asked and no event is told. */
  exit(code: number): void;

  showApp(): void;
  /** Brings the application to the front, over what the person works in now. */
  focusApp(): void;
  setDockIcon(file: string): void;
  inApplicationsFolder(): boolean;
  /** Moves the application and starts it again from there; false when it did not move. */
  moveToApplicationsFolder(): boolean;

  /** Opens an address in the system's browser; rejects when nothing opened it. */
  openExternal(url: string): Promise<void>;
  /** Shows a file in its folder; the file itself is never opened. */
  revealFile(path: string): Promise<void>;
  openFolder(path: string): Promise<void>;

  /**
   * Development only: asks about every request the shell's web views make, and refuses what
   * `allow` answers false to.
   */
  blockRequests(allow: (request: WebRequest) => boolean): void;
}

export interface WebRequest {
  readonly url: string;
  readonly method: string;
  /** "window" for the desk's own windows, "other" for every separate session. */
  readonly session: "window" | "other";
}

// Windows

/** What there is of a window before its page. */
export interface WindowGround {
  readonly width: number;
  readonly height: number;
  /** As "#102030". */
  readonly background: string;
}

export interface WindowOptions extends WindowGround {
  readonly minWidth: number;
  readonly minHeight: number;
  readonly title: string;
  readonly titleBar: "system" | "hidden";
  /** Where the window's own buttons stand in a hidden title bar, in points. */
  readonly buttons: { readonly x: number; readonly y: number };
  /** False keeps the window hidden until `show()`. */
  readonly show: boolean;
  /**
   * The index page: the path of an HTML file, whose folder is served beside it, or, in
   * development, the http address of the server on this machine that builds it.
   */
  readonly page: string;
}

export interface WindowEvents {
  /** Once: the page drew its first frame, and the window can be shown without a flash. */
  readyToShow: [];
  /** The page finished loading; told again after every reload. */
  loaded: [];
  focus: [];
  blur: [];
  hide: [];
  /** The window is asked to close; preventing it keeps it open. */
  close: [event: Preventable];
  closed: [];
  /** The page's process ended; the window stands, and `reload()` brings the page back. */
  pageGone: [details: { readonly reason: "clean-exit" | "crashed" | "killed" }];
  /** The page asked for a new window, which it never gets. */
  newWindow: [url: string];
}

/** A window whose page can't navigate away from its index. */
export interface ShellWindow extends Emits<WindowEvents> {
  show(): void;
  hide(): void;
  focus(): void;
  /** Brings a minimised window back. */
  restore(): void;
  /** Asks to close: `close` may be prevented. */
  close(): void;
  /** Closes without asking; only `closed` is told. */
  destroy(): void;
  reload(): void;
  isDestroyed(): boolean;
  isVisible(): boolean;
  isMinimized(): boolean;
  isFocused(): boolean;
  isLoading(): boolean;
  /** Runs an expression in the page; a promise is awaited, a throw rejects. */
  evaluate(expression: string): Promise<unknown>;
  /** Posts an event to the page. One sent while the page loads waits until the page listens. */
  send(channel: string, payload: unknown): void;
}

export interface Windows {
  /**
   * Once the instance is locked: begins to open the window that the first `open` takes, which then has less to wait
   * for. Settles as soon as the desk may do other work meanwhile.
   */
  prepareWindow(ground: WindowGround): Promise<void>;
  /** After ready only. */
  open(options: WindowOptions): ShellWindow;
  /** The windows that are not destroyed. */
  windows(): readonly ShellWindow[];
}

// Bridge

export interface Bridge {
  /**
   * Answers the page's calls on a channel. A throw or a rejection reaches the page as an error
   * with the same message and nothing else.
   */
  handle(channel: string, answer: (...args: unknown[]) => unknown): void;
  /** Answers a synchronous read, which holds the page up: from memory only. */
  answerSync(channel: string, answer: () => unknown): void;
}

// Menu

export type MenuRole =
  | "appMenu"
  | "about"
  | "services"
  | "hide"
  | "hideOthers"
  | "unhide"
  | "quit"
  | "close"
  | "undo"
  | "redo"
  | "cut"
  | "copy"
  | "paste"
  | "pasteAndMatchStyle"
  | "delete"
  | "selectAll"
  | "resetZoom"
  | "zoomIn"
  | "zoomOut"
  | "toggleFullScreen"
  | "window"
  | "minimize"
  | "zoom"
  | "front"
  | "help";

export interface MenuSeparator {
  readonly type: "separator";
}

export interface MenuCommand {
  readonly type?: "item";
  readonly label: string;
  readonly id?: string;
  /**
   * The shell performs it and gives it the standard shortcut. What the page does of itself at the shortcut of "undo", the
   * item does too.
   */
  readonly role?: MenuRole;
  /** As "CmdOrCtrl+Shift+O". */
  readonly accelerator?: string;
  readonly enabled?: boolean;
  readonly click?: () => void;
  readonly submenu?: readonly MenuItem[];
}

export type MenuItem = MenuSeparator | MenuCommand;

export interface Menu {
  setMenu(items: readonly MenuItem[]): void;
  /** The menu as it was last set. */
  menuItems(): readonly MenuItem[];
}

// Dialogs

export interface MessageBox {
  readonly type: "info" | "question" | "warning" | "error";
  readonly message: string;
  readonly detail?: string;
  /** The first stands where the system puts the button that Return presses. None: "OK". */
  readonly buttons?: readonly string[];
  /** The button that Return presses; 0 when left out. */
  readonly defaultId?: number;
  /** The answer when the box is dismissed (Escape, or its window closed); 0 when left out. */
  readonly cancelId?: number;
}

export interface FileFilter {
  readonly name: string;
  /** Without the dot. */
  readonly extensions: readonly string[];
}

interface OpenFiles {
  readonly title: string;
  readonly message?: string;
  readonly startIn?: string;
  readonly button?: string;
  readonly choose: "files" | "folders";
  readonly several?: boolean;
  /** Offers to make a new folder. */
  readonly createFolder?: boolean;
  readonly filters?: readonly FileFilter[];
}

interface SaveFile {
  readonly title: string;
  /** The folder and the name that the dialog starts with. */
  readonly path: string;
  readonly filters: readonly FileFilter[];
}

export interface Dialogs {
  /** The index of the pressed button. Over the window, or free when there is none. */
  message(window: ShellWindow | null, box: MessageBox): Promise<number>;
  /** The chosen paths, or null when the person cancels. */
  openFiles(window: ShellWindow | null, options: OpenFiles): Promise<readonly string[] | null>;
  /** The path to write to, or null when the person cancels. */
  saveFile(window: ShellWindow | null, options: SaveFile): Promise<string | null>;
}

// Notifications

export interface Notifications {
  notificationsSupported(): boolean;
  notify(notice: { readonly title: string; readonly body: string }, onClick: () => void): void;
}

// Media scheme

export interface MediaScheme {
  /**
   * Before ready. The scheme's addresses have a host and resolve like web addresses, the page's `fetch` may read them,
   * and players may ask for byte ranges and read while the answer streams.
   */
  registerScheme(scheme: string): void;
  /** After ready. The request carries the address as the page wrote it, and its `Range`. */
  handleScheme(scheme: string, answer: (request: Request) => Response | Promise<Response>): void;
}

// Secure storage

export interface SecureStorage {
  /** Whether a key would be safe here now; never true for a weaker store than it says. */
  canEncrypt(): boolean;
  /** Throws when `canEncrypt()` is false. */
  encrypt(text: string): Uint8Array;
  /** Throws when the bytes were not encrypted here, or can't be decrypted now. */
  decrypt(bytes: Uint8Array): string;
}

// Updates

export interface UpdateClientEvents {
  checking: [];
  available: [version: string];
  notAvailable: [];
  downloaded: [version: string];
  error: [message: string];
}

/** The platform's auto-update client, for a generic feed. */
export interface UpdateClient extends Emits<UpdateClientEvents> {
  autoDownload: boolean;
  autoInstallOnQuit: boolean;
  /** Whether the application starts again after an installation. */
  runAfterInstall: boolean;
  allowDowngrade: boolean;
  channel: string | null;
  /** The id that a staged roll-out draws on. */
  stagingId: string;
  log: { warn(text: string): void; error(text: string): void } | null;
  setFeed(feed: { readonly url: string; readonly multipleRanges: boolean }): void;
  checkForUpdates(): Promise<void>;
  quitAndInstall(): void;
}

export interface Updates {
  /** Null where this host has none: such an application is never updated by itself. */
  updater(): UpdateClient | null;
}

// Pictures

export interface PictureSize {
  readonly width: number;
  readonly height: number;
}

/** Bounds for a picture made smaller: it is never enlarged. */
export interface JpegOptions {
  readonly longestSide: number;
  /** From 0 to 100. */
  readonly quality: number;
}

export interface Pictures {
  /** The picture as a JPEG, or null when it does not decode. */
  toJpeg(file: string, options: JpegOptions): Promise<Uint8Array | null>;
  /** The system's thumbnail of any file as a JPEG, or null when it has none. */
  systemThumbnail(file: string, options: JpegOptions): Promise<Uint8Array | null>;
  /** Encodes rows of red, green, blue and alpha bytes. */
  encodePng(size: PictureSize, pixels: Uint8Array): Promise<Uint8Array>;
  /**
   * Proves a picture whole with the web view's own decoders, in a session of its own that sees
   * and keeps nothing. Null when it does not decode within 20 seconds.
   */
  decodeIsolated(
    bytes: Uint8Array,
    mediaType: "image/png" | "image/jpeg" | "image/webp",
  ): Promise<PictureSize | null>;
}

export interface Shell
  extends Application,
    Windows,
    Bridge,
    Menu,
    Dialogs,
    Notifications,
    MediaScheme,
    SecureStorage,
    Updates,
    Pictures {}
