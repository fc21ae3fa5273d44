/*
 * Draws the film step from fixture data, one drawing for each state worth looking at. Film keeps
 * the selected shot, the chosen take, the watched clips and the play request in its own state,
 * builds a project view from them and hands the same facts to the stage and the reel. It also puts
 * two setters and the watched list on globalThis, where the tests reach them from the page.
 */
import { useEffect, useMemo, useState } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import type { FormatId, Shot, Take } from "../../../shared/records.ts";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { requestUsd } from "../../takes/prices.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import { Press } from "../../ui/Press.tsx";
import { filmFacts } from "../rules/filmState.ts";
import { episodeData } from "../state/data.ts";
import { ShotSelectionContext } from "../state/selection.ts";
import { Workspace } from "../ui/Workspace.tsx";
import { FilmReel } from "./FilmReel.tsx";
import { FilmStageForShot, type PlayRequest } from "./FilmStageForShot.tsx";

/**
 * Throws while the module loads, so a take renamed in the fixture is noticed at once and not as an
 * odd drawing.
 */
const takeNamed = (id: string): Take => {
  const take = lastBoatHome.generations.find((one) => one.id === id);
  if (!take) throw new Error(`no take ${id}`);
  return take;
};

/** The first shot was filmed before, is being filmed again, and did not come the last time. */
const first = takeNamed("gen_clip3x1");
/**
 * A take that has not landed has no output and no cost. What is left is shared by the failed and
 * the running copy.
 */
const { output: _, costUsd: __, costSource: ___, ...unmade } = first;
/**
 * By their times the earlier take is the oldest, the running one started at 21:41:00 and the
 * failed one came ten seconds later. The tests count on that order in the list of takes.
 */
const retaken: Take[] = [
  { ...unmade, id: "failed", status: "failed", createdAt: "2026-12-14T21:41:10.000Z" },
  {
    ...unmade,
    id: "again",
    status: "running",
    phase: "queued",
    createdAt: "2026-12-14T21:41:00.000Z",
  },
  { ...first, id: "earlier", createdAt: "2026-12-14T20:00:00.000Z" },
];

/**
 * Copies each level that it changes, so the fixture shared by the drawings stays as it was. Only
 * shot_3x1 gets the selected take, and the format is set only where the file has a show.
 */
const viewOf = (format: FormatId, takes: Take[], selectedTake: string): ProjectView => {
  const { file, generations, productions } = lastBoatHome;
  const chosen = (shot: Shot): Shot => (shot.id === "shot_3x1" ? { ...shot, selectedTake } : shot);
  return {
    ...lastBoatHome,
    productions: productions.map((production) => ({
      ...production,
      sequences: production.sequences.map((one) => ({ ...one, shots: one.shots.map(chosen) })),
    })),
    file: { ...file, ...(file.show && { show: { ...file.show, format } }) },
    generations: [...takes, ...generations],
  };
};

/**
 * One array for every render. A new one as the default would differ each time, and useMemo below
 * would build the view again on each render.
 */
const NO_TAKES: Take[] = [];

function Film({
  shot,
  format = "vertical",
  takes = NO_TAKES,
  isBare = false,
}: {
  shot: number;
  format?: FormatId;
  takes?: Take[];
  /** Nothing can be decided. */
  isBare?: boolean;
}) {
  // The number picks the shot: 2 opens shot_3x2. The reel can also set this to undefined, which
  // leaves the stage empty.
  const [shotId, select] = useState<string | undefined>(`shot_3x${shot}`);
  const [autoplay, play] = useState<PlayRequest>();
  const [watched, setWatched] = useState<string[]>([]);
  const [chosen, choose] = useState(first.id);
  const view = useMemo(() => viewOf(format, takes, chosen), [format, takes, chosen]);
  const data = episodeData(view, "prod_3", {
    catalog,
    lengths: {},
    awaited: new Set(),
    writable: true,
  });
  // Runs again whenever watched changes, so the page reads the present list and not the one from
  // the first render. The setters stay the same throughout.
  useEffect(() => {
    Object.assign(globalThis, { play, watched, choose });
  }, [watched]);
  if (!data) return null;

  const facts = filmFacts(data);
  const shown = facts.find((one) => one.shot.id === shotId);
  // The first shot's clip is new until its id is in watched. Then this set is empty, and the mark
  // in the reel goes with it.
  const fresh = new Set([first.id].filter((id) => !watched.includes(id)));
  return (
    <Desk boot={{ project: view, catalog }}>
      <ShotSelectionContext value={{ shotId, select }}>
        <div style={{ display: "flex", height: "100vh", paddingTop: 136 }}>
          <Workspace
            inspector=" "
            stage={
              shown && (
                <FilmStageForShot
                  key={shotId}
                  data={data}
                  fresh={fresh}
                  autoplay={autoplay}
                  facts={shown}
                  decision={
                    !isBare && (
                      <section style={{ display: "grid", justifyItems: "start", gap: 8 }}>
                        What should change in the next take?
                        <Press>Retake</Press>
                      </section>
                    )
                  }
                  onBoard={() => {}}
                  onChoose={({ id }) => choose(id)}
                  onWatched={(id) => setWatched([...watched, id])}
                  onAutoplayed={() => play(undefined)}
                  onNext={() => select("shot_3x7")}
                />
              )
            }
            reel={
              <FilmReel
                facts={facts}
                format={format}
                priceOf={({ id }) => {
                  // A shot without an item has nothing to be priced, so its price is null.
                  const item = facts.find((one) => one.shot.id === id)?.item;
                  return item ? requestUsd(item.request, catalog) : null;
                }}
                fresh={new Set(fresh.size > 0 ? ["shot_3x1"] : [])}
              />
            }
          />
        </div>
      </ShotSelectionContext>
    </Desk>
  );
}

/**
 * The first nine show shots 1 to 9, one state each. Those with takes add the retaken ones to shot
 * 1, and the wide ones repeat a drawing in the series format. The tests open drawings by these
 * names, so a new name has to be changed there too.
 */
export default drawings(import.meta.url, {
  chosen: () => <Film shot={1} />,
  outOfDate: () => <Film shot={2} />,
  held: () => <Film shot={3} />,
  running: () => <Film shot={4} />,
  failed: () => <Film shot={5} />,
  uncertain: () => <Film shot={6} />,
  notFilmed: () => <Film shot={7} />,
  noPicture: () => <Film shot={8} />,
  voiceFirst: () => <Film shot={9} />,
  takes: () => <Film shot={1} takes={retaken} />,
  wideTakes: () => <Film shot={1} takes={retaken} format="series" />,
  wideRunning: () => <Film shot={4} format="series" />,
  wideNotFilmed: () => <Film shot={7} format="series" />,
  wideBare: () => <Film shot={1} takes={retaken} format="series" isBare />,
});
