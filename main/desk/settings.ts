import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { LanguagePreference, RecentFolder } from "../../shared/bridge.ts";
import { isRecord } from "../../shared/values.ts";
import { membersIn, membersOf, PRIVATE, writeWhole } from "../store/recordFiles.ts";

/** The creator's preferences and the folders opened lately, in `settings.json` of the profile. */

export const SETTINGS_FILE = "settings.json";
const RECENT_MAX = 8;

export interface RecentEntry extends RecentFolder {
  /** Stays the same when the folder is renamed. */
  identity?: string;
}

export interface AppSettings {
  /** The newest first. */
  recent: RecentEntry[];
  /** The folder that the next start opens again. */
  last?: string | undefined;
  language: LanguagePreference;
  hideAccount: boolean;
  previews: boolean;
}

export interface Settings {
  /** As the file says now. */
  read(): AppSettings;
  /** Changes these members alone; one without a value goes. */
  save(change: Partial<AppSettings>): void;
  opened(folder: RecentEntry): void;
}

/** The file as it stands; nothing when it can't be read. */
export function settingsText(file: string): string {
  try {
    return readFileSync(file, "utf8");
  } catch {
    return "";
  }
}

/** What can't be read counts as not set. */
export function parseSettings(text: string): AppSettings {
  const { recent, last, language, hideAccount, previews } = membersOf(text);
  return {
    recent: Array.isArray(recent) ? recent.filter(isRecent) : [],
    ...(typeof last === "string" && { last }),
    language: language === "en" || language === "fr" ? language : "system",
    hideAccount: hideAccount === true,
    previews: previews === true,
  };
}

/** The language switch for the shell's own menus and dialogs, asked for before it is ready. */
export function launchLocale(settingsText: string): "fr" | "en-US" | undefined {
  const { language: preference } = parseSettings(settingsText);
  if (preference === "system") return undefined;
  return preference === "en" ? "en-US" : preference;
}

export function createSettings(profile: string): Settings {
  const file = join(profile, SETTINGS_FILE);
  const read = (): AppSettings => parseSettings(settingsText(file));

  /** The file may hold what only another version knows. */
  function save(change: Partial<AppSettings>): void {
    writeWhole(file, JSON.stringify({ ...membersIn(file), ...change }, null, 2), PRIVATE);
  }

  return {
    read,
    save,
    opened(folder) {
      const { root, identity } = folder;
      const others = read().recent.filter(
        (one) => one.root !== root && (identity === undefined || one.identity !== identity),
      );
      save({ recent: [folder, ...others].slice(0, RECENT_MAX), last: root });
    },
  };
}

const isRecent = (entry: unknown): entry is RecentEntry =>
  isRecord(entry) &&
  [entry.root, entry.name, entry.tagline, entry.openedAt].every((text) => typeof text === "string");
