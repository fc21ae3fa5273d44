/** What the program that starts this host knows of itself. */
export interface HostOptions {
  /** The folder that holds package.json, whose version is the application's. */
  readonly appPath: string;
  readonly resourcesPath: string;
  readonly packaged: boolean;
  /** The built bridge script, given to every window before its own scripts. */
  readonly bridgeScript: string;
  /** The browser to run: Chromium or Chrome. */
  readonly browser: string;
}

/** The command line's switches, and those that the application added before ready. */
export interface Switches {
  has(name: string): boolean;
  /** The text after "=", or null for a switch without one or that is not given. */
  value(name: string): string | null;
}
