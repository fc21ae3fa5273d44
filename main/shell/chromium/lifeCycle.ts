/** The application's life: ready, the order in which it quits, and the signals that ask for it. */
import { Emitter } from "../emitter.ts";
import { createQuit } from "../quit.ts";
import type { Application, ApplicationEvents, ShellWindow } from "../types.ts";
import { watchSleep } from "./sleep.ts";

export interface LifeCycleDeps {
  windows(): readonly ShellWindow[];
  /** What has to be up before the application is ready. */
  start(): Promise<void>;
  /** Ends what the host started. */
  end(): Promise<void>;
}

export interface LifeCycle extends Pick<Application, "on" | "isReady" | "quit" | "exit"> {
  readonly events: Emitter<ApplicationEvents>;
  allClosed(): void;
}

export function createLifeCycle({ windows, start, end }: LifeCycleDeps): LifeCycle {
  const events = new Emitter<ApplicationEvents>();
  let ready = false;
  let ending = false;
  const { quit, allClosed } = createQuit(events, windows, () => {
    ending = true;
    end().finally(() => process.exit());
  });

  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, quit);
  watchSleep(() => events.emit("resume"));

  // The application sets up what must stand before ready in the turn that creates the shell.
  setImmediate(async () => {
    await start();
    if (ending) return;
    ready = true;
    events.emit("ready");
  });

  return {
    events,
    on: (event, listener) => events.on(event, listener),
    isReady: () => ready && !ending,
    quit,
    exit: (code) => process.exit(code),
    allClosed,
  };
}
