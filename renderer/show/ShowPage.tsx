import { MakeOwnButton } from "../app/MakeOwnButton.tsx";
import { inRoom } from "../app/marks.ts";
import { useProject } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { Press } from "../ui/Press.tsx";
import { ReadingNotice } from "../ui/ReadingNotice.tsx";
import { readingReason } from "../ui/readingReason.ts";
import { showTitleText } from "../ui/wording/shows.ts";
import "./ShowPage.css";

/** The show's episodes, to be opened. */
export function ShowPage({ onOpen }: { onOpen: (productionId: string) => void }) {
  const project = useProject();
  const t = useWords();
  const { show } = project.file;
  const reason = readingReason(project);
  if (!show) return null;
  return (
    <div className="showPage" {...inRoom("show")}>
      <ReadingNotice reason={reason}>{reason === "sample" && <MakeOwnButton />}</ReadingNotice>
      <section>
        <h1>{showTitleText(show)}</h1>
        <p>{show.logline}</p>
        <ul>
          {project.productions
            .toSorted((one, other) => (one.episode ?? 0) - (other.episode ?? 0))
            .map(({ id, episode, title }) => (
              <li key={id}>
                <Press onClick={() => onOpen(id)}>
                  {episode === undefined ? title : t("episode:head.title", { n: episode, title })}
                </Press>
              </li>
            ))}
        </ul>
      </section>
    </div>
  );
}
