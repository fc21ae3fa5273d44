/*
 * Checks which folder becomes the profile, which settings it then holds and which language switch
 * the shell gets. Each case lays out settings in a temporary data folder, settles the profile once
 * on a fake shell and reads the outcome from that shell and the disk.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createFakeShell } from "../shell/fake.fixture.ts";
import { tempFolder } from "./desk.fixture.ts";
import { settleProfile } from "./profile.ts";

const USUAL = { given: undefined, standIn: false };

/** An application that has not settled anything yet, with these settings in folders of its data. */
function settle(settings: Record<string, string>, choice = USUAL, switches: string[] = []) {
  const appData = tempFolder();
  for (const [folder, text] of Object.entries(settings)) {
    mkdirSync(join(appData, folder));
    writeFileSync(join(appData, folder, "settings.json"), text);
  }
  const paths = { appData, userData: join(appData, "Given"), appPath: join(appData, "clone") };
  // `userData` starts as "Given", so a case ends there only if the settling sets no other folder.
  const shell = createFakeShell({ paths, switches });
  const isOwn = settleProfile(shell, choice);
  // The path has to be read after the settling, which may have moved it.
  const kept = join(shell.paths.userData, "settings.json");
  return {
    isOwn,
    folder: shell.paths.userData.slice(appData.length + 1),
    settings: existsSync(kept) ? readFileSync(kept, "utf8") : undefined,
    switches: shell.appendSwitch.mock.calls,
  };
}

test.each([
  ["usually", USUAL, [], "Mivo", true],
  ["where a switch names one", USUAL, ["user-data-dir"], "Given", false],
  ["on stand-in services", { ...USUAL, standIn: true }, [], join("clone", "stand-in"), false],
])("the profile %s", (_when, choice, switches, folder, isOwn) => {
  // Former settings exist in every case, but only the creator's own profile takes them over.
  const settled = settle({ Plumbrook: "{}" }, choice, switches);
  expect(settled).toMatchObject({ folder, isOwn, settings: isOwn ? "{}" : undefined });
});

test("settings of the profile's own stay when there are former ones", () => {
  expect(settle({ Plumbrook: '{"last":"/a"}', Mivo: "{}" }).settings).toBe("{}");
});

test.each([
  ['{"language":"fr"}', [["lang", "fr"]]],
  ['{"language":"en"}', [["lang", "en-US"]]],
  ['{"language":"system"}', []],
  ["{", []],
])("the shell's own language with the settings %s", (text, switches) => {
  // The lone brace is no valid JSON; it must neither throw nor add a switch.
  expect(settle({ Mivo: text }).switches).toEqual(switches);
});
