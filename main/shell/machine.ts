/** What each operating system says of itself and of the person's languages. */
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { release } from "node:os";
import type { Facts } from "./types.ts";

export type Machine = Pick<
  Facts,
  "systemVersion" | "bootSession" | "locale" | "preferredLanguages"
>;

export function linux(env: NodeJS.ProcessEnv): Machine {
  const bootSession = readText("/proc/sys/kernel/random/boot_id").trim();
  const languages = languagesOf(env);
  return {
    systemVersion: versionOf(readText("/etc/os-release"), release()),
    locale: languages.locale,
    preferredLanguages: languages.preferred,
    ...(bootSession ? { bootSession } : {}),
  };
}

/** One to three short numbers: a system that counts its versions otherwise is known by its kernel's. */
export function versionOf(osRelease: string, kernel: string): string {
  const version = /^VERSION_ID="?([^"\n]*)/m.exec(osRelease)?.[1] ?? "";
  const numbers = /^\d{1,3}(\.\d{1,3}){0,2}(?!\d)/;
  const own = numbers.exec(version)?.[0];
  return own && version[own.length] !== "." ? own : (numbers.exec(kernel)?.[0] ?? "");
}

export function languagesOf(env: NodeJS.ProcessEnv): {
  readonly locale: string;
  readonly preferred: string[];
} {
  const locale = tagOf(env.LC_ALL || env.LC_MESSAGES || env.LANG || "") ?? "en-US";
  const asked = (env.LANGUAGE ?? "").split(":").map(tagOf);
  return { locale, preferred: [...new Set([...asked, locale])].filter((tag) => tag !== null) };
}

/** "fr_FR.UTF-8@euro" as "fr-FR"; null for what names no language, as "C". */
function tagOf(name: string): string | null {
  return /^[a-z]{2,3}([_-][A-Z]{2})?(?=$|[.@])/.exec(name)?.[0].replace("_", "-") ?? null;
}

/** A folder of the desktop's `user-dirs.dirs`, or null where it names none. */
export function userFolder(text: string, name: string, home: string): string | null {
  const value = new RegExp(`^\\s*XDG_${name}_DIR="(.*)"`, "m").exec(text)?.[1];
  const path = value?.replace(/\\(.)/g, "$1").replace(/^\$HOME(?=\/|$)/, home);
  return path?.startsWith("/") ? path.replace(/(?<=.)\/+$/, "") : null;
}

export function mac(ask = answerOf): Machine {
  // Written as a list: ( "fr-FR", "en-US" )
  const languages = ask("/usr/bin/defaults", "read", "-g", "AppleLanguages");
  // As "fr_FR@currency=EUR".
  const [locale = ""] = ask("/usr/bin/defaults", "read", "-g", "AppleLocale").split("@");
  const bootSession = ask("/usr/sbin/sysctl", "-n", "kern.bootsessionuuid");
  return {
    systemVersion: ask("/usr/bin/sw_vers", "-productVersion"),
    locale: locale.replace("_", "-") || "en-US",
    preferredLanguages: languages.match(/[A-Za-z][A-Za-z-]+/g) ?? [],
    ...(bootSession ? { bootSession } : {}),
  };
}

/** What a program of the system answers, or nothing: a setting that nobody made is an error to it. */
function answerOf(program: string, ...args: string[]): string {
  try {
    return execFileSync(program, args, {
      encoding: "utf8",
      stdio: ["ignore", "pipe", "ignore"],
    }).trim();
  } catch {
    return "";
  }
}

/** The text of a file, or nothing where there is none. */
export function readText(file: string): string {
  try {
    return readFileSync(file, "utf8");
  } catch {
    return "";
  }
}
