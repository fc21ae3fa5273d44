import { dayKeeper } from "../../shared/catalog/providers.ts";
import type { ProjectView } from "../../shared/folder.ts";
import { useWords } from "../app/words.ts";
import { PageNotice } from "./PageNotice.tsx";

/** On a page whose folder's disk is full: what is done waits for room there, while its records still tell that it runs. */
export function NoRoomNotice({ project }: { project: ProjectView }) {
  const t = useWords();
  const { withoutRoom = [], generations } = project;
  if (withoutRoom.length === 0 || project.away) return null;
  const waiting = generations.filter(({ id }) => withoutRoom.includes(id));
  const [provider] = waiting.flatMap((take) => dayKeeper(take) ?? []);
  return (
    <PageNotice
      words={provider ? t("show:page.noRoomForADay", { provider }) : t("show:page.noRoom")}
    />
  );
}
