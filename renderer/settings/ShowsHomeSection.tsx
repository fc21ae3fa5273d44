/*
 * Shows in the settings where the folder for shows lies, with a press that has the bridge reveal
 * it.
 */
import { useAttempt } from "../app/attempt.ts";
import { useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Press } from "../ui/Press.tsx";
import { SettingsSection } from "../ui/SettingsSection.tsx";
import "./ShowsHomeSection.css";

/** In the creator's home folder. On stand-in services it lies in the desk's own. */
const SHOWS_FOLDER_NAME = "Mivo";

export function ShowsHomeSection() {
  const { info } = useStore();
  const { attempt } = useAttempt();
  const t = useWords();
  // Without a closing slash, "/Users/ana/" and "/Users/ana" both give "/Users/ana/Mivo", shown as
  // "~/Mivo". An empty home leaves the title empty too.
  const home = info.home.replace(/\/$/, "");
  // A path outside home, as the data folder may be, is shown in full.
  const folder = `${info.standIn ? info.dataDir : home}/${SHOWS_FOLDER_NAME}`;
  return (
    <SettingsSection title={t("show:settings.where.title")}>
      <div className="showsHome">
        <code title={home && folder}>
          {folder.startsWith(`${home}/`) ? `~${folder.slice(home.length)}` : folder}
        </code>
        <Press onClick={() => attempt(() => mivo.reveal(""))}>
          {t("show:settings.where.reveal")}
        </Press>
      </div>
    </SettingsSection>
  );
}
