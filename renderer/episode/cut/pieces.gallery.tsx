/*
 * Draws the parts of the cut step side by side in a Workspace, without the stage that normally
 * joins them. Step reads the episode, lays out the cut from it and hands the same data to the
 * inspector's sections and the timeline. Selection is shared through one context: choosing a shot
 * in the timeline or from a finding brings up its controls. The projects come from filmed and
 * found, and Cut has to set the selection before Step reads it.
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
import { createClockStore } from "../../ui/player/clock.ts";
import { layoutCut } from "../rules/cutLayout.ts";
import { useEpisodeEdits } from "../state/changes.ts";
import { useEpisodeData } from "../state/data.ts";
import { ShotSelectionContext, selectedShots } from "../state/selection.ts";
import type { Transport } from "../ui/VideoPlayer.tsx";
import { Workspace } from "../ui/Workspace.tsx";
import { CutTimeline } from "./CutTimeline.tsx";
import { ShotControls } from "./ShotControls.tsx";
import { SoundSection } from "./SoundSection.tsx";
import { WatchJump } from "./WatchJump.tsx";
import { WatchSection } from "./WatchSection.tsx";

const ID = "prod_3";
const MUSIC = "media/gen_music/score.mp3";

const links = { productionId: ID, role: "music" } as const;
/**
 * The second spread changes the kind and the model of a voice take, so it has to follow the first.
 */
const piece: Take = {
  ...takeOf("voice", "gen_music", "score", links),
  ...{ kind: "music", model: "google/lyria-3-pro-preview", modelLabel: "Lyria 3 Pro" },
};

/** The third episode with every shot filmed, some of them twice, and a piece of music. */
export function filmed(members: Partial<Production> = {}): ProjectView {
  const takes: Take[] = [piece];
  // Adds to takes as a side effect and returns a changed copy of the shot, whose selected take is
  // the later of its two clips. The third shot of a scene has index 2 and so plays gen_second2.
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
  // Episodes other than the third pass through as they are. In the third, members is spread last,
  // so a drawing can put in a watch or take the music out.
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
  // Read after the map above has filled takes. The new takes stand ahead of the fixture's own.
  return { ...lastBoatHome, productions, generations: [...takes, ...lastBoatHome.generations] };
}

/**
 * Calls filmed itself, so that clips and fingerprints are those of the shots that the drawing
 * shows. Both results are built alike, which is why the findings still fit.
 */
const found = (members: Partial<WatchFinding>[]) => {
  const production = filmed().productions.find(({ id }) => id === ID);
  // A clip or picture is named just where the shot has one. The members at the same index come
  // last: the second entry, with redraw and a visible mouth, lands on shot 2 and leaves its number
  // and fingerprint alone.
  const shots = shotsOf(production).map(
    (shot, n): WatchFinding => ({
      ...{ shotId: shot.id, n: n + 1, of: watchFingerprint(shot) },
      ...(shot.selectedTake && { clip: shot.selectedTake }),
      ...(shot.picture && { picture: shot.picture }),
      ...{ route: "default", mouth: "none", drift: "" },
      ...members[n],
    }),
  );
  return { runId: "run_1", at: "2026-12-14T21:40:00.000Z", shots };
};

/**
 * One clock serves the drawings of this module. It is set once, before anything is rendered, so
 * the playhead starts at 11.2 seconds.
 */
const clock = createClockStore();
clock.set(11.2);
/**
 * Seeking moves the clock directly, while pause and toggle do nothing, so time stands still
 * between seeks and a drawing comes out the same.
 */
const transport: Transport = { clock, seek: clock.set, pause() {}, toggle() {} };

function Step() {
  const project = useProject();
  const data = useEpisodeData(project, ID);
  // A missing episode stops the drawing with an error in place of an empty picture.
  if (!data) throw new Error("no episode");
  const { key, production, show, state, lengths, shots } = data;
  const edits = useEpisodeEdits(key, true);
  const shotId = selectedShots.use(key);
  // A new object at each render would make the readers of the context render again, so it changes
  // with the key or the shot alone.
  const selection = useMemo(
    () => ({ shotId, select: (next?: string) => selectedShots.set(key, next) }),
    [key, shotId],
  );
  // The timeline and the shot's controls both take their blocks from this one layout, so they
  // agree on where a shot lies.
  const layout = layoutCut(production, { show, takes: state.generations, lengths });
  const money = { spent: 5.64, ceiling: production.brief.budgetUsd, change() {} };
  // The block comes from the layout and the shot from the episode. The controls need both and stay
  // away while no shot is selected or its id is found in just one.
  const block = layout.picture.find((one) => one.shotId === shotId);
  const shot = shots.find(({ id }) => id === shotId);
  // The controls are keyed by shot, so going to another shot mounts them anew and no half-typed
  // value is carried over.
  return (
    <ShotSelectionContext value={selection}>
      <div style={{ display: "flex", flexDirection: "column", height: "100vh" }}>
        <Workspace
          stage=""
          inspectorLabel="Inspector"
          inspector={
            <>
              {block && shot && (
                <>
                  <WatchJump data={data} />
                  <ShotControls
                    key={shot.id}
                    {...{ data, edits, shot, block }}
                    onClose={() => selection.select(undefined)}
                  />
                </>
              )}
              <WatchSection {...{ data, edits, money }} onGo={selection.select} />
              <SoundSection {...{ data, edits, money }} />
            </>
          }
          reel={
            <CutTimeline
              data={data}
              layout={layout}
              transport={transport}
              onGo={selection.select}
            />
          }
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
  // Has to build the same string as the episode's key, under which Step looks the selection up. It
  // is set even without a shot, which clears an earlier choice.
  selectedShots.set(`${view.root}\n${ID}`, shot);
  return (
    <Desk
      boot={{ project: view, catalog }}
      answers={{
        // Answers with a length for each path asked. The first, if an mp4, lasts 5 seconds and the
        // second 5.1, so clips differ slightly; the score lasts 61. A drawing's own answers come
        // after and win.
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
  // An empty list still gives a finished watch with a plain finding for each shot, unlike the last
  // drawing, which has no watch from here.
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
  unwatched: () => <Cut view={filmed({ sound: {} })} />,
});
