/** The desktop shell on Electron: a Mac's own window, menus, sheets, notices and Keychain. */
import { createFacts, type ProgramFacts } from "../facts.ts";
import { outliveFaults } from "../faults.ts";
import { createPictures } from "../pictures.ts";
import type { Shell } from "../types.ts";
import { createApplication, profileGiven } from "./application.ts";
import { createBridge } from "./bridge.ts";
import { createDialogs } from "./dialogs.ts";
import { createMenu } from "./menu.ts";
import { openWorkPage } from "./pictures.ts";
import { createSchemes } from "./schemes.ts";
import { createSecureStorage } from "./secureStorage.ts";
import { createWindows } from "./window.ts";

export interface ElectronOptions extends ProgramFacts {
  /** The built script that runs beside every window's page. */
  readonly preload: string;
}

/** Electron is ready once the main module has run to its end: what must stand before is set up until then. */
export function createElectronShell(options: ElectronOptions): Shell {
  const bridge = createBridge();
  const schemes = createSchemes();
  const { prepareWindow, open, windows, hasOpened, nativeOf } = createWindows({
    preload: options.preload,
    openLink: bridge.openLink,
    servePage: schemes.servePage,
  });
  outliveFaults(hasOpened);

  return {
    ...createApplication(createFacts(options, profileGiven())),
    prepareWindow,
    open,
    windows,
    handle: bridge.handle,
    answerSync: bridge.answerSync,
    registerScheme: schemes.registerScheme,
    handleScheme: schemes.handleScheme,
    ...createMenu(),
    ...createDialogs(nativeOf),
    ...createPictures(openWorkPage),
    ...createSecureStorage(),
    // Only a release could replace itself, and this one runs from its sources.
    updater: () => null,
  };
}
