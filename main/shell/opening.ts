/** Gives addresses and folders to the desktop, each program started by itself without a shell. */
import { spawn } from "node:child_process";
import { stat } from "node:fs/promises";
import { dirname, isAbsolute } from "node:path";
import type { Application, Facts } from "./types.ts";

/** Some desktops' opener lives as long as the browser it started: by then it has opened. */
const OPENED_MS = 3000;

export type Opening = Pick<Application, "openExternal" | "revealFile" | "openFolder">;

export function createOpening(platform: Facts["platform"]): Opening {
  const onMac = platform === "darwin";
  const open = (...args: string[]) => run(onMac ? "/usr/bin/open" : "xdg-open", args);

  async function openFolder(path: string): Promise<void> {
    // Anything else would be started by the program that is made for it.
    if (!isAbsolute(path) || !(await stat(path)).isDirectory()) {
      throw new Error(`This is not a folder: ${path}`);
    }
    // A Mac takes some folders for applications, unless the Finder is told to show them.
    await (onMac ? open("-a", "Finder", path) : open(path));
  }

  return {
    async openExternal(url) {
      const { protocol, href } = new URL(url);
      if (!["https:", "http:", "mailto:"].includes(protocol)) {
        throw new Error(`Only web and mail addresses open in the browser, not ${protocol}`);
      }
      await open(href);
    },
    openFolder,
    revealFile: (path) => openFolder(dirname(path)),
  };
}

function run(program: string, args: readonly string[]): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, { stdio: "ignore", detached: true });
    const timer = setTimeout(resolve, OPENED_MS);
    child.on("error", reject);
    child.on("exit", (code) => {
      clearTimeout(timer);
      if (code === 0) resolve();
      else reject(new Error(`Nothing here opens ${args.at(-1)} (${program} answered ${code}).`));
    });
    child.unref();
  });
}
