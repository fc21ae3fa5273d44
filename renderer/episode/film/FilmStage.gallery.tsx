/*
 * Sets up the film step in the states that are drawn in the gallery and driven by the tests. Each
 * drawing mounts the whole app on a desk with canned answers, opens prod_3 and goes to the film
 * tab. The shows are all derived from one fixture by copying, so that no drawing changes what
 * another one starts from.
 */
import { useEffect } from "react";
import { providerSpec } from "../../../shared/catalog/providers.ts";
import type { ProviderInfo } from "../../../shared/connections.ts";
import type { ProjectView } from "../../../shared/folder.ts";
import type { Production, Shot, Show, Take } from "../../../shared/records.ts";
import { spendOf } from "../../../shared/takes/spend.ts";
import { App } from "../../app/App.tsx";
import { Desk } from "../../gallery/Desk.tsx";
import { drawings } from "../../gallery/drawings.ts";
import { lastBoatHome, NOW } from "../../takes/lastBoatHome/show.fixture.ts";
import { catalog } from "../../takes/takes.fixture.ts";
import { stepTabId } from "../StepTabs.tsx";
import { episodeKey } from "../state/episodeStore.ts";
import { selectedShots } from "../state/selection.ts";

const openrouter: ProviderInfo = {
  ...providerSpec("openrouter"),
  connected: true,
  checkedAt: NOW,
  account: [{ key: "spendable", usd: 18.42, bound: "balance", complete: true }],
};

/** Opens the third episode at its film. */
function Film({
  view = lastBoatHome,
  shot,
  readSec = 2.4,
  others = [],
}: {
  view?: ProjectView;
  shot?: string;
  /** How long every read is. */
  readSec?: number;
  /** Connected beside OpenRouter. */
  others?: ProviderInfo[];
}) {
  // Written while rendering and not in an effect, so that it is there before App renders below.
  sessionStorage.setItem("mivo.show.episode", JSON.stringify({ root: view.root, id: "prod_3" }));
  if (shot) selectedShots.set(episodeKey(view, "prod_3"), shot);
  // Has to wait for an effect, since the tab is in the document only after App's first commit.
  useEffect(() => document.getElementById(stepTabId("film"))?.click(), []);
  return (
    <Desk
      boot={{ project: view, catalog, providers: [openrouter, ...others] }}
      answers={{ measure: (paths) => Object.fromEntries(paths.map((path) => [path, readSec])) }}
    >
      <App />
    </Desk>
  );
}

/** The third episode with other shots, and without the takes that fail the test. */
function thirdWith(
  change: (shot: Shot) => Shot,
  keeps: (take: Take) => boolean = () => true,
  brief: Partial<Production["brief"]> = {},
): ProjectView {
  // The test runs over the takes of the whole show, not just those of this episode.
  const generations = lastBoatHome.generations.filter(keeps);
  // The other productions are passed on as they are. In prod_3 the change reaches the shots of
  // every scene, and the brief is laid over the old one: { budgetUsd: 1 } replaces the ceiling and
  // leaves the rest.
  const productions = lastBoatHome.productions.map((one) =>
    one.id === "prod_3"
      ? {
          ...one,
          brief: { ...one.brief, ...brief },
          sequences: one.sequences.map((scene) => ({ ...scene, shots: scene.shots.map(change) })),
        }
      : one,
  );
  // The spend is added up again from the takes that were kept, so that it can't count one that was
  // dropped.
  return { ...lastBoatHome, productions, generations, spend: spendOf(generations) };
}

/**
 * Any video that is linked to the episode counts, also one that failed or is not chosen.
 */
const isClip = ({ kind, links }: Take): boolean =>
  kind === "video" && links?.productionId === "prod_3";

/** Drawn and read, with no clip yet. */
const unfilmed = thirdWith(
  ({ selectedTake: _, ...shot }) => shot,
  (take) => !isClip(take),
);

/** The first shot is filmed and the others are held, and the episode has cost more than it may. */
const ceilingReached = thirdWith(
  (shot) => (shot.id === "shot_3x1" ? shot : { ...shot, still: true }),
  ({ output }) => output !== undefined,
  { budgetUsd: 1 },
);

const wide: ProjectView = {
  ...lastBoatHome,
  file: { ...lastBoatHome.file, show: { ...(lastBoatHome.file.show as Show), format: "series" } },
};

/** With another word in its style note, so that the board calls every picture out of date. */
const restyled: ProjectView = {
  ...lastBoatHome,
  file: {
    ...lastBoatHome.file,
    show: { ...(lastBoatHome.file.show as Show), styleNote: "Fog." },
  },
};

export default drawings(import.meta.url, {
  film: () => <Film shot="shot_3x7" />,
  first: () => <Film view={unfilmed} />,
  filmed: () => <Film shot="shot_3x1" />,
  ceilingReached: () => <Film view={ceilingReached} shot="shot_3x1" />,
  outOfDate: () => <Film shot="shot_3x2" />,
  restyled: () => <Film view={restyled} shot="shot_3x2" />,
  // A read of 6.96 s against a shot of 5 s, so the line does not fit and is said to run 7 s.
  longLine: () => <Film shot="shot_3x7" readSec={6.96} />,
  revoiced: () => (
    <Film
      shot="shot_3x2"
      others={[{ ...providerSpec("elevenlabs"), connected: true, checkedAt: NOW }]}
    />
  ),
  failed: () => <Film shot="shot_3x5" />,
  lost: () => <Film shot="shot_3x6" />,
  wide: () => <Film view={wide} shot="shot_3x7" />,
  wideOutOfDate: () => <Film view={wide} shot="shot_3x2" />,
  sample: () => (
    <Film
      view={{ ...lastBoatHome, file: { ...lastBoatHome.file, sample: true } }}
      shot="shot_3x1"
    />
  ),
  // Without pictures there is nothing to film from, and the step shows its empty stage.
  empty: () => (
    <Film
      view={thirdWith(
        ({ picture: _, selectedTake: __, ...shot }) => shot,
        (take) => !isClip(take),
      )}
    />
  ),
});
