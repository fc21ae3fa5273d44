/*
 * Offers what can still be done with a folder that has no show: reveal it, export what was kept,
 * or close it. The first two share one attempt and closing has its own, so the two busy flags are
 * joined and any of the three disables all the presses while it runs.
 */
import { Press } from "../../ui/Press.tsx";
import { useAttempt } from "../attempt.ts";
import { useLeaveFolder } from "../leaveFolder.ts";
import { NewScreen } from "../NewScreen.tsx";
import { useStore } from "../store.tsx";
import { useWindowTitle } from "../windowTitle.ts";
import { useWords } from "../words.ts";
import "./LegacyFolderScreen.css";

/** In place of the show page, for a folder from before there were shows. */
export function LegacyFolderScreen() {
  const { toast } = useStore();
  const { attempt, busy } = useAttempt();
  // The press calls leave from an arrow function, since leave would take a click event for its
  // closed callback and try to call it.
  const { leave, busy: leaving } = useLeaveFolder();
  const t = useWords();
  useWindowTitle();
  const isBusy = busy || leaving;

  const reveal = () => attempt(() => mivo.reveal(""));
  const exportKept = () =>
    attempt(async () => {
      const exported = await mivo.exportWork({ what: "kept" });
      // Nothing was exported, so nothing is told.
      if (!exported) return;
      const { name, missing } = exported;
      // With 2 missing the toast names that count; with none it has the plain words.
      const told = missing
        ? t("creator:exports.doneMissing", { name, count: missing })
        : t("creator:exports.done", { name });
      toast(told, "ok");
    });

  return (
    <main className="legacyFolder" data-legacy-folder>
      <NewScreen name={t("show:legacy.title")} />
      <h1>{t("show:legacy.title")}</h1>
      <div>
        <Press disabled={isBusy} onClick={reveal}>
          {t("show:legacy.reveal")}
        </Press>
        <Press disabled={isBusy} onClick={exportKept}>
          {t("show:legacy.export")}
        </Press>
        <Press disabled={isBusy} onClick={() => leave()}>
          {t("show:legacy.close")}
        </Press>
      </div>
    </main>
  );
}
