/*
 * Puts a question, whose words come as children, above two presses: the one that keeps the file
 * takes the `focusNow` ref, and the one that deletes shows `busy` while the caller is at work.
 */
import type { ReactNode } from "react";
import { useWords } from "../../app/words.ts";
import { focusNow } from "../../ui/focus.ts";
import { Press } from "../../ui/Press.tsx";

/** Before a file is deleted for good. */
export function DeleteQuestion({
  busy,
  onKeep,
  onDelete,
  children,
}: {
  busy: boolean;
  onKeep(): void;
  onDelete(): void;
  children: ReactNode;
}) {
  const t = useWords();
  return (
    <footer>
      <p>{children}</p>
      <Press ref={focusNow} look="quiet" small onClick={onKeep}>
        {t("show:yourCrews.cancel")}
      </Press>
      <Press small busy={busy} onClick={onDelete}>
        {t("show:yourCrews.deleteYes")}
      </Press>
    </footer>
  );
}
