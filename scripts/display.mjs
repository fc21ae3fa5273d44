// A virtual screen for windows that open where there is none.
import { spawn } from "node:child_process";
import { once } from "node:events";
import { hasDisplay } from "./setup.mjs";

/** Puts a display into this process's environment when it has none; the answer ends it. */
export async function openDisplay() {
  if (hasDisplay()) return () => {};
  // Xvfb itself finds a free number and tells it.
  const options = ["-displayfd", "1", "-screen", "0", "1680x1050x24", "-nolisten", "tcp"];
  const screen = spawn("Xvfb", options, { stdio: ["ignore", "pipe", "ignore"] });
  const [number] = await Promise.race([
    once(screen.stdout, "data"),
    once(screen, "exit").then(() => {
      throw new Error("Xvfb ended without opening a display.");
    }),
  ]);
  process.env.DISPLAY = `:${String(number).trim()}`;
  return () => {
    screen.kill();
  };
}
