import type { ProgramFacts } from "../facts.ts";

export interface HostOptions extends ProgramFacts {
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
