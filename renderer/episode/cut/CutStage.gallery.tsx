import { cutFilePath } from "../../../shared/cut/movieFile.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import { App } from "../../app/App.tsx";
import type { Answers } from "../../app/bridge.fixture.ts";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatHome } from "../../takes/lastBoatHome/show.fixture.ts";
import { shotsOf } from "../../takes/slots.ts";
import { catalog } from "../../takes/takes.fixture.ts";

/** Two episodes are written, and the second one is filmed. */
export const filmed: ProjectView = {
  ...lastBoatHome,
  productions: lastBoatHome.productions.filter(({ id }) => id !== "prod_3"),
};

/**
 * Only the mark in the file differs, so the same episodes are shown as a folder that can't be
 * written to.
 */
const sample: ProjectView = { ...filmed, file: { ...filmed.file, sample: true } };

const { file } = filmed;
const film: ProjectView = {
  ...filmed,
  file: { ...file, ...(file.show && { show: { ...file.show, format: "film" } }) },
};

/** Its lines are other ones since they were read. */
export const reworded: ProjectView = {
  ...filmed,
  productions: filmed.productions.map((one) => ({
    ...one,
    sequences: one.sequences.map((scene) => ({
      ...scene,
      shots: scene.shots.map(({ line, ...shot }) => ({
        ...shot,
        ...(line && { line: { ...line, text: `${line.text} Twelve went aboard.` } }),
      })),
    })),
  })),
};

/** Its second shot differs from the cast's pictures. */
export const watched: ProjectView = {
  ...filmed,
  productions: filmed.productions.map((one) => ({
    ...one,
    watch: {
      runId: "run_1",
      at: "2026-12-14T21:40:00.000Z",
      shots: shotsOf(one).map(({ id: shotId, selectedTake: clip, picture }, place) => ({
        shotId,
        n: place + 1,
        route: "default",
        mouth: "none",
        drift: place === 1 ? "her coat is longer than in her portrait" : "",
        ...(clip && { clip }),
        ...(picture && { picture }),
      })),
    },
  })),
};

/**
 * Whether this path has a length decides if the cut counts as rendered, so it has to be the path
 * of the episode that Cut opens.
 */
const MOVIE = cutFilePath("prod_2");

function Cut({
  view = filmed,
  isRendered = true,
  answers,
}: {
  view?: ProjectView;
  isRendered?: boolean;
  answers?: Partial<Answers>;
}) {
  // This is written while Cut renders, so it is in place before App, further down the tree,
  // renders for the first time.
  sessionStorage.setItem("mivo.show.episode", JSON.stringify({ root: view.root, id: "prod_2" }));
  // The movie lasts 4 s, a clip 1.5 s and any other file 1 s. Tests count on the 1.5: shot 2
  // begins at 1.5 s, which is frame 36 at 24 frames a second.
  const secondsOf = (path: string): number => (path === MOVIE ? 4 : path.endsWith("mp4") ? 1.5 : 1);
  return (
    <Desk
      boot={{ project: view, catalog }}
      answers={{
        // A movie that isn't rendered is left out of the answer instead of getting a length of 0.
        measure: (paths) =>
          Object.fromEntries(
            paths.flatMap((path) =>
              path === MOVIE && !isRendered ? [] : [[path, secondsOf(path)] as const],
            ),
          ),
        // These figures agree with each other and with secondsOf: 96 frames at 24 a second are 4
        // s.
        mediaTiming: () => ({
          rate: { num: 24, den: 1 },
          frames: 96,
          durationSec: 4,
          width: 270,
          height: 480,
          variable: false,
          hasAudio: true,
        }),
        renderCurrent: () => true,
        ...answers,
      }}
    >
      <App />
    </Desk>
  );
}

export default drawings(import.meta.url, {
  rendered: () => <Cut />,
  film: () => <Cut view={film} />,
  toRender: () => <Cut isRendered={false} />,
  rendering: () => <Cut isRendered={false} answers={{ renderCut: () => new Promise(() => {}) }} />,
  // A promise that never settles holds the picture in its waiting state for as long as a test
  // looks at it.
  lookingUp: () => <Cut answers={{ renderCurrent: () => new Promise(() => {}) }} />,
  reworded: () => <Cut view={reworded} />,
  rewordedBehind: () => <Cut view={reworded} answers={{ renderCurrent: () => false }} />,
  behind: () => <Cut answers={{ renderCurrent: () => false }} />,
  watched: () => <Cut view={watched} isRendered={false} />,
  sample: () => <Cut view={sample} />,
  notRendered: () => <Cut view={sample} isRendered={false} />,
});
