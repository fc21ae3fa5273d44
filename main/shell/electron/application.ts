/** The application: its life as Electron tells it, its profile, and its place on the Mac. */
import { mkdirSync } from "node:fs";
import { join, resolve } from "node:path";
import {
  app,
  nativeTheme,
  powerMonitor,
  type Session,
  session,
  shell,
  systemPreferences,
} from "electron";
import { Emitter } from "../emitter.ts";
import type { FactsHost } from "../facts.ts";
import { lockInstance } from "../instance.ts";
import { createOpening } from "../opening.ts";
import type { Application, ApplicationEvents } from "../types.ts";
import { tellPreventable } from "./preventable.ts";

/** The profile that the command line names. */
export function profileGiven(): string | null {
  const folder = app.commandLine.getSwitchValue("user-data-dir");
  return folder === "" ? null : resolve(folder);
}

/** The facts are the program's own: Electron's are wrong when it is started with a file and not a folder. */
export function createApplication({ facts, paths, setName, setUserData }: FactsHost): Application {
  const events = new Emitter<ApplicationEvents>();

  app.on("ready", () => {
    // The window and its frame are dark, whatever the system is.
    nativeTheme.themeSource = "dark";
    // Else the system tells of the program that runs the sources: "Electron", in its version.
    app.setAboutPanelOptions({
      applicationName: facts.name,
      applicationVersion: facts.version,
      version: "",
    });
    powerMonitor.on("resume", () => events.emit("resume"));
    // Not before: Electron takes these signals for itself as it starts.
    for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => app.quit());
    events.emit("ready");
  });
  app.on("activate", () => events.emit("activate"));
  app.on("before-quit", (event) => tellPreventable(event, (own) => events.emit("beforeQuit", own)));
  app.on("will-quit", () => events.emit("willQuit"));
  app.on("window-all-closed", () => events.emit("windowAllClosed"));

  return {
    facts,
    paths,
    on: (event, listener) => events.on(event, listener),
    setName(name) {
      setName(name);
      app.setName(name);
    },
    setUserData,
    hasSwitch: (name) => app.commandLine.hasSwitch(name),
    appendSwitch: (name, value) => app.commandLine.appendSwitch(name, value),
    setSystemDefault: (name, value) => systemPreferences.registerDefaults({ [name]: value }),
    lockInstance() {
      // What the web view keeps stays apart from the desk's own files. Electron takes only folders that exist.
      const sessionData = join(paths.userData, "electron");
      mkdirSync(sessionData, { recursive: true, mode: 0o700 });
      app.setPath("userData", paths.userData);
      app.setPath("sessionData", sessionData);
      // Electron's own lock holds off Electron alone, and would keep the profile closed for good after a crash, once the
      // machine goes by another name.
      const release = lockInstance(paths.userData, () => events.emit("secondInstance"));
      if (release) app.on("will-quit", release);
      return release !== null;
    },

    isReady: () => app.isReady(),
    quit: () => app.quit(),
    exit: (code) => app.exit(code),

    showApp: () => app.show(),
    focusApp: () => app.focus({ steal: true }),
    setDockIcon: (file) => app.dock?.setIcon(file),
    inApplicationsFolder: () => app.isInApplicationsFolder(),
    moveToApplicationsFolder: () => app.moveToApplicationsFolder(),

    ...createOpening(facts.platform),
    revealFile: async (path) => shell.showItemInFolder(path),

    blockRequests(allow) {
      function guard(own: Session): void {
        const kind = own === session.defaultSession ? "window" : "other";
        own.webRequest.onBeforeRequest({ urls: WEB }, ({ url, method }, decide) =>
          decide({ cancel: !allow({ url, method, session: kind }) }),
        );
      }
      guard(session.defaultSession);
      app.on("session-created", guard);
    },
  };
}

/** The application's own addresses reach nobody, and are asked for in the same way. */
const WEB = ["http://*/*", "https://*/*", "ws://*/*", "wss://*/*"];
