/*
 * Draws the whole app opened on the script of one episode, in five variants, and exports the
 * project views that the tests start from. script writes the episode to open and the shot in hand
 * into shared state before it returns the app, so that the app finds them on its first render.
 */
import { providerSpec } from "../../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../../shared/connections.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { Show } from "../../../shared/records.ts";
import { App } from "../../app/App.tsx";
import type { Answers } from "../../app/bridge.fixture.ts";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatFilm } from "../../takes/lastBoatHome/film.fixture.ts";
import { lastBoatHome, NOW } from "../../takes/lastBoatHome/show.fixture.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import { episodeKey } from "../state/episodeStore.ts";
import { selectedShots } from "../state/selection.ts";

const openrouter: ProviderInfo = { ...providerSpec("openrouter"), connected: true, checkedAt: NOW };

/** With its plan to accept, an episode opens on its script. */
const { planAcceptedAt: _, ...show } = lastBoatHome.file.show as Show;
/**
 * Only planAcceptedAt is taken out of the show; the rest is shared with lastBoatHome, so it must
 * not be changed in place.
 */
export const toAccept: ProjectView = { ...lastBoatHome, file: { ...lastBoatHome.file, show } };

const answers: Partial<Answers> = {
  // A fixed quote, which the stage's tests rely on: 0.0062 appears there as "up to $0.01", and the
  // sum and its basis are handed back when a rewrite is asked for.
  quoteWrite: () => ({
    usd: 0.0062,
    basis: "openrouter:anthropic/claude-sonnet-5.5·crew",
    model: "openrouter:anthropic/claude-sonnet-5.5",
    modelLabel: "Claude Sonnet 5.5",
  }),
};

const script = (view: ProjectView, inHand?: string) => () => {
  sessionStorage.setItem("mivo.show.episode", JSON.stringify({ root: view.root, id: "prod_3" }));
  // Without inHand this writes undefined, so a shot chosen earlier for the same episode doesn't
  // stay selected.
  selectedShots.set(episodeKey(view, "prod_3"), inHand);
  return (
    <Desk boot={{ project: view, catalog, providers: [openrouter] }} answers={answers}>
      <App />
    </Desk>
  );
};

/** Nobody is in it, and it is set nowhere. */
export const shotless: ProjectView = {
  ...toAccept,
  file: { ...lastBoatHome.file, show: { ...show, places: [] } },
  characters: [],
  productions: toAccept.productions.map((one) => ({ ...one, sequences: [] })),
};

/**
 * The film variants take shots in hand from their own project, and the sample differs from the
 * film only in its sample flag.
 */
export default drawings(import.meta.url, {
  vertical: script(toAccept),
  inHand: script(toAccept, "shot_3x4"),
  film: script(lastBoatFilm, "shot_3x5"),
  sample: script({ ...lastBoatFilm, file: { ...lastBoatFilm.file, sample: true } }, "shot_3x1"),
  empty: script(shotless),
});
