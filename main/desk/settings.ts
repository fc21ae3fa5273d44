import { readFileSync } from "node:fs";
import type { LanguagePreference } from "../../shared/bridge.ts";

/** The creator's preferences, in `settings.json` of the profile. */

export interface AppSettings {
  language: LanguagePreference;
  hideAccount: boolean;
  previews: boolean;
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
  const { language, hideAccount, previews } = fieldsOf(text);
  return {
    language: language === "en" || language === "fr" ? language : "system",
    hideAccount: hideAccount === true,
    previews: previews === true,
  };
}

function fieldsOf(text: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(text));
  } catch {
    return {};
  }
}
