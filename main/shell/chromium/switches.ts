/** The switches of the command line, and those that the application adds before it is ready. */
import type { Switches } from "./host.ts";

export interface AddedSwitches extends Switches {
  append(name: string, value?: string): void;
  /** Whether the application itself asked for it, whatever the command line says. */
  isAppended(name: string): boolean;
  /** What Chromium is started with beside the host's own. */
  forBrowser(): string[];
}

/**
 * What Chromium gets of the command line itself: the port by which the window is reached from elsewhere, and the way in
 * for an ordinary user where no sandbox can be had.
 */
const PASSED_ON = ["remote-debugging-port", "no-sandbox"];

export function createSwitches(commandLine: readonly string[]): AddedSwitches {
  const added = new Map<string, string | null>();
  const given = new Map(
    commandLine
      .filter((word) => word.startsWith("--"))
      .map((word) => {
        const [name = "", ...value] = word.slice(2).split("=");
        return [name, value.length > 0 ? value.join("=") : null] as const;
      }),
  );
  return {
    has: (name) => added.has(name) || given.has(name),
    value: (name) => added.get(name) ?? given.get(name) ?? null,
    append: (name, value) => void added.set(name, value ?? null),
    isAppended: (name) => added.has(name),
    forBrowser() {
      const passedOn = [...given].filter(([name]) => PASSED_ON.includes(name));
      return [...added, ...passedOn].map(([name, value]) =>
        value === null ? `--${name}` : `--${name}=${value}`,
      );
    },
  };
}
