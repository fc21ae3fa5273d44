/*
 * Sets up the states of the episode page that can be drawn by name. Each one draws the whole app
 * on a desk, with a variant of one shared project or with other answers. The variants are copies,
 * so no drawing changes the project for the next.
 */
import { providerSpec } from "../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { Production, Show } from "../../shared/records.ts";
import { App } from "../app/App.tsx";
import type { Answers } from "../app/bridge.fixture.ts";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { lastBoatHome, NOW } from "../takes/lastBoatHome/show.fixture.ts";
import { catalog } from "../takes/takes.fixture.ts";

const { file, generations, productions, root } = lastBoatHome;
const show = file.show as Show;

const openrouter: ProviderInfo = {
  ...providerSpec("openrouter"),
  connected: true,
  checkedAt: NOW,
  account: [{ key: "spendable", usd: 18.42, bound: "balance", complete: true }],
};

/**
 * Members are replaced whole, not merged: a new brief has to bring along the rest of the old one,
 * as overCeiling does.
 */
const withThird = (members: Partial<Production>): ProjectView["productions"] =>
  productions.map((one) => (one.id === "prod_3" ? { ...one, ...members } : one));

/**
 * One rule of its own sets this crew apart from the show's, which is what brings up the crew
 * notice.
 */
export const otherCrew: ProjectView = {
  ...lastBoatHome,
  productions: withThird({
    ...(show.crew && { crew: { ...show.crew, rules: ["Nobody runs."] } }),
  }),
};

export function Episode({
  view = lastBoatHome,
  answers,
}: {
  view?: ProjectView;
  answers?: Partial<Answers>;
}) {
  // Written before App is drawn, so that the app starts at this episode.
  sessionStorage.setItem("mivo.show.episode", JSON.stringify({ root, id: "prod_3" }));
  return (
    <Desk boot={{ project: view, catalog, providers: [openrouter] }} {...(answers && { answers })}>
      <App />
    </Desk>
  );
}

/**
 * Taken by its place, while withThird goes by id: prod_3 has to stay first in the list, or its
 * brief would be another episode's.
 */
const [third] = productions;

export default drawings(import.meta.url, {
  episode: () => <Episode />,
  sample: () => <Episode view={{ ...lastBoatHome, file: { ...file, sample: true } }} />,
  noRoom: () => (
    <Episode
      view={{
        ...lastBoatHome,
        generations: generations.map((take) => ({ ...take, provider: "byteplus" })),
        withoutRoom: generations.filter(({ status }) => status === "running").map(({ id }) => id),
      }}
    />
  ),
  overCeiling: () => (
    <Episode
      view={{
        ...lastBoatHome,
        productions: withThird({
          title: "The Name on the Ticket, and Everybody Who Ever Read It Aloud",
          ...(third && { brief: { ...third.brief, budgetUsd: 2 } }),
        }),
      }}
    />
  ),
  otherCrew: () => <Episode view={otherCrew} />,
  rendered: () => (
    <Episode
      answers={{
        // Every path gets the same length. The bar rounds it to 41 s, which a test tells apart
        // from the 42 s shown without a current movie.
        measure: (paths) => Object.fromEntries(paths.map((path) => [path, 41.2])),
        renderCurrent: () => true,
      }}
    />
  ),
});
