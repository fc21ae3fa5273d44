/*
 * Draws the open show from the project in the store, or the writer's view in its place while a
 * first plan is being written. The project yields two separate answers, the reason for a notice
 * and whether the sections may be edited, and both go down as props together with the writer's
 * run. Takes that land are handled from here too, so that no episode has to be open for it. The
 * page keeps no state of its own.
 */
import { useMemo } from "react";
import { MakeOwnButton } from "../app/MakeOwnButton.tsx";
import { inRoom } from "../app/marks.ts";
import { useProject, useStore } from "../app/store.tsx";
import { useWords } from "../app/words.ts";
import { useLandings } from "../episode/state/autoPick.ts";
import { isWritable } from "../episode/state/data.ts";
import { joinClasses } from "../ui/classes.ts";
import { JobNews } from "../ui/JobNews.tsx";
import { NoRoomNotice } from "../ui/NoRoomNotice.tsx";
import { ReadingNotice } from "../ui/ReadingNotice.tsx";
import { readingReason } from "../ui/readingReason.ts";
import { CastSection } from "./CastSection.tsx";
import { EpisodesSection } from "./EpisodesSection.tsx";
import { KeyArtBackdrop } from "./KeyArtBackdrop.tsx";
import { LookSection } from "./LookSection.tsx";
import { PlacesSection } from "./PlacesSection.tsx";
import { PlanSection } from "./PlanSection.tsx";
import { ProblemsNotice } from "./ProblemsNotice.tsx";
import { ShowHead } from "./ShowHead.tsx";
import { ShowWritingView } from "./ShowWritingView.tsx";
import { useWriterRun } from "./state/writerRun.ts";
import "./ShowPage.css";

/** All about an open show, to be read and changed in its place. */
export function ShowPage({ onOpen }: { onOpen: (productionId: string) => void }) {
  const t = useWords();
  const project = useProject();
  const { info, catalog } = useStore();
  const writing = useWriterRun(project.root);
  const { show } = project.file;
  // Retired characters stay in the project but not on the page. The memo keeps the same array
  // until the characters change.
  const cast = useMemo(
    () => project.characters.filter(({ status }) => status !== "retired"),
    [project.characters],
  );
  const reason = readingReason(project);
  // What is being written while the folder is away stays in its field.
  const edits = isWritable(project);
  // This hook has to run before the early returns below, because React needs the same hooks in the
  // same order on each render.
  useLandings(project, edits);
  if (!show) return null;
  const hasPlan = show.plan.length > 0;
  // Both returns put this element first in their fragment, so React keeps one instance when the
  // writer's view gives way to the page, and it can notice that the run has ended. The result is a
  // plain sum: 12 plan entries and no productions give 12, and a first episode makes it 13.
  const news = (
    <JobNews
      running={writing?.running === true}
      result={show.plan.length + project.productions.length}
    >
      {t("show:writing.done")}
    </JobNews>
  );
  // All three conditions count: once there is a plan, or when the run writes something other than
  // the show, the page stays and shows the run in its own sections.
  if (!hasPlan && writing?.running && writing.step.what === "show") {
    return (
      <>
        {news}
        <ShowWritingView show={show} since={writing.since} isThinking={writing.thinking} />
      </>
    );
  }

  // Without a plan only the head and the look are drawn, along with the notices. Episodes, plan,
  // cast and places wait for the first plan entry.
  return (
    <>
      {news}
      <div className="showPage" {...inRoom("show")}>
        {show.look && <KeyArtBackdrop path={show.look} />}
        <ReadingNotice reason={reason}>{reason === "sample" && <MakeOwnButton />}</ReadingNotice>
        <NoRoomNotice project={project} />
        <ProblemsNotice project={project} />
        <div className="showPage-scroll">
          <div className="showPage-page">
            <ShowHead
              project={project}
              show={show}
              edits={edits}
              writing={writing}
              info={info}
              pricesAt={catalog?.fetchedAt}
              onOpen={onOpen}
            />
            {hasPlan && (
              <EpisodesSection
                project={project}
                show={show}
                writing={writing}
                writes={edits}
                onOpen={onOpen}
              />
            )}
            <div className={joinClasses("showPage-below", !hasPlan && "showPage-lookAlone")}>
              {hasPlan && <PlanSection show={show} edits={edits} />}
              <div>
                {hasPlan && (
                  <>
                    <CastSection cast={cast} edits={edits} />
                    <PlacesSection places={show.places} format={show.format} edits={edits} />
                  </>
                )}
                <LookSection show={show} edits={edits} />
              </div>
            </div>
          </div>
        </div>
      </div>
    </>
  );
}
