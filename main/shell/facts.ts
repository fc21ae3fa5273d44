/** What the shell knows of the application, the person's folders and the machine. */
import { readFileSync } from "node:fs";
import { arch, cpus, homedir, release, tmpdir, totalmem } from "node:os";
import { isAbsolute, join } from "node:path";
import { linux, type Machine, mac, readText, userFolder } from "./machine.ts";
import type { Application, Facts, Paths } from "./types.ts";

/** What the program that starts a host knows of itself. */
export interface ProgramFacts {
  /** The folder that holds package.json, whose version is the application's. */
  readonly appPath: string;
  readonly resourcesPath: string;
  readonly packaged: boolean;
}

/**
 * Both objects are handed out once and stay current: `name` and `userData` are read through
 * getters, so a later setName or setUserData shows in them. Copying their fields would freeze
 * both.
 */
export interface FactsHost extends Pick<Application, "setName" | "setUserData"> {
  readonly facts: Facts;
  readonly paths: Paths;
}

/** `profile` is the folder that the command line names, if any. */
export function createFacts(program: ProgramFacts, profile: string | null): FactsHost {
  const home = homedir();
  // Whatever isn't a Mac is treated as Linux.
  const platform = process.platform === "darwin" ? "darwin" : "linux";
  const machine: Machine = platform === "darwin" ? mac() : linux(process.env);
  const configured = process.env.XDG_CONFIG_HOME ?? "";
  // An unset, empty or relative XDG_CONFIG_HOME is passed over: `conf` gives `~/.config`, while
  // `/etc/conf` is taken as it stands.
  const config = isAbsolute(configured) ? configured : join(home, ".config");
  const appData = platform === "darwin" ? join(home, "Library/Application Support") : config;
  // A package.json that is absent or isn't JSON throws here, before there are any facts.
  const { productName, version } = JSON.parse(
    readFileSync(join(program.appPath, "package.json"), "utf8"),
  );
  const folders = platform === "linux" ? readText(join(config, "user-dirs.dirs")) : "";

  let name: string = productName;
  let userData = profile;

  return {
    setName(next) {
      name = next;
    },
    setUserData(folder) {
      userData = folder;
    },
    facts: {
      get name() {
        return name;
      },
      ...machine,
      platform,
      packaged: program.packaged,
      version,
      arch: arch(),
      kernelRelease: release(),
      processor: cpus()[0]?.model.trim() ?? "",
      memoryBytes: totalmem(),
    },
    paths: {
      // With no folder given it follows the name: under `~/.config`, setName("Desk") makes it
      // `~/.config/Desk`. Once a profile or setUserData has given a folder, the name no longer
      // counts.
      get userData() {
        return userData ?? join(appData, name);
      },
      appData,
      home,
      documents: userFolder(folders, "DOCUMENTS", home) ?? join(home, "Documents"),
      downloads: userFolder(folders, "DOWNLOAD", home) ?? join(home, "Downloads"),
      videos:
        userFolder(folders, "VIDEOS", home) ??
        join(home, platform === "darwin" ? "Movies" : "Videos"),
      temp: tmpdir(),
      appPath: program.appPath,
      resourcesPath: program.resourcesPath,
      executable: process.execPath,
    },
  };
}
