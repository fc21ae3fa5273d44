/*
 * Sets up three drawings of the welcome screen from made-up samples and recent folders. Each
 * mounts the whole app in a Desk, and they differ in the answers the Desk is given: samples and
 * folders, samples alone in reverse order, or none.
 */
import type { RecentFolder } from "../../shared/bridge.ts";
import type { SampleShow } from "../../shared/show/sampleShow.ts";
import { App } from "../app/App.tsx";
import { Desk } from "../gallery/Desk.tsx";
import { drawings } from "../gallery/drawings.ts";
import { catalog } from "../takes/takes.fixture.ts";

/**
 * The number also names the cut, so episode 2 is media/cuts/2.mp4. Both samples use that path, and
 * their ids keep the addresses apart.
 */
const episode = (n: number, title: string, costUsd: number) => ({
  n,
  title,
  costUsd,
  seconds: 74,
  cut: `media/cuts/${n}.mp4`,
});

/**
 * The first one is large when the screen opens. A total is the sum of its episodes: 7.4 + 7 + 7.3
 * = 21.7, and 17 + 17.1 = 34.1.
 */
const samples: SampleShow[] = [
  {
    id: "night-shift",
    title: "The Night Shift",
    format: "vertical",
    logline: "A nurse gets texts from a patient who died last year.",
    poster: "media/cabin-night.png",
    episodes: [
      episode(1, "Bed nine", 7.4),
      episode(2, "Read 03:12", 7),
      episode(3, "Visiting hours", 7.3),
    ],
    totalUsd: 21.7,
  },
  {
    id: "open-late",
    title: "Open Late",
    format: "series",
    logline: "Three raccoons run a late-night diner.",
    poster: "media/mirror-dusk.png",
    episodes: [episode(1, "The regular", 17), episode(2, "The inspector", 17.1)],
    totalUsd: 34.1,
  },
];

const recent = (name: string, tagline: string, openedAt: string): RecentFolder => ({
  root: `/Users/ana/Movies/Mivo/${name}`,
  name,
  tagline,
  openedAt,
});

/**
 * The welcome test counts these three among the buttons that wait, so another folder here changes
 * its number.
 */
const folders = [
  recent(
    "Last Boat Home",
    "Ines sells the tickets for the last ferry of the night. One passenger boards every evening and never steps off.",
    "2026-12-14T21:29:00.000Z",
  ),
  recent(
    "The Understudy",
    "She knows every line of the play. Tonight the leading lady does not come back from the interval.",
    "2026-12-14T18:20:00.000Z",
  ),
  recent(
    "Salt",
    "Two sisters inherit a restaurant, and the recipe that closed it.",
    "2026-11-19T18:20:00.000Z",
  ),
];

export default drawings(import.meta.url, {
  full: () => (
    <Desk boot={{ catalog }} answers={{ samples: () => samples, recentProjects: () => folders }}>
      <App />
    </Desk>
  ),
  // Reversed in a copy, so "Open Late" comes first and large here, while the full drawing keeps
  // its order.
  wideSample: () => (
    <Desk answers={{ samples: () => samples.toReversed() }}>
      <App />
    </Desk>
  ),
  first: () => (
    <Desk>
      <App />
    </Desk>
  ),
});
