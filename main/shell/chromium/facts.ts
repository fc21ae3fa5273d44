/** What the shell knows of the application, the person's folders and the machine. */
import { readFileSync } from "node:fs";
import { arch, cpus, homedir, release, tmpdir, totalmem } from "node:os";
import { isAbsolute, join } from "node:path";
import type { Application, Facts, Paths } from "../types.ts";
import type { HostOptions, Switches } from "./host.ts";
import { linux, type Machine, mac, readText, userFolder } from "./machine.ts";

export interface FactsHost extends Pick<Application, "setName" | "setUserData"> {
  readonly facts: Facts;
  readonly paths: Paths;
}

/**
 * Gathers the facts once, at this call. Only the name and the user data folder can change later,
 * through setters that share two variables with the getters below.
 */
export function createFacts(host: HostOptions, switches: Switches): FactsHost {
  const home = homedir();
  const platform = process.platform === "darwin" ? "darwin" : "linux";
  const machine: Machine = platform === "darwin" ? mac() : linux(process.env);
  // A relative path here is passed over in favour of ".config" in the home folder, as is a missing
  // one.
  const configured = process.env.XDG_CONFIG_HOME ?? "";
  const config = isAbsolute(configured) ? configured : join(home, ".config");
  const appData = platform === "darwin" ? join(home, "Library/Application Support") : config;
  // Read at once, so a missing or broken package.json makes this call throw.
  const { productName, version } = JSON.parse(
    readFileSync(join(host.appPath, "package.json"), "utf8"),
  );
  const folders = platform === "linux" ? readText(join(config, "user-dirs.dirs")) : "";

  let name: string = productName;
  // The command line's folder holds until `setUserData` replaces it.
  let userData: string | null = switches.value("user-data-dir");

  return {
    setName(next) {
      name = next;
    },
    setUserData(folder) {
      userData = folder;
    },
    facts: {
      // A getter, so that a later `setName` shows; copying `facts` with a spread would fix the
      // name of that moment.
      get name() {
        return name;
      },
      ...machine,
      platform,
      packaged: host.packaged,
      version,
      arch: arch(),
      kernelRelease: release(),
      processor: cpus()[0]?.model.trim() ?? "",
      memoryBytes: totalmem(),
    },
    paths: {
      // Until a folder is set, this follows the name: "Mivo" with `appData` at "/home/a/.config"
      // gives "/home/a/.config/Mivo".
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
      appPath: host.appPath,
      resourcesPath: host.resourcesPath,
      executable: process.execPath,
    },
  };
}
