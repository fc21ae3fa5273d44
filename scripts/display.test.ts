/*
 * Runs openPicturedDisplay in a Node.js process of its own, interrupts that and checks that the
 * programs it spawned end with it. Shell scripts named Xvfb and ffmpeg come first on its PATH and
 * note their process ids in files. These are read once the child prints "up", which it does only
 * after its signal handlers are in place.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, readFileSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { ROOT } from "./setup.mjs";

test.runIf(process.platform === "linux")(
  "an interrupt before the desk listens for it leaves no virtual screen behind",
  async () => {
    const folder = mkdtempSync(join(tmpdir(), "mivo-display-"));
    for (const name of ["Xvfb", "ffmpeg"]) {
      // The 7 is what openDisplay reads as the display's number, making ":7". With exec, sleep
      // keeps the id that $$ wrote.
      const lines = `#!/bin/sh\necho $$ > "${folder}/${name}.pid"\necho 7\nexec sleep 60\n`;
      writeFileSync(join(folder, name), lines, { mode: 0o755 });
    }
    const lines = `import(${JSON.stringify(join(ROOT, "scripts", "display.mjs"))})
      .then(({ openPicturedDisplay }) => openPicturedDisplay("window.png"))
      .then(() => setInterval(() => console.log("up"), 200))`;
    const { DISPLAY: _none, WAYLAND_DISPLAY: _neither, ...env } = process.env;
    const start = spawn(process.execPath, ["-e", lines], {
      env: { ...env, PATH: `${folder}:${env.PATH}` },
      stdio: ["ignore", "pipe", "inherit"],
    });
    await once(start.stdout, "data");
    const pids = ["Xvfb", "ffmpeg"].map((name) =>
      Number(readFileSync(join(folder, `${name}.pid`), "utf8")),
    );
    start.kill("SIGINT");
    await once(start, "exit");
    for (const pid of pids) await vi.waitFor(() => expect(isRunning(pid)).toBe(false));
  },
);

/** One that ended may still be listed until somebody asks how. */
function isRunning(pid: number): boolean {
  try {
    return !/^State:\s+Z/m.test(readFileSync(`/proc/${pid}/status`, "utf8"));
  } catch {
    return false;
  }
}
