/*
 * Draws the row of a crew that was saved, or of a file that can't be read, and sends to main what
 * the creator does with it. The calls go through `run` from `useRowChange`, which comes with the
 * busy flag and the problem text that the shared `Row` shows. A readable crew's row is in one of
 * three modes, and the offer of a newer release stands in the view mode alone. Readable crews are
 * named to main by id and revision, unreadable ones by id and fingerprint.
 */
import { type ReactNode, useState } from "react";
import { changedGroups } from "../../../shared/crews/adjust.ts";
import { CREW_NAME_MAX, type OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import { useWords } from "../../app/words.ts";
import { crewDisplayName, useCrewReleases } from "../../ui/crews.ts";
import { formatShortDate } from "../../ui/dates.ts";
import { tidyDots } from "../../ui/dots.ts";
import { Field } from "../../ui/Field.tsx";
import { focusNow, keepFocus } from "../../ui/focus.ts";
import { keyOf } from "../../ui/keys.ts";
import { Press } from "../../ui/Press.tsx";
import { DeleteQuestion } from "./DeleteQuestion.tsx";
import { NewerRelease } from "./NewerRelease.tsx";
import { useRowChange } from "./rowChange.ts";
import "./YourCrewRow.css";

/** A crew of the creator's own, and what can be done with it. */
export function YourCrewRow({
  file,
  title,
  onEdit,
  onSaid,
}: {
  file: OwnCrewFile;
  title: string;
  onEdit(): void;
  /** Something was done, in words for a toast. */
  onSaid(words: string): void;
}) {
  const { crew, rev } = file;
  // Renaming, exporting and deleting all name the revision that this row was drawn from.
  const read = { id: crew.id, rev };
  const t = useWords();
  const { run, busy, problem } = useRowChange(crew.id);
  // One state for all three, so the rename form and the delete question can't be open together.
  const [mode, setMode] = useState<"view" | "rename" | "delete">("view");
  const [name, setName] = useState("");
  const view = () => setMode("view");

  async function rename(): Promise<void> {
    // Guards the submit itself, whichever way it comes: a second one does nothing while the first
    // is out, and a name of nothing but spaces is not sent. Other names go out as typed, with any
    // spaces around them.
    if (busy || !name.trim()) return;
    // Without a result the form stays open and keeps the typed name, so it can be tried again.
    if (await run(() => mivo.renameOwnCrew({ ...read, name }))) view();
  }
  async function exportFile(): Promise<void> {
    const done = await run(() => mivo.exportOwnCrew(read));
    // An answer without `saved` is passed over in silence: the call came back, but there is no
    // file to tell of.
    if (done?.saved) onSaid(t("show:yourCrews.exported", { name: title }));
  }

  return (
    <Row problem={problem}>
      {mode === "rename" ? (
        <form
          onSubmit={(event) => {
            // Otherwise the browser would submit the form itself and load the page anew.
            event.preventDefault();
            void rename();
          }}
        >
          <Field
            ref={focusNow}
            aria-label={t("show:yourCrews.renameLabel")}
            maxLength={CREW_NAME_MAX}
            value={name}
            onChange={(event) => setName(event.currentTarget.value)}
            onKeyDown={(event) => {
              if (keyOf(event) !== "Escape") return;
              // The dialog stays.
              event.preventDefault();
              view();
            }}
          />
          <Press type="submit" busy={busy} disabled={!name.trim()}>
            {t("show:yourCrews.save")}
          </Press>
          <Press look="quiet" onClick={view}>
            {t("show:yourCrews.cancel")}
          </Press>
        </form>
      ) : (
        <header>
          <h3>{title}</h3>
          {mode === "view" && (
            <>
              <Press small onClick={onEdit}>
                {t("show:yourCrews.edit")}
              </Press>
              <Press look="quiet" small disabled={busy} onClick={exportFile}>
                {t("show:yourCrews.export")}
              </Press>
              <Press
                look="quiet"
                small
                onClick={() => {
                  // Filled anew at each opening, so a name that was typed and then cancelled
                  // doesn't come back. It starts from the crew's own name, which may be missing,
                  // and not from the title in the heading.
                  setName(crew.name ?? "");
                  setMode("rename");
                }}
              >
                {t("show:yourCrews.rename")}
              </Press>
              <Press look="quiet" small onClick={() => setMode("delete")}>
                {t("show:yourCrews.delete")}
              </Press>
            </>
          )}
        </header>
      )}
      <p>
        <Meta file={file} />
      </p>
      {mode === "delete" && (
        <DeleteQuestion
          busy={busy}
          onKeep={view}
          onDelete={() => run(() => mivo.removeOwnCrew(read))}
        >
          {t("show:yourCrews.deleteAsk", { name: title })}
        </DeleteQuestion>
      )}
      {mode === "view" && <NewerRelease file={file} run={run} busy={busy} onSaid={onSaid} />}
    </Row>
  );
}

/** A file that Mivo leaves alone until the creator deletes it. */
export function UnreadableCrewRow({ id, fingerprint }: { id: string; fingerprint: string }) {
  // No crew could be read, so there is nothing to edit, rename or export, and deleting is all this
  // row offers. The fingerprint stands where a readable crew would give its revision.
  const t = useWords();
  const { run, busy, problem } = useRowChange(id);
  const [isAsked, setAsked] = useState(false);
  return (
    <Row problem={problem}>
      <header>
        <h3>{t("show:yourCrews.unreadable")}</h3>
        {!isAsked && (
          <Press look="quiet" small onClick={() => setAsked(true)}>
            {t("show:yourCrews.delete")}
          </Press>
        )}
      </header>
      <p>{t("show:yourCrews.unreadableHint")}</p>
      {isAsked && (
        <DeleteQuestion
          busy={busy}
          onKeep={() => setAsked(false)}
          onDelete={() => run(() => mivo.removeOwnCrew({ id, fingerprint }))}
        >
          {t("show:yourCrews.deleteUnreadableAsk")}
        </DeleteQuestion>
      )}
    </Row>
  );
}

/**
 * The frame that both kinds of row share. A `tabIndex` of -1 lets code focus the row while the Tab
 * key passes it by. An empty `problem` draws no alert.
 */
const Row = ({ problem, children }: { problem: string; children: ReactNode }) => (
  <li ref={keepFocus} tabIndex={-1} className="yourCrewRow">
    {children}
    {problem && (
      <p role="alert" className="yourCrewRow-problem">
        {problem}
      </p>
    )}
  </li>
);

/** What it is for, what it was made of, and how far it went from there. */
function Meta({ file: { format, crew, savedAt } }: { file: OwnCrewFile }) {
  const t = useWords();
  const releases = useCrewReleases();
  // A crew need not have an origin or a release in it: both values then fall back to empty strings
  // and the line is still drawn.
  const { id = "", version = "" } = crew.origin?.release ?? {};
  // Taken from the length of the list, so 0 picks the words for an unchanged crew, while 3 is put
  // into the counted ones.
  const count = changedGroups({ copy: crew, format, releases }).length;
  return tidyDots(
    t("show:yourCrews.meta", {
      format: t(`show:format.${format}.name`),
      name: crewDisplayName(t, { id }, format),
      version,
      changes: count === 0 ? t("show:yourCrews.same") : t("show:yourCrews.changes", { count }),
      when: formatShortDate(savedAt),
    }),
  );
}
