/*
 * Draws a quiet press that opens the settings, with its icon, name and key cap in the markup
 * whether compact or not; the class leaves it to the styles what a compact one shows.
 */
import { openSettings, SETTINGS_SHORTCUT } from "../app/sheets.ts";
import { useWords } from "../app/words.ts";
import { joinClasses } from "./classes.ts";
import { SettingsIcon } from "./icons.ts";
import { KeyCap } from "./KeyCap.tsx";
import { Press } from "./Press.tsx";
import "./SettingsButton.css";

/** In a bar. Where that is narrow, the compact one is its icon. */
export function SettingsButton({ compact }: { compact?: boolean }) {
  const t = useWords();
  // One text for both the visible words and the compact label, so the press keeps its name for
  // screen readers even where the words are hidden.
  const name = t("show:bar.settings");
  return (
    <Press
      look="quiet"
      className={joinClasses("settingsButton", compact && "settingsButton-compact")}
      aria-keyshortcuts="Meta+Comma"
      {...(compact && { "aria-label": name, title: `${name} ${SETTINGS_SHORTCUT}` })}
      onClick={() => openSettings()}
    >
      <SettingsIcon />
      <span>{name}</span>
      <KeyCap keys={SETTINGS_SHORTCUT} />
    </Press>
  );
}
