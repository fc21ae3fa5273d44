/*
 * Draws the language choice in the settings and hands a new preference to the store. The chosen
 * value comes from the store's info and not from local state, so the mark moves when the store has
 * the new preference.
 */
import { useAttempt } from "../app/attempt.ts";
import { useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Choice } from "../ui/Choice.tsx";
import { SettingsSection } from "../ui/SettingsSection.tsx";

/**
 * Each value serves as the preference, as the end of its string key and, except for system, as the
 * lang attribute that tells a screen reader how to pronounce the word. The order is also the order
 * of the arrow keys.
 */
const LANGUAGE_CHOICES = ["system", "en", "fr"] as const;

export function LanguageSection() {
  const { info, chooseLanguage } = useStore();
  const { attempt } = useAttempt();
  const t = useWords();
  const title = t("show:settings.language.title");
  return (
    <SettingsSection title={title}>
      <Choice
        label={title}
        value={info.languagePreference}
        options={LANGUAGE_CHOICES.map((value) => ({
          value,
          words: (
            <span lang={value === "system" ? undefined : value}>
              {t(`show:settings.language.${value}`)}
            </span>
          ),
        }))}
        onChange={(preference) => {
          // Choosing what already holds asks for nothing, so no needless save is made.
          if (preference !== info.languagePreference) attempt(() => chooseLanguage(preference));
        }}
      />
    </SettingsSection>
  );
}
