import type { ProjectView } from "../../shared/folder.ts";
import { useAttempt } from "../app/attempt.ts";
import { useWords } from "../app/words.ts";
import { PageNotice } from "../ui/PageNotice.tsx";
import { Press } from "../ui/Press.tsx";
import { problemNotes } from "./rules/problemNotes.ts";

export function ProblemsNotice({ project }: { project: ProjectView }) {
  const t = useWords();
  const { attempt } = useAttempt();
  const notes = problemNotes(project);
  const [one] = notes;
  if (!one) return null;
  const words = notes.map(({ what, ...values }) => t(`show:page.problems.${what}`, values));
  return (
    <PageNotice words={words.join(" ")}>
      <Press small onClick={() => attempt(() => mivo.reveal(one.first))}>
        {t("creator:read.finder")}
      </Press>
    </PageNotice>
  );
}
