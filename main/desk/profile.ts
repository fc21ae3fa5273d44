import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Application } from "../shell/types.ts";
import { PRIVATE, writeWhole } from "../store/recordFiles.ts";
import { launchLocale, SETTINGS_FILE, settingsText } from "./settings.ts";

/** Which folder holds what is the creator's and no show's, and what the shell takes from it before it is ready. */

export interface ProfileChoice {
  /** The self-test's throwaway folder. */
  given: string | undefined;
  /** Whether services stand in for the providers'. */
  standIn: boolean;
}

/** The product's folder under its former name. */
const FORMER = "Plumbrook";

/** Answers whether the desk uses the creator's own profile. */
export function settleProfile(shell: Application, { given, standIn }: ProfileChoice): boolean {
  const { appData, appPath } = shell.paths;
  const usual = given === undefined && !shell.hasSwitch("user-data-dir");
  const isOwn = usual && !standIn;
  if (given !== undefined) shell.setUserData(given);
  // Neither a key nor a catalog or a recent show passes from one kind of desk to the other.
  else if (usual) shell.setUserData(standIn ? join(appPath, "stand-in") : join(appData, "Mivo"));
  const profile = shell.paths.userData;
  if (isOwn) keepFormerSettings(join(appData, FORMER), profile);

  const locale = launchLocale(settingsText(join(profile, SETTINGS_FILE)));
  if (locale) shell.appendSwitch("lang", locale);
  return isOwn;
}

/** A profile that has settings keeps them. */
function keepFormerSettings(former: string, profile: string): void {
  const [theirs, own] = [join(former, SETTINGS_FILE), join(profile, SETTINGS_FILE)];
  if (!existsSync(theirs) || existsSync(own)) return;
  try {
    writeWhole(own, readFileSync(theirs), PRIVATE);
  } catch {
    // The desk starts without them.
  }
}
