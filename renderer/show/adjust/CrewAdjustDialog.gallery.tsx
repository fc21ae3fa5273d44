/*
 * Stages the adjust dialog over a desk with a given project or target, for looking at and for the
 * dialog's tests. Each drawing boots Desk with the catalog and perhaps a project. Page then opens
 * the dialog at once, takes its target from the props or else from the store, and writes the
 * outcome into an output element. Tests pick a drawing by its key and import some of the projects
 * to compare with.
 */
import { useState } from "react";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import type { OwnCrewFile } from "../../../shared/crews/ownFile.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { Crew, Production, Show } from "../../../shared/records.ts";
import { App } from "../../app/App.tsx";
import { useStore } from "../../app/store.tsx";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { show as designed } from "../../takes/lastBoatHome/design.fixture.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { Press } from "../../ui/Press.tsx";
import { CrewAdjustDialog } from "./CrewAdjustDialog.tsx";
import { catalog } from "./models.fixture.ts";
import type { AdjustTarget } from "./target.ts";

const studio = newShowCrew("vertical");

/**
 * The members are spread last, so a crew among them replaces studio. Only the first two
 * productions are taken unless others are given, which makes episode 3 the next one.
 */
const withShow = (
  members: Partial<Show>,
  productions: readonly Production[] = lastBoatHome.productions.slice(0, 2),
): ProjectView => ({
  ...lastBoatHome,
  productions: [...productions],
  file: { ...lastBoatHome.file, show: { ...designed, crew: studio, ...members } },
});

/** In the middle of its season. */
export const adjusted = withShow({});

/**
 * A season of two with a plan of two, matched by the two productions that withShow takes, has no
 * episode left.
 */
const atItsEnd: Partial<Show> = { seasonSize: 2, plan: designed.plan.slice(0, 2) };
const image = "openrouter:maker/gone-1";

/** Every episode is written, and the pictures can no longer be drawn as before. */
export const gone = withShow({
  ...atItsEnd,
  crew: { ...studio, models: { ...studio.models, image } },
});
/**
 * Here the missing model is the show's own choice, while the crew keeps studio's: the way out is
 * to clear that choice, not to change a role.
 */
export const ownGone = withShow({ ...atItsEnd, models: { image } });

const own: OwnCrewFile = {
  kind: "mivo-crew",
  format: "film",
  crew: {
    ...newShowCrew("film"),
    id: "crew_harbour00001",
    name: "Harbour nights",
    music: "under",
    starts: { targetSec: 900, style: "noir", resolution: "1080p" },
  },
  savedAt: "2026-12-12T19:00:00.000Z",
  rev: 3,
};

/** A page with the press that opens the dialog, and what it says once the dialog is done. */
function Page({ target }: { target?: AdjustTarget }) {
  const { project } = useStore();
  const [isOpen, setOpen] = useState(true);
  const [done, setDone] = useState("");
  const show = project?.file.show;
  // Without a target it is built anew from the store on each render, so a project that arrives
  // while the dialog is open reaches it as a changed show.
  const shown = target ?? (project && show && ({ kind: "show", project, show } as const));
  return (
    <>
      <App />
      <div style={{ position: "fixed", bottom: 0 }}>
        <Press onClick={() => setOpen(true)}>Adjust</Press>
        <output>{done}</output>
      </div>
      {isOpen && shown && (
        <CrewAdjustDialog
          target={shown}
          onClose={() => setOpen(false)}
          onDone={({ text, saved }) => {
            setOpen(false);
            // A text without a saved crew stands alone; with one, "Done." and "Nights" become
            // "Done. / Nights".
            setDone([text, saved?.name].filter(Boolean).join(" / "));
          }}
        />
      )}
    </>
  );
}

const Adjusting = ({ project, target }: { project?: ProjectView; target?: AdjustTarget }) => (
  <Desk boot={{ catalog, ...(project && { project }) }}>
    <Page {...(target && { target })} />
  </Desk>
);

/**
 * Differs from studio in its shot lengths, its image model and one more rule, so several rows have
 * something to go back from.
 */
const yours: Crew = {
  ...studio,
  averageShotSec: 2.5,
  shotLengths: "a close-up 2–3 s, a medium 2.5–4 s, a wide at most 4 s, an insert about 2 s",
  models: { ...studio.models, image: "openrouter:google/gemini-nano-banana-2.1" },
  rules: [...studio.rules, "Nobody ever says the word ghost."],
};

export default drawings(import.meta.url, {
  show: () => <Adjusting project={adjusted} />,
  yours: () => (
    <Adjusting
      project={withShow({ crew: yours, models: { video: "openrouter:minimax/hailuo-3" } })}
    />
  ),
  written: () => <Adjusting project={withShow(atItsEnd)} />,
  gone: () => <Adjusting project={gone} />,
  ownGone: () => <Adjusting project={ownGone} />,
  own: () => <Adjusting target={{ kind: "own", file: own }} />,
  fresh: () => (
    <Adjusting
      target={{
        kind: "new",
        format: "series",
        crew: "prime-time",
        starts: { targetSec: 300, style: "noir" },
      }}
    />
  ),
});
