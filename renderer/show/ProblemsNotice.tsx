/*
 * Draws a notice for each note on a project's problems, with a press that reveals the note's
 * `first`; a project without notes draws nothing.
 */
import type { ProjectView } from "../../shared/folder.ts";
import { useAttempt } from "../app/attempt.ts";
import { useWords } from "../app/words.ts";
import { PageNotice } from "../ui/PageNotice.tsx";
import { Press } from "../ui/Press.tsx";
import { problemNotes } from "./rules/problemNotes.ts";

export function ProblemsNotice({ project }: { project: ProjectView }) {
  const t = useWords();
  const { attempt } = useAttempt();
  // `what` picks the words and is the key too, so it must be unique among the notes.
  return problemNotes(project).map(({ what, first, ...values }) => (
    <PageNotice key={what} words={t(`show:page.problems.${what}`, values)}>
      <Press small onClick={() => attempt(() => mivo.reveal(first))}>
        {t("creator:read.finder")}
      </Press>
    </PageNotice>
  ));
}
