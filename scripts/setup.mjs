// Makes a fresh clone ready to run: the Node.js version, the packages and the programs that Mivo
// drives. Runs before any package is installed, so it uses Node's own modules alone, and only
// what old versions of them have too: an old Node.js must get as far as saying that it is old.
import { spawnSync } from "node:child_process";
import {
  accessSync,
  constants,
  existsSync,
  readdirSync,
  readFileSync,
  realpathSync,
  statSync,
} from "node:fs";
import { homedir } from "node:os";
import { basename, delimiter, dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

export const ROOT = dirname(dirname(fileURLToPath(import.meta.url)));

/** What stands between the creator and the desk, in one sentence that says what to do. */
export class SetUpProblem extends Error {}

/** @typedef {{ anywhere?: boolean, inElectron?: boolean }} Use `anywhere`: also where there is no display */

/** Installs the packages, and the programs that Mivo drives. */
export function setUp(/** @type {Use} */ use = {}) {
  installPackages();
  const missing = missingPrograms(use);
  if (missing.length > 0) installPrograms(missing, use);
  // The desk's shell looks for Chromium under this name.
  if (!use.inElectron) process.env.MIVO_CHROMIUM = findChromium();
}

export function checkNode(/** @type {string} */ version) {
  const [major = 0, minor = 0] = version.split(".").map(Number);
  const runs = major >= 24 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19);
  if (!runs) {
    throw new SetUpProblem(
      `Mivo needs Node.js 20.19, 22.12, or 24 and later, and this is ${version}: install a newer one from nodejs.org.`,
    );
  }
}

/** One start as root, by sudo, leaves files in these folders that the next one can't write over. */
export function checkOwner(/** @type {string[]} */ ...folders) {
  const isOpen = (/** @type {string} */ file) =>
    !existsSync(file) || allows(file, constants.R_OK | constants.W_OK);
  const areOpen = folders
    .filter(existsSync)
    .every((one) => isOpen(one) && readdirSync(one).every((name) => isOpen(join(one, name))));
  if (areOpen) return;
  throw new SetUpProblem(
    `Another user has started Mivo here, as sudo does, and left files that you can't change. Make them yours, then start again:\nsudo chown -R $(id -u) "${ROOT}"`,
  );
}

export function installPackages() {
  const wanted = readLock("package-lock.json");
  const installed = readLock("node_modules/.package-lock.json");
  if (wanted && installed && packagesMatch(wanted, installed)) return;
  checkOwner(join(ROOT, "node_modules"));
  console.log("Installing Mivo's packages…");
  // Electron asks for a newer Node.js than Mivo does, but runs on a Node.js of its own.
  const quiet = ["--no-audit", "--no-fund", "--loglevel=error"];
  const npm = spawnSync("npm", ["ci", "--include=dev", ...quiet], { cwd: ROOT, stdio: "inherit" });
  if (npm.status !== 0) {
    throw new SetUpProblem(
      "Mivo's packages could not be installed: check the network, then start again.",
    );
  }
}

/** @typedef {{ packages: Record<string, { version?: string, optional?: boolean }> }} Lock */

/** @returns {Lock | undefined} */
function readLock(/** @type {string} */ file) {
  try {
    return JSON.parse(readFileSync(join(ROOT, file), "utf8"));
  } catch {
    return undefined;
  }
}

/**
 * Whether every package of the lock is installed in its version. Optional ones are left out where
 * they don't fit the machine, and what is installed beyond the lock does no harm.
 */
export function packagesMatch(/** @type {Lock} */ wanted, /** @type {Lock} */ installed) {
  return Object.entries(wanted.packages).every(([path, { version, optional }]) => {
    const found = installed.packages[path];
    return path === "" || (found ? found.version === version : optional === true);
  });
}

/** @typedef {"chromium" | "ffmpeg" | "xvfb"} Program named as Debian names its package */

function missingPrograms(/** @type {Use} */ { anywhere, inElectron }) {
  /** @type {Program[]} */
  const missing = [];
  if (!inElectron && !findChromium()) missing.push("chromium");
  if (!onPath("ffmpeg") || !onPath("ffprobe")) missing.push("ffmpeg");
  if (anywhere && !hasDisplay() && !onPath("Xvfb")) missing.push("xvfb");
  return missing;
}

/** Whether a window can open here. macOS always has a display. */
export function hasDisplay() {
  return (
    process.platform === "darwin" || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
  );
}

export function findChromium() {
  const setting = process.env.MIVO_CHROMIUM;
  if (setting) {
    if (runnable(setting)) return setting;
    throw new SetUpProblem(
      `MIVO_CHROMIUM names ${setting}, which is no program: set it to the path of Chromium or Chrome.`,
    );
  }
  return browsers().find((file) => !isSnap(file));
}

function browsers() {
  const names = ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome"];
  const usual =
    process.platform === "darwin"
      ? ["Google Chrome", "Chromium"].flatMap((name) =>
          ["/", homedir()].map((at) =>
            join(at, "Applications", `${name}.app`, "Contents/MacOS", name),
          ),
        )
      : ["/snap/bin/chromium", "/opt/google/chrome/chrome", "/usr/lib/chromium/chromium"];
  return [...names.flatMap((name) => onPath(name) || []), ...usual.filter(runnable)];
}

/** A snap may not write to hidden folders, and the window's profile lies in one. */
function isSnap(/** @type {string} */ file) {
  const program = realpathSync(file);
  if (basename(program) === "snap") return true;
  // Ubuntu's own command is a small script that starts the snap.
  return statSync(program).size < 10000 && readFileSync(program, "utf8").includes("/snap/bin/");
}

function onPath(/** @type {string} */ name) {
  const folders = (process.env.PATH || "").split(delimiter).filter(Boolean);
  return folders.map((folder) => join(folder, name)).find(runnable);
}

const runnable = (/** @type {string} */ file) => allows(file, constants.X_OK);

function allows(/** @type {string} */ file, /** @type {number} */ use) {
  try {
    accessSync(file, use);
    return true;
  } catch {
    return false;
  }
}

function installPrograms(/** @type {Program[]} */ missing, /** @type {Use} */ use) {
  const names = missing.join(" and ");
  console.log(`Installing ${names}…`);
  for (const [program, ...args] of installSteps(missing)) {
    // A step may fail and the programs be there all the same: what counts is looked at below.
    spawnSync(program, args, {
      stdio: ["ignore", "inherit", "inherit"],
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    });
  }
  const still = missingPrograms(use);
  if (still.includes("chromium") && browsers().length > 0) {
    throw new SetUpProblem(
      "The Chromium of this machine is a snap, which can't keep Mivo's profile: install Google Chrome, then start again.",
    );
  }
  if (still.length > 0) {
    throw new SetUpProblem(
      `Mivo needs ${still.join(" and ")}, which could not be installed from here: install them, then start again.`,
    );
  }
}

/** @returns {[string, ...string[]][]} */
function installSteps(/** @type {Program[]} */ missing) {
  if (process.platform === "darwin" && onPath("brew")) {
    return missing.map((name) =>
      name === "chromium"
        ? ["brew", "install", "--cask", "google-chrome"]
        : ["brew", "install", name],
    );
  }
  const root = process.getuid?.() === 0;
  const sudo = !root && spawnSync("sudo", ["-n", "true"]).status === 0;
  if (!existsSync("/usr/bin/apt-get") || !(root || sudo)) return [];
  /** @type {(...args: string[]) => [string, ...string[]]} */
  const apt = (...args) => {
    const options = ["-o", "DPkg::Lock::Timeout=300", "-o", "Acquire::Retries=3"];
    return root
      ? ["apt-get", ...options, ...args]
      : ["sudo", "-n", "DEBIAN_FRONTEND=noninteractive", "apt-get", ...options, ...args];
  };
  // One by one: a name that this system's lists lack would keep the others out.
  // What these packages only recommend is a printer's set-up and services for a network.
  const install = ["install", "-y", "--no-install-recommends"];
  const packages = missing.flatMap((name) =>
    // Where the system refuses user namespaces, Chromium opens for an ordinary user only with this.
    name === "chromium" ? [name, "chromium-sandbox"] : name,
  );
  return [apt("update"), ...packages.map((name) => apt(...install, name))];
}
