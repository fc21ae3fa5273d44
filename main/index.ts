/** Starts the desk: what must be settled before the shell is ready, then what the creator sees. */
import { existsSync } from "node:fs";
import { join } from "node:path";
import { type AppInfo, type BootSnapshot, CHANNELS, SYNC } from "../shared/bridge.ts";
import { serveMedia } from "./desk/media.ts";
import { parseSettings, settingsText } from "./desk/settings.ts";
import { createWindowOpener } from "./desk/window.ts";
import { createChromiumShell } from "./shell/chromium/index.ts";
import { macLocale } from "./shell/locale.ts";
import type { ShellWindow } from "./shell/types.ts";
import { applyLanguage, launchLocale, mainLanguage } from "./strings/lookup.ts";

/** Set by the build. A release build has no development knobs. */
declare const RELEASE_BUILD: boolean;

const appPath = join(import.meta.dirname, "..", "..");
const shell = createChromiumShell({
  appPath,
  resourcesPath: join(appPath, "resources"),
  packaged: RELEASE_BUILD,
  bridgeScript: join(appPath, "dist", "bridge.js"),
  browser: process.env.MIVO_CHROMIUM ?? "chromium",
});
const newWindow = createWindowOpener({
  shell,
  // `npm run dev` serves the page itself, and changes it as its sources are saved.
  page:
    (!RELEASE_BUILD && process.env.MIVO_PAGE) || join(appPath, "dist", "renderer", "index.html"),
  now: Date.now,
  quitting: () => quitting,
});

let win: ShellWindow | null = null;
let quitting = false;

shell.setName("Mivo");
// The system would add a full-screen item of its own to the menus.
shell.setSystemDefault("NSFullScreenMenuItemEverywhere", false);
if (!shell.hasSwitch("user-data-dir")) shell.setUserData(join(shell.paths.appData, "Mivo"));
const settingsFile = join(shell.paths.userData, "settings.json");
const settings = () => parseSettings(settingsText(settingsFile));
const locale = launchLocale(settingsText(settingsFile));
if (locale) shell.appendSwitch("lang", locale);

if (shell.lockInstance()) {
  shell.registerScheme("tarn", { standard: true, secure: true, fetch: true, stream: true });
  shell.on("ready", startWhenReady);
  shell.on("secondInstance", () => {
    if (shell.isReady()) bringForward();
  });
  shell.on("beforeQuit", () => {
    quitting = true;
  });
  shell.on("windowAllClosed", () => {
    if (shell.facts.platform !== "darwin") shell.quit();
  });
} else {
  // The desk that runs brings its window forward.
  shell.exit(0);
}

function startWhenReady(): void {
  const { facts, paths } = shell;
  const icon = join(paths.resourcesPath, "icon.png");
  if (facts.platform === "darwin" && existsSync(icon)) shell.setDockIcon(icon);
  applyLanguage(settings().language, macLocale(facts));
  shell.handleScheme("tarn", (request) =>
    serveMedia(request, join(paths.resourcesPath, "welcome"), "sample"),
  );
  shell.handle(CHANNELS.appInfo, appInfo);
  shell.answerSync(SYNC.boot, bootSnapshot);
  openWindow();
  shell.on("activate", () => {
    if (!win) openWindow();
  });
}

function openWindow(): void {
  win = newWindow();
  win.on("closed", () => {
    win = null;
  });
}

function bringForward(): void {
  if (!win) openWindow();
  else {
    if (win.isMinimized()) win.restore();
    win.show();
    win.focus();
  }
}

function appInfo(): AppInfo {
  const { language, hideAccount, previews } = settings();
  return {
    version: shell.facts.version,
    name: "Mivo",
    platform: shell.facts.platform,
    language: mainLanguage(),
    languagePreference: language,
    hideAccount,
    previews,
    vaultAvailable: shell.canEncrypt(),
    dataDir: shell.paths.userData,
    home: shell.paths.home,
    mode: "packaged",
  };
}

function bootSnapshot(): BootSnapshot {
  return { language: mainLanguage(), project: null, providers: [], info: appInfo(), catalog: null };
}
