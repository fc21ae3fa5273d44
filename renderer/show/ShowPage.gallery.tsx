/*
 * Draws the page of a show in the states it can be in, from an idea without a plan to a season in
 * production, as scenes for the gallery. Most projects are variants of one sample, made by laying
 * a few members over it. `drawn` sets the stores of the writer's run and of its text, then renders
 * the app on a desk with the project. A scene therefore differs from the next only in project,
 * run, text and answers.
 */
import type { ProjectView } from "../../shared/folder.ts";
import type { Draft, PlanBeat, Show } from "../../shared/records.ts";
import { startShow } from "../../shared/show/startShow.ts";
import { App } from "../app/App.tsx";
import type { Answers } from "../app/bridge.fixture.ts";
import { folderView } from "../app/folder.fixture.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { lastBoatHome, NOW } from "../takes/lastBoatHome/show.fixture.ts";
import { type WriterRun, writerRun, writtenText } from "./state/writerRun.ts";

const { file, productions } = lastBoatHome;
const show = file.show as Show;

/**
 * `members` go over the show and `view` over the project. The file is set last, so a `file` within
 * `view` would be lost.
 */
const withShow = (members: Partial<Show>, view: Partial<ProjectView> = {}): ProjectView => ({
  ...lastBoatHome,
  ...view,
  file: { ...file, show: { ...show, ...members } },
});

/** Two episodes are done, and the third is to be written. */
const betweenEpisodes = withShow(
  {},
  { productions: productions.filter(({ episode }) => episode !== 3) },
);

/**
 * A show as it is right after it was started, with the idea of the sample but nothing written by
 * the writer.
 */
const started = startShow(
  {
    format: "vertical",
    idea: show.idea,
    style: "painted",
    language: "en",
    targetSec: 60,
    seasonSize: 8,
  },
  "Untitled",
);
/**
 * Has the root of the sample, but none of its productions: only the file and the drafts are given.
 */
const newShow = (members: Partial<Show> = {}, drafts: Draft[] = []): ProjectView =>
  folderView({
    root: lastBoatHome.root,
    file: { ...file, show: { ...started, ...members } },
    drafts,
  });

/**
 * By default a draft of the whole show that is still streaming, with no more than the first brace
 * of its JSON.
 */
const draft = (members: Partial<Draft>): Draft => ({
  id: "run_1",
  task: "show",
  status: "streaming",
  text: "{",
  by: "agent",
  provider: "openrouter",
  model: "maker/writer",
  json: true,
  startedAt: NOW,
  updatedAt: NOW,
  ...members,
});

/**
 * Three scenes numbered 1 to 3, of 40, 45 and 50 seconds. The seconds make this film's plan one of
 * scenes; without them it would be told in acts.
 */
const scenes: PlanBeat[] = ["The booth", "The crossing", "The lower deck"].map((place, at) => ({
  n: at + 1,
  title: `${place}, at last`,
  summary:
    "She counts the lamps on the quay, and there is one more than there was the night before.",
  seconds: 40 + 5 * at,
  place,
  time: "dusk",
  want: "To close early for once.",
  obstacle: "A man who wants a ticket for a boat that has left.",
  turn: "The boat comes back.",
  light: "One lamp, and the last blue of the sky.",
  ambience: "Water under planks.",
  music: "None until the horn.",
}));

/**
 * The undefined `planAcceptedAt` overwrites the date that the sample has, so the page offers to
 * accept the plan. The cast is there because the type asks for a value. The one production that is
 * kept becomes episode 1.
 */
const film = withShow(
  {
    format: "film",
    targetSec: 120,
    plan: scenes,
    planAcceptedAt: undefined as never,
    film: {
      pitch: "A clerk sells a ticket for a boat that has left.",
      openingImage: "A lamp that goes on.",
      finalImage: "The same lamp, out.",
      plants: [{ plant: "A watch that stands still.", payoff: "It goes." }],
    },
  },
  { productions: productions.slice(0, 1).map((one) => ({ ...one, episode: 1 })) },
);

interface Scene {
  project: ProjectView;
  run?: Partial<WriterRun>;
  text?: string;
  answers?: Partial<Answers>;
}

/**
 * Both stores live outside the component and would keep what the last scene put there, so they are
 * set each time, to null and "" if the scene has no run.
 */
function drawn({ project, run, text = "", answers = {} }: Scene) {
  // The run began 34 seconds ago by the real clock, so its time doesn't start from zero.
  const since = Date.now() - 34_000;
  const { root } = project;
  // An empty `run` is enough for a show being written, since the defaults fill it in. Its own
  // members come last and win, as `running: false` does in `failed`.
  writerRun.set(
    run ? { root, step: { what: "show" }, since, thinking: false, running: true, ...run } : null,
  );
  writtenText.set(text);
  return (
    <Desk boot={{ project }} answers={answers}>
      <App />
    </Desk>
  );
}

/**
 * An answer that broke off midway: five titles are whole, but the list and the object around them
 * are never closed. The logline is escaped by `JSON.stringify`; the titles go in as they are, so
 * they mustn't contain quotes.
 */
const WRITTEN = `{"title":"Last Boat Home","logline":${JSON.stringify(show.logline)},"plan":[${show.plan
  .slice(0, 5)
  .map(({ title }) => `{"title":"${title}"}`)
  .join()}`;
/**
 * Two whole shots in a list that is still open, as an episode looks while it arrives.
 */
const SHOTS = `{"title":"The name on the ticket","shots":[${[
  "Maude steers.",
  "Ines turns the ticket over. It is thirty years old.",
]
  .map((description) => JSON.stringify({ description }))
  .join()}`;
/**
 * Repeated 20 times to make a pasted script that is much longer than an idea.
 */
const SCRIPT = "INT. BOOTH - NIGHT\n\nInes counts the tickets.\n\nINES\nTwelve.\n\n".repeat(20);

export default drawings(import.meta.url, {
  full: () => drawn({ project: betweenEpisodes }),
  producing: () => drawn({ project: lastBoatHome }),
  // A `usd` of null is a price that couldn't be read. The page then says so below the press.
  unpriced: () =>
    drawn({
      project: betweenEpisodes,
      answers: { quoteWrite: () => ({ usd: null, model: "", modelLabel: "" }) },
    }),
  // The run belongs to another root than the project on the page.
  writingElsewhere: () => drawn({ project: betweenEpisodes, run: { root: "/elsewhere" } }),
  reading: () => drawn({ project: { ...betweenEpisodes, file: { ...file, sample: true } } }),
  held: () =>
    drawn({
      project: { ...lastBoatHome, folder: { writer: false, since: "2026-12-14T21:00:00.000Z" } },
    }),
  // One problem stands alone, and the other names through `about` the file that it belongs with.
  problems: () =>
    drawn({
      project: {
        ...betweenEpisodes,
        problems: [
          { file: "productions/prod_3.json", kind: "production", reason: "" },
          {
            file: "productions/prod_2 2.json",
            kind: "production",
            reason: "",
            about: "productions/prod_2.json",
          },
        ],
      },
    }),
  empty: () => drawn({ project: newShow() }),
  failed: () =>
    drawn({
      project: newShow({}, [draft({ status: "unreadable" })]),
      run: { running: false, failed: "OpenRouter 502: the model is not there just now." },
    }),
  // The lost run is for episode 3, the one that `betweenEpisodes` has still to write, and is
  // marked as the last. Both are needed for the page to tell of it.
  lost: () =>
    drawn({
      project: {
        ...betweenEpisodes,
        spend: {
          ...betweenEpisodes.spend,
          lost: [
            {
              task: "episode",
              provider: "openrouter",
              usd: 0.4127,
              production: undefined,
              episode: 3,
              isLast: true,
            },
          ],
        },
      },
    }),
  // The draft is still streaming but there is no run in the store, as after a reload of the
  // window.
  reloaded: () => drawn({ project: newShow({}, [draft({})]) }),
  script: () => drawn({ project: withShow({ pasted: true, idea: SCRIPT }) }),
  film: () => drawn({ project: film }),
  wide: () => drawn({ project: withShow({ format: "series", targetSec: 300 }) }),
  writingEpisode: () =>
    drawn({ project: betweenEpisodes, run: { step: { what: "episode", n: 3 } }, text: SHOTS }),
  writingStart: () => drawn({ project: newShow(), run: { thinking: true } }),
  writing: () => drawn({ project: newShow(), run: {}, text: WRITTEN }),
  // Thirty rows of the plan, a full cast and a list of places that is still open show how the page
  // copes with a long answer.
  writingLong: () =>
    drawn({
      project: newShow(),
      run: {},
      text: `{"title":"Last Boat Home","plan":[${'{"title":"The mirror"},'.repeat(30)}],"cast":[{"name":"Ines"},{"name":"Tomas"}],"places":[{"name":"The pier"}`,
    }),
  writingScript: () =>
    drawn({ project: newShow({ pasted: true, idea: SCRIPT }), run: {}, text: WRITTEN }),
});
