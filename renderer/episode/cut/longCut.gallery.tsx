/*
 * Draws the whole cut step for the gallery, over made-up projects derived from the lastBoatHome
 * show. filmed gives the third episode its clips and music, and found makes a watch that fits
 * those shots. Cut sets the selected shot, starts a Desk with the project and answers for the
 * bridge, and Step reads the episode back through the same hooks as the app. filmed is exported so
 * that tests can work on the same project as the drawing.
 */
import { useMemo } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import type { Production, Shot, Take, WatchFinding } from "../../../shared/records.ts";
import { watchFingerprint } from "../../../shared/writer/watch.ts";
import type { Answers } from "../../app/bridge.fixture.ts";
import { useProject } from "../../app/store.tsx";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { takeOf } from "../../takes/lastBoatHome/episodes.fixture.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { shotsOf } from "../../takes/slots.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import { useEpisodeEdits } from "../state/changes.ts";
import { useEpisodeData } from "../state/data.ts";
import { ShotSelectionContext, selectedShots } from "../state/selection.ts";
import { CutStage } from "./CutStage.tsx";

const ID = "prod_3";
const MUSIC = "media/gen_music/score.mp3";

const links = { productionId: ID, role: "music" } as const;
/**
 * The take is built as a voice and turned into music by the members after the spread; placed
 * before it, they would be overwritten.
 */
const piece: Take = {
  ...takeOf("voice", "gen_music", "score", links),
  kind: "music",
  model: "google/lyria-3-pro-preview",
  modelLabel: "Lyria 3 Pro",
};

/** The third episode with every shot filmed, some of them twice, and a piece of music. */
export function filmed(members: Partial<Production> = {}): ProjectView {
  const takes: Take[] = [piece];
  // Gives a shot two clips, dated a minute apart, and selects the second. n is the shot's index
  // within its scene: index 1 gives gen_first1 at 22:01 and gen_second1 at 22:02.
  const film = (shot: Shot, n: number): Shot => {
    const clip = (id: string, second: number) =>
      takeOf(
        "video",
        id,
        "pier-night",
        { productionId: ID, shotId: shot.id, role: "clip" },
        {
          params: { durationSec: 5, audio: true },
          createdAt: `2026-12-14T22:0${second}:00.000Z`,
        },
      );
    takes.push(clip(`gen_first${n}`, 1), clip(`gen_second${n}`, 2));
    return { ...shot, selectedTake: `gen_second${n}` };
  };
  // This map fills takes as it goes, so it has to run before takes is spread into the result. The
  // given members come last and can replace what is set here, as sound: {} does to remove the
  // music.
  const productions = lastBoatHome.productions.map((one) =>
    one.id === ID
      ? {
          ...one,
          sequences: one.sequences.map((scene) => ({ ...scene, shots: scene.shots.map(film) })),
          sound: { music: MUSIC },
          ...members,
        }
      : one,
  );
  return { ...lastBoatHome, productions, generations: [...takes, ...lastBoatHome.generations] };
}

/**
 * Copies each level that it changes, so the shared fixture keeps its format. A file without a show
 * stays without one.
 */
const ofSeries = ({ file, ...view }: ProjectView): ProjectView => ({
  ...view,
  file: { ...file, ...(file.show && { show: { ...file.show, format: "series" } }) },
});

/**
 * Makes a finding for each shot and lays the given members over it by position. An empty list
 * yields plain findings, and members beyond the last shot are ignored.
 */
const found = (members: Partial<WatchFinding>[]) => {
  const production = filmed().productions.find(({ id }) => id === ID);
  // The fingerprints are taken from shots that filmed has already changed, so they match the drawn
  // project and the findings don't count as stale. With a drift given for the first shot alone,
  // the second gets n 2 and an empty drift.
  const shots = shotsOf(production).map(
    (shot, n): WatchFinding => ({
      shotId: shot.id,
      n: n + 1,
      of: watchFingerprint(shot),
      ...(shot.selectedTake && { clip: shot.selectedTake }),
      ...(shot.picture && { picture: shot.picture }),
      route: "default",
      mouth: "none",
      drift: "",
      ...members[n],
    }),
  );
  return { runId: "run_1", at: "2026-12-14T21:40:00.000Z", shots };
};

const doNothing = () => {};

/**
 * Stands in for the screen around the step: it supplies the selection and a money object whose
 * over is always false, so the ceiling blocks no press here.
 */
function Step() {
  const data = useEpisodeData(useProject(), ID);
  if (!data) throw new Error("no episode");
  const edits = useEpisodeEdits(data.key, true);
  const shotId = selectedShots.use(data.key);
  // Kept the same until the key or the shot changes, so that readers of the context are not drawn
  // again for nothing.
  const selection = useMemo(
    () => ({ shotId, select: (next?: string) => selectedShots.set(data.key, next) }),
    [data.key, shotId],
  );
  return (
    <ShotSelectionContext value={selection}>
      <div style={{ display: "flex", flexDirection: "column", height: "100vh" }}>
        <CutStage
          data={data}
          edits={edits}
          money={{ ceiling: 9, over: () => false, change: doNothing }}
          onBoard={doNothing}
          onFilm={doNothing}
          onOpenEpisode={doNothing}
        />
      </div>
    </ShotSelectionContext>
  );
}

function Cut({
  view,
  shot,
  answers,
}: {
  view: ProjectView;
  shot?: string;
  answers?: Partial<Answers>;
}) {
  // Runs before Step is rendered, which reads the selection under data.key; the two strings must
  // be equal or the shot would not be selected. Without a shot, this clears what an earlier
  // drawing left.
  selectedShots.set(`${view.root}\n${ID}`, shot);
  return (
    <Desk
      boot={{ project: view, catalog }}
      answers={{
        // Lengths depend on the place in the list asked for: an mp4 in third place lasts 5.2
        // seconds. The music lasts 61 and other sound 2.4. Answers given by a drawing replace this
        // one.
        measure: (paths) =>
          Object.fromEntries(
            paths.map((path, n) => [
              path,
              path.endsWith("mp4") ? 5 + n / 10 : path === MUSIC ? 61 : 2.4,
            ]),
          ),
        ...answers,
      }}
    >
      <Step />
    </Desk>
  );
}

export default drawings(import.meta.url, {
  // The fixture as it comes, with no file measured.
  toFilm: () => <Cut view={lastBoatHome} answers={{ measure: () => ({}) }} />,
  shot: () => <Cut view={filmed({ watch: found([]) })} shot="shot_3x2" />,
  found: () => (
    <Cut
      view={filmed({
        watch: found([
          { drift: "the lamp is missing" },
          { redraw: true, mouth: "visible" },
          { held: true, mouth: "visible" },
          { aged: { name: "Ines", age: 20, portrait: 37 }, drift: "no scarf" },
          { drift: "his hat is narrower than in his portrait", left: true },
        ]),
      })}
    />
  ),
  wide: () => <Cut view={ofSeries(filmed())} shot="shot_3x2" />,
  unwatched: () => <Cut view={filmed({ sound: {} })} />,
});
