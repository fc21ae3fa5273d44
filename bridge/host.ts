/** What the host gives this script alone: it stands in the scope around it, out of the page's reach. */

/** The page's way to main: whole messages, as bytes. */
export interface Line {
  send(message: Uint8Array<ArrayBuffer>): void;
  /** Given once. The line closes for good. */
  listen(hear: (message: Uint8Array) => void, closed: () => void): void;
  /** What main answers on a channel, null for nothing. The page stands still until then. */
  read(channel: string): Uint8Array | null;
}

/** A browser that the host drives from outside, where this script opens the line itself. */
export interface DrivenBrowser {
  /** Opens main's doors to this window. */
  readonly secret: string;
  /** The application's own schemes, as "tarn:". */
  readonly schemes: readonly string[];
}

/** A shell that has a line of its own, and keeps its page an application's window by itself. */
export interface NativeShell extends Line {
  /** "" for a file that the page made itself. */
  pathForFile(file: File): string;
}

declare const mivoHost: DrivenBrowser | NativeShell;

export const host = mivoHost;
