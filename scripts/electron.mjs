// A Mac opens Mivo in Electron, which gives it the system's own window, menus and Keychain. Elsewhere, and wherever
// Electron can't be had, Chromium draws the window.
import { spawn, spawnSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { ROOT } from "./setup.mjs";

const PACKAGE = join(ROOT, "node_modules", "electron");

/** Electron's program where Mivo opens in it, null where Chromium draws the window. */
export function findElectron(folder = PACKAGE, platform = process.platform) {
  // Whoever names a Chromium wants that one.
  return platform === "darwin" && !process.env.MIVO_CHROMIUM ? fetchElectron(folder) : null;
}

/** The program, fetched when it is not there yet; null where it can't be had or doesn't run. */
export function fetchElectron(folder = PACKAGE) {
  const place = join(folder, "path.txt");
  if (!existsSync(place)) console.log("Fetching Electron: over 100 MB, this once…");
  // The package's own program knows what is there already, and is as quick as a look.
  if (!succeeds(process.execPath, join(folder, "install.js"))) {
    console.log("Electron could not be fetched, so Mivo opens in Chromium this time.");
    return null;
  }
  const program = join(folder, "dist", readFileSync(place, "utf8"));
  // It needs a newer macOS than Mivo does, and would end there with no word.
  if (succeeds(program, "--version")) return program;
  console.log(NOT_OPENED);
  return null;
}

const succeeds = (/** @type {string} */ program, /** @type {string} */ argument) =>
  spawnSync(program, [argument], {
    stdio: "ignore",
    env: {
      ...process.env,
      // Then Electron opens nothing, and answers as Node.js does.
      ELECTRON_RUN_AS_NODE: "1",
      // What is fetched is held against the checksums that came with the package, never against fetched ones.
      electron_use_remote_checksums: "",
      npm_config_electron_use_remote_checksums: "",
    },
  }).status === 0;

/**
 * Runs the desk in Electron, and answers the code that it ended with. Null says that it never opened a window. This
 * process lives as long: the stand-in services run in it, and a desk that is asked to quit may still ask back.
 */
export async function runElectron(/** @type {string} */ program, /** @type {string[]} */ ...args) {
  const { ELECTRON_RUN_AS_NODE: _plain, ...env } = process.env;
  const wait = () => {};
  const passOn = () => desk.kill("SIGTERM");
  // A terminal tells the desk by itself.
  process.on("SIGINT", wait).on("SIGHUP", wait).on("SIGTERM", passOn);
  const desk = spawn(program, args, { stdio: "inherit", env });
  /** @type {number | null} */
  const code = await new Promise((ended) => {
    desk.on("error", () => ended(NEVER_OPENED));
    desk.on("exit", (code, signal) => {
      if (signal && CRASHES.includes(signal)) {
        console.log(
          `Mivo ended by a fault of Electron (${signal}): start it again, or set MIVO_CHROMIUM to the path of Chrome to open it there.`,
        );
      }
      // A signal leaves no code.
      ended(code ?? 2);
    });
  });
  process.off("SIGINT", wait).off("SIGHUP", wait).off("SIGTERM", passOn);
  if (code !== NEVER_OPENED) return code;
  console.log(NOT_OPENED);
  return null;
}

/** The signals that a program ends by and that nobody sends it. */
const CRASHES = ["SIGABRT", "SIGBUS", "SIGILL", "SIGSEGV", "SIGTRAP"];

const NOT_OPENED = "Mivo could not open in Electron, so it opens in Chromium this time.";
/** How a desk ends that fails before its first window. */
const NEVER_OPENED = 1;
