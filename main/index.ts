/**
 * Starts Mivo: what must be settled before the shell is ready, and the window's program, which takes longest. The desk
 * itself loads meanwhile.
 */
import { join } from "node:path";
import { MEDIA_SCHEME } from "../shared/mediaAddress.ts";
import { readOverrides } from "./desk/overrides.ts";
import { settleProfile } from "./desk/profile.ts";
import { WINDOW_GROUND } from "./desk/windowGround.ts";
import { createChromiumShell } from "./shell/chromium/index.ts";

/** Set by the build. A release build has no development knobs. */
declare const RELEASE_BUILD: boolean;

const appPath = join(import.meta.dirname, "..", "..");
const built = join(appPath, "dist");
const program = {
  appPath,
  resourcesPath: join(appPath, "resources"),
  // The application runs from its sources' folder, whatever it was built for.
  packaged: false,
};
const shell = process.versions.electron
  ? (await import("./shell/electron/index.ts")).createElectronShell({
      ...program,
      preload: join(built, "preload.js"),
    })
  : createChromiumShell({
      ...program,
      bridgeScript: join(built, "bridge.js"),
      browser: process.env.MIVO_CHROMIUM ?? "chromium",
    });
const smoke = process.env.MIVO_SMOKE === "1";
const overrides = readOverrides(process.env, RELEASE_BUILD);
const standIn = overrides.mockProviders !== undefined;

shell.setName("Mivo");
// The system would add a full-screen item of its own to the menus.
shell.setSystemDefault("NSFullScreenMenuItemEverywhere", false);
const isOwnProfile = settleProfile(shell, {
  given: smoke ? process.env.MIVO_USER_DATA : undefined,
  standIn,
});
// The keys of a test are no business of the login keychain.
if (smoke || standIn) shell.appendSwitch("use-mock-keychain");

shell.registerScheme(MEDIA_SCHEME);

if (shell.lockInstance()) {
  await shell.prepareWindow(WINDOW_GROUND);
  const { startDesk } = await import("./startDesk.ts");
  startDesk({ shell, overrides, built, smoke, standIn, isOwnProfile });
}
// The desk that runs brings its window forward.
else shell.exit(0);
