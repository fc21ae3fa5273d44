import { CHANNELS } from "../../../shared/bridge.ts";
import { macLocale } from "../../shell/locale.ts";
import type { Application } from "../../shell/types.ts";
import { applyLanguage } from "../../strings/lookup.ts";
import type { Handle } from "../gate/gate.ts";
import type { Settings } from "../settings.ts";

/** What the creator sets for the whole desk. Each answer is what was saved. */

export interface PreferenceCalls {
  shell: Pick<Application, "facts" | "appendSwitch">;
  settings: Settings;
  /** Told when the desk speaks another language. */
  languageChanged(): void;
  /** Sends the window the models that are offered now. */
  tellCatalog(): void;
}

export function answerPreferences(handle: Handle, calls: PreferenceCalls): void {
  const { shell, settings, languageChanged, tellCatalog } = calls;

  handle(CHANNELS.setLanguage, (language) => {
    settings.save({ language });
    const applied = applyLanguage(language, macLocale(shell.facts));
    // A host that draws its own panels words the next one by it.
    shell.appendSwitch("lang", applied);
    languageChanged();
    return applied;
  });
  handle(CHANNELS.setHideAccount, (on) => {
    const hideAccount = on === true;
    settings.save({ hideAccount });
    return hideAccount;
  });
  handle(CHANNELS.setPreviews, (on) => {
    const previews = on === true;
    settings.save({ previews });
    tellCatalog();
    return previews;
  });
}
