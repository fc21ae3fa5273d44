/** How Chromium is started: as an application's window, offline, in the desk's own colours. */
import type { WindowOptions } from "../types.ts";
import { ORIGIN } from "./server.ts";

export interface BrowserOptions {
  readonly executable: string;
  /** Chromium's own folder; another Chromium on the same one would take this one's windows. */
  readonly profile: string;
  /** Where the server listens that the windows load from. */
  readonly serverPort: number;
  /** What the application adds to the command line. */
  readonly switches: readonly string[];
}

/** What a window shows before its page has drawn anything. */
export type Ground = Pick<WindowOptions, "title" | "width" | "height" | "background">;

/** The window needs no outside address, and Chromium asks for many unless told not to. */
const OFFLINE = [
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
  "--force-dark-mode",
  "--no-first-run",
  "--no-default-browser-check",
  "--hide-crash-restore-bubble",
  "--disable-extensions",
  "--disable-default-apps",
  "--disable-pinch",
  "--overscroll-history-navigation=0",
  "--disable-features=Translate,MediaRouter,AutofillServerCommunication,OptimizationHints",
  // Without it a bar warns of the flags below and says that security will suffer.
  "--test-type",
  "--autoplay-policy=no-user-gesture-required",
  // All that the pages load lies on this disk already, the creator's films first of all.
  "--disk-cache-size=1",
  // Chromium keeps no password for us, and must not ask the desktop's key ring for one.
  "--password-store=basic",
  "--use-mock-keychain",
];

/** The frame is drawn before any page, in the desktop's colours: light ones would flash. */
export const DARK_FRAME = { GTK_THEME: "Adwaita:dark" };

/** `mark` tells the window's target from others, since it stands in its first address. */
export function commandLine(options: BrowserOptions, ground: Ground, mark: string): string[] {
  const { title, width, height, background } = ground;
  const page = `<title>${title}</title><body style="background:${background}">`;
  return [
    `--app=data:text/html,${encodeURIComponent(page)}#${mark}`,
    `--window-size=${width},${height}`,
    `--user-data-dir=${options.profile}`,
    ...PLAIN,
    ...OFFLINE,
    `--host-resolver-rules=MAP ${new URL(ORIGIN).host} 127.0.0.1:${options.serverPort}, MAP 127.0.0.1 127.0.0.1, MAP * ~NOTFOUND`,
    ...options.switches,
    // Chromium's sandbox does not run as root.
    ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []),
  ];
}

export function markOf(url: string): string {
  return url.slice(url.lastIndexOf("#") + 1);
}
