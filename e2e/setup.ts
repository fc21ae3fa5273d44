// Makes the runs possible wherever they start: programs, a current build, and a display.
import { spawn } from "node:child_process";
import { once } from "node:events";
import { buildIfChanged } from "../scripts/build.mjs";
import { hasDisplay, setUp } from "../scripts/setup.mjs";

export default async function (): Promise<() => void> {
  setUp({ forTests: true });
  await buildIfChanged();
  return hasDisplay() ? () => {} : openDisplay();
}

/** A virtual screen on the first free number, which Xvfb itself finds and tells. */
async function openDisplay(): Promise<() => void> {
  const screen = spawn(
    "Xvfb",
    ["-displayfd", "1", "-screen", "0", "1680x1050x24", "-nolisten", "tcp"],
    {
      stdio: ["ignore", "pipe", "ignore"],
    },
  );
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
