/**
 * The desktop shell on a machine without a native one: Node.js runs the application and Chromium
 * draws its window. The browser is driven over a pipe that only this process holds, and the window
 * loads from a server on the machine's own address.
 */
import { join } from "node:path";
import { createFacts } from "../facts.ts";
import { outliveFaults } from "../faults.ts";
import { lockInstance } from "../instance.ts";
import { macLocale } from "../locale.ts";
import { createOpening } from "../opening.ts";
import { createPictures } from "../pictures.ts";
import type { Shell } from "../types.ts";
import { createCore } from "./core.ts";
import { createDialogs } from "./dialogs.ts";
import type { HostOptions } from "./host.ts";
import { createMenu } from "./menu.ts";
import { createNotifications } from "./notifications.ts";
import { createPanels } from "./panels/panels.ts";
import { panelLanguage } from "./panels/words.ts";
import { createSecureStorage } from "./secureStorage.ts";
import { createSwitches } from "./switches.ts";

/** `ready` comes in the next turn: what must stand before it is set up in the turn of this call. */
export function createChromiumShell(options: HostOptions): Shell {
  const switches = createSwitches(process.argv);
  const { facts, paths, setName, setUserData } = createFacts(
    options,
    switches.value("user-data-dir"),
  );
  const { env } = process;
  const language = () => panelLanguage(switches.value("lang") ?? macLocale(facts));
  const storage = createSecureStorage({
    paths,
    isMock: () => switches.isAppended("use-mock-keychain"),
    platform: facts.platform,
    env,
  });
  const { life, windows, bridge, media } = createCore({
    browser: options.browser,
    bridgeScript: options.bridgeScript,
    browserProfile: () => join(paths.userData, "chromium"),
    browserSwitches: switches.forBrowser,
    prepare: storage.open,
  });
  const { pages } = windows;
  outliveFaults(() => windows.windows().length > 0);
  const panels = createPanels(pages);
  const pictures = createPictures(pages.openWorkPage);

  return {
    facts,
    paths,
    setName,
    setUserData,
    hasSwitch: switches.has,
    appendSwitch: switches.append,
    lockInstance() {
      const release = lockInstance(paths.userData, () => life.events.emit("secondInstance"));
      // Who starts the application from here on gets a new one, not a sign to one that ends.
      if (release) life.on("willQuit", release);
      return release !== null;
    },
    on: life.on,
    isReady: life.isReady,
    quit: life.quit,
    exit: life.exit,
    focusApp: () => windows.windows()[0]?.focus(),
    ...createOpening(facts.platform),

    // What only a native application on a Mac has.
    setSystemDefault: () => {},
    showApp: () => {},
    setDockIcon: () => {},
    inApplicationsFolder: () => true,
    moveToApplicationsFolder: () => false,
    updater: () => null,

    prepareWindow: windows.prepareWindow,
    open: windows.open,
    windows: windows.windows,
    blockRequests: windows.blockRequests,
    handle: bridge.handle,
    answerSync: bridge.answerSync,
    registerScheme: media.registerScheme,
    handleScheme: media.handleScheme,

    ...createMenu({ pages, panels, facts, language, quit: life.quit }),
    ...createDialogs({ panels, paths, pictures, language }),
    ...createNotifications({ pages, env, name: () => facts.name }),
    ...pictures,
    canEncrypt: storage.canEncrypt,
    encrypt: storage.encrypt,
    decrypt: storage.decrypt,
  };
}
