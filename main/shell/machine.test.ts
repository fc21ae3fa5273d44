/*
 * Feeds made-up files, environments and program answers to the readers of system settings, so the
 * Linux and the Mac rules are both tested on whatever system runs them.
 */
import { expect, test } from "vitest";
import { languagesOf, mac, userFolder, versionOf } from "./machine.ts";

test.each([
  ['PRETTY_NAME="Debian"\nVERSION_ID="12"\n', "12"],
  ["VERSION_ID=24.04", "24.04"],
  ["VERSION_ID=9.4-beta", "9.4"],
  ["VERSION_ID=20260101rolling", "5.15.167"],
  ["VERSION_ID=2025.2", "5.15.167"],
  ["VERSION_ID=1.2.3.4", "5.15.167"],
  ["ID=arch\nBUILD_ID=rolling", "5.15.167"],
])("the system's version in %j has the form that feedback takes", (osRelease, version) => {
  expect(versionOf(osRelease, "5.15.167.4-standard-2")).toBe(version);
});

// LC_ALL goes before LC_MESSAGES and that before LANG, with an empty one passed over. The locale
// joins the end of what LANGUAGE asks for, unless it is there already.
test.each([
  [{ LANG: "fr_FR.UTF-8" }, "fr-FR", ["fr-FR"]],
  [{ LANG: "en_US.UTF-8", LANGUAGE: "fr_CA:fr:en" }, "en-US", ["fr-CA", "fr", "en", "en-US"]],
  [{ LANG: "fr_FR.UTF-8", LC_ALL: "C" }, "en-US", ["en-US"]],
  [{ LANG: "", LC_MESSAGES: "de@euro" }, "de", ["de"]],
  [{ LANG: "C.UTF-8" }, "en-US", ["en-US"]],
])("the languages of %j", (env, locale, preferred) => {
  expect(languagesOf(env)).toEqual({ locale, preferred });
});

test("a Mac tells its languages, and may know no setting at all", () => {
  const answers: Record<string, string> = {
    AppleLanguages: '(\n    "fr-FR",\n    "en-US"\n)',
    AppleLocale: "fr_FR@currency=EUR",
  };
  expect(mac((_program, ...args) => answers[args.at(-1) ?? ""] ?? "")).toMatchObject({
    locale: "fr-FR",
    preferredLanguages: ["fr-FR", "en-US"],
  });
  // An empty boot session is left out of the result, which toEqual would notice as an extra key.
  expect(mac(() => "")).toEqual({ systemVersion: "", locale: "en-US", preferredLanguages: [] });
});

test("the person's folders, as the desktop writes them", () => {
  const text = [
    '# XDG_DOCUMENTS_DIR="/wrong"',
    'XDG_DOWNLOAD_DIR="$HOME/Téléchargements"',
    'XDG_DOCUMENTS_DIR="/data/My \\"papers\\""',
    'XDG_VIDEOS_DIR="$HOME/"',
    'XDG_MUSIC_DIR="relative"',
  ].join("\n");
  // Only white space may stand before the name, so the commented line is passed over. MUSIC gives
  // null because its path isn't absolute, PICTURES because it has no line.
  const folder = (name: string) => userFolder(text, name, "/home/ana");
  expect(folder("DOWNLOAD")).toBe("/home/ana/Téléchargements");
  expect(folder("DOCUMENTS")).toBe('/data/My "papers"');
  expect(folder("VIDEOS")).toBe("/home/ana");
  expect(folder("MUSIC")).toBeNull();
  expect(folder("PICTURES")).toBeNull();
});
