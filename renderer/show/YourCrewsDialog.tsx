/*
 * Lists the creator's crews and lets them be imported, edited, renamed or deleted. The list comes
 * from state shared with other code and is read again after an import, while the import's report
 * and the crew being edited live only as long as this dialog. Rows do their own work and report
 * back through callbacks; editing opens a second dialog inside this one.
 */
import { useState } from "react";
import type { ImportedFile } from "../../shared/crews/ownAsks.ts";
import type { OwnCrewFile } from "../../shared/crews/ownFile.ts";
import { useAttempt } from "../app/attempt.ts";
import { useToast } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Dialog, type DialogProps } from "../ui/Dialog.tsx";
import { keepFocus } from "../ui/focus.ts";
import { IconButton } from "../ui/IconButton.tsx";
import { CloseIcon } from "../ui/icons.ts";
import { Press } from "../ui/Press.tsx";
import { CrewAdjustDialog } from "./adjust/CrewAdjustDialog.tsx";
import { ownCrewTitles } from "./rules/crewWords.ts";
import { refreshOwnCrews, useOwnCrews } from "./state/ownCrews.ts";
import { ImportReport } from "./yourCrews/ImportReport.tsx";
import { UnreadableCrewRow, YourCrewRow } from "./yourCrews/YourCrewRow.tsx";
import "./YourCrewsDialog.css";

/** The creator's own crews, of every format. No show changes here: each keeps the copy that it was made with. */
export function YourCrewsDialog({
  onClose,
  restore,
}: {
  onClose(): void;
  restore?: DialogProps["restore"];
}) {
  const t = useWords();
  const toast = useToast();
  const { attempt, busy } = useAttempt();
  // Undefined until the list has been read, which is not the same as empty: only an empty list
  // brings up the words for having no crews.
  const listed = useOwnCrews();
  const [report, setReport] = useState<readonly ImportedFile[]>([]);
  const [edited, setEdited] = useState<OwnCrewFile | null>(null);
  // Titles are worked out over all readable crews together, since two may share a name and have to
  // be told apart. Unreadable entries drop out as empty lists.
  const titles = ownCrewTitles(
    (listed ?? []).flatMap((entry) => (entry.readable ? entry.file : [])),
  );

  // A canceled choice returns early and leaves the earlier report standing. Otherwise the list is
  // refreshed first, so that a crew reported as added can already be seen in it.
  const importFiles = () =>
    attempt(async () => {
      const { canceled, files } = await mivo.importOwnCrews();
      if (canceled) return;
      await refreshOwnCrews();
      setReport(files);
    });
  // Drawn in one of two places: in the body when the list is empty, in the footer when it has
  // entries. Until the list is read it is in neither.
  const importPress = (
    <Press title={t("show:yourCrews.importHint")} busy={busy} onClick={importFiles}>
      {t("show:yourCrews.import")}
    </Press>
  );

  return (
    <Dialog className="yourCrews" labelledBy="yourCrews-title" onCancel={onClose} restore={restore}>
      <header>
        <div>
          <h2 id="yourCrews-title">{t("show:yourCrews.title")}</h2>
          <p>{t("show:yourCrews.body")}</p>
        </div>
        <IconButton label={t("show:crewAdjust.close")} onClick={onClose}>
          <CloseIcon />
        </IconButton>
      </header>
      <div>
        <ImportReport files={report} />
        {listed?.length === 0 && (
          <div className="yourCrews-none">
            <p>{t("show:yourCrews.empty")}</p>
            {importPress}
            <p>{t("show:yourCrews.importHint")}</p>
          </div>
        )}
        <ul ref={keepFocus} tabIndex={-1}>
          {listed?.map((entry) =>
            entry.readable ? (
              <YourCrewRow
                key={entry.id}
                file={entry.file}
                title={titles.get(entry.id) ?? entry.id}
                onEdit={() => setEdited(entry.file)}
                onSaid={toast}
              />
            ) : (
              <UnreadableCrewRow key={entry.id} {...entry} />
            ),
          )}
        </ul>
      </div>
      <footer>
        {listed !== undefined && listed.length > 0 && importPress}
        <Press onClick={onClose}>{t("show:yourCrews.done")}</Press>
      </footer>
      {edited && (
        <CrewAdjustDialog
          target={{ kind: "own", file: edited }}
          onClose={() => setEdited(null)}
          onDone={({ text }) => {
            // Clearing the crew takes the inner dialog away, and the toast then says how it went
            // while this dialog stays open.
            setEdited(null);
            toast(text);
          }}
        />
      )}
    </Dialog>
  );
}
