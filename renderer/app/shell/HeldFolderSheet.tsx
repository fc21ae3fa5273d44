/*
 * Asks whether a folder that is held elsewhere is to be opened for reading only. The sheet belongs
 * to the held folder in the store: both cancelling and a finished opening set that to null, and a
 * successful opening sets the project first.
 */
import type { HeldFolder } from "../../../shared/folder.ts";
import { sinceWords } from "../../../shared/moments.ts";
import { Dialog } from "../../ui/Dialog.tsx";
import { Press } from "../../ui/Press.tsx";
import { useAttempt } from "../attempt.ts";
import { marked } from "../marks.ts";
import { useStore } from "../store.tsx";
import { useLanguage, useWords } from "../words.ts";
import "./HeldFolderSheet.css";

/** Another desk writes the folder that the creator opened: it can be read here meanwhile. */
export function HeldFolderSheet({ folder }: { folder: HeldFolder }) {
  const { setHeld, setProject } = useStore();
  const { attempt, busy } = useAttempt();
  const t = useWords();
  const language = useLanguage();
  const { root, name, since, channel } = folder;

  const read = () =>
    attempt(async () => {
      // If this throws, the line that clears the held folder is not reached, so the creator can
      // press again or cancel.
      const opened = await mivo.openProject(root, { readOnly: true });
      // Only an answer with a file in it is taken as a project. After any other answer the sheet
      // closes and the project stays as it was.
      if (opened && "file" in opened) setProject(opened);
      setHeld(null);
    });

  // The time since the folder was taken is worked out at each drawing and does not run on by
  // itself in between.
  return (
    <Dialog
      className="heldFolder"
      labelledBy="pb-held-title"
      onCancel={() => setHeld(null)}
      data-held-sheet={root}
    >
      <header>
        <h2 id="pb-held-title">
          {t(channel ? "common:readOnly.sheetTitle" : "common:readOnly.sheetTitleFolder")}
        </h2>
      </header>
      <div>
        <p>
          {t("common:readOnly.sheetBody", { time: sinceWords(since, new Date(), language), name })}
        </p>
      </div>
      <footer>
        <Press look="quiet" onClick={() => setHeld(null)}>
          {t("common:actions.cancel")}
        </Press>
        <Press look="go" busy={busy} onClick={read} {...marked("autofocus")}>
          {t("common:readOnly.openReadOnly")}
        </Press>
      </footer>
    </Dialog>
  );
}
