/*
 * Puts a slot's take in a dialog, with the slot's other takes and a note box for the next one
 * beneath it. The caller supplies the large media and the callbacks; choosing goes through
 * onChoose and sending through the note's own onSend, and neither closes the sheet by itself. The
 * close press and the dialog's cancel both end in onClose.
 */
import { type ReactNode, useId } from "react";
import { marked } from "../../app/marks.ts";
import { useWords } from "../../app/words.ts";
import { joinClasses } from "../../ui/classes.ts";
import { Dialog, type DialogProps } from "../../ui/Dialog.tsx";
import { Press } from "../../ui/Press.tsx";
import { type ChangeNote, ChangeNoteBox } from "./ChangeNoteBox.tsx";
import { type TakeChoice, TakeChooser } from "./TakeChooser.tsx";
import "./TakeSheet.css";

/**
 * TakeChoice wins where both types have a name, and the sheet sets the dialog's title, cancel and
 * content itself, so callers can't pass those.
 */
interface TakeSheetProps
  extends TakeChoice,
    Omit<DialogProps, keyof TakeChoice | "label" | "labelledBy" | "onCancel" | "children"> {
  /** The number of its shot, where it belongs to one. */
  shot?: number;
  /** Its slot, in words. */
  what: string;
  description?: string;
  /** A take, large. */
  media: ReactNode;
  /**
   * Without it the lower part appears only from two takes on, the same limit at which TakeChooser
   * draws anything.
   */
  change?: ChangeNote | undefined;
  onClose(): void;
}

/** What a slot holds, large, with its other takes and a note for the next. */
export function TakeSheet({
  shot,
  what,
  description,
  media,
  change,
  onClose,
  takes,
  held,
  onChoose,
  writable,
  format,
  className,
  ...dialog
}: TakeSheetProps) {
  const t = useWords();
  // Ties the dialog's name to the heading, which reads as the shot's number where there is one and
  // as `what` otherwise.
  const titleId = useId();
  return (
    <Dialog
      {...dialog}
      className={joinClasses("takeSheet", className)}
      labelledBy={titleId}
      onCancel={onClose}
    >
      <header>
        <div>
          <h2 id={titleId}>{shot === undefined ? what : t("episode:film.shot", { n: shot })}</h2>
          {description && <p>{description}</p>}
        </div>
        <Press look="quiet" onClick={onClose} {...marked("autofocus")}>
          {t("episode:takes.close")}
        </Press>
      </header>
      <div>
        {media}
        {(takes.length > 1 || change) && (
          <div className="takeSheet-next">
            <TakeChooser
              takes={takes}
              held={held}
              onChoose={onChoose}
              writable={writable}
              format={format}
              label={t("episode:takes.of", { what })}
            />
            {change && <ChangeNoteBox {...change} />}
          </div>
        )}
      </div>
    </Dialog>
  );
}
