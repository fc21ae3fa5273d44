/**
 * How the features of this host reach its windows. A feature is a file with one factory that answers
 * its share of the shell's interface and names in its argument's type what it needs; index.ts joins
 * them.
 */
import type { WorkPage } from "../pictures.ts";
import type { ShellWindow } from "../types.ts";
import type { Session } from "./pipe.ts";

/** The page of one window: the same object from its first load to the window's end. */
export interface Page {
  readonly window: ShellWindow;
  readonly session: Session;
  /** True while the page's process is dead: nothing can be drawn over it. */
  isGone(): boolean;
}

/** A small window that a feature draws by itself, with the desk's own window or without. */
export interface Panel {
  readonly session: Session;
  close(): void;
  /** Told once, also when the person closed it. */
  onClosed(listener: () => void): void;
}

export interface PanelOptions {
  readonly title: string;
  readonly width: number;
  readonly height: number;
  readonly background: string;
}

export interface Pages {
  /**
   * Tells each new window's page before it loads: the place to add scripts that outlive a
   * reload (`Page.addScriptToEvaluateOnNewDocument`, in a world of their own, so that the
   * window's scripts see nothing of them) and to listen. `Page`, `Runtime` and `DOM` events
   * are on. The load waits for what the listener gives back.
   */
  onPage(listener: (page: Page) => Promise<void> | void): void;
  /** Null once the window is closed. */
  pageOf(window: ShellWindow): Page | null;
  openPanel(options: PanelOptions): Promise<Panel>;
  /** On an empty document of the host's own server, in a session that lives in memory. */
  openWorkPage(): Promise<WorkPage>;
}
