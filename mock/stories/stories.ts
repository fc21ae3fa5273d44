import type { FilmDesign, FormatId, PlanBeat } from "../../shared/records.ts";
import lastBoatHome from "./last-boat-home.json" with { type: "json" };
import keepersHours from "./the-keepers-hours.json" with { type: "json" };

/**
 * The stories that the stand-in tells: "Last Boat Home" as a vertical drama, "The Keeper's Hours" as a series and as
 * a film.
 */

interface Line {
  who: string;
  text: string;
  delivery: string;
  offScreen?: boolean;
  /** Said on the speaker's face. */
  onCamera?: boolean;
  through?: string;
}

/** What a still shows, as a shot tells it. */
interface Still {
  size: string;
  characters: string[];
  place: string;
  description: string;
  camera: string;
  sound: string;
}

export interface Shot extends Still {
  /** The still that shows it. */
  still: string;
  seconds: number;
  line?: Line;
  /** The story is told without it, too. */
  canGo?: boolean;
}

/** A still with what is said over it, and what it shows where that differs. */
export interface Said extends Partial<Still> {
  still: string;
  line: Line;
}

/** An episode that is not written out has its first shot, its last one, and some of its lines. */
interface Beat extends PlanBeat {
  opens?: Said;
  closes?: Said;
  says?: Said[];
}

interface Episode {
  n: number;
  title: string;
  logline: string;
  /** Which part of the usual, counted from 1, makes it longer, and behind which of its shots. */
  longer: { after: number; from: number; to: number };
  shots: Shot[];
}

interface Season {
  logline: string;
  plan: Beat[];
  episodes: Episode[];
  /** After each written episode. */
  storySoFar: string[];
}

interface Film {
  logline: string;
  design: Required<FilmDesign>;
  plan: PlanBeat[];
  fourScenes: PlanBeat[];
  scenes: { axis: string; mayDivideAfter: number; shots: Shot[] }[];
}

export interface Story {
  title: string;
  look: { still: string };
  cast: {
    name: string;
    role: string;
    look: string;
    personality: string;
    voiceHint: string;
    portrait: string;
    body: string;
  }[];
  places: { name: string; look: string; still: string }[];
  /** Every still of the story. */
  pictures: Readonly<Record<string, Still>>;
  season: Season;
  /** What happens every day. It fills the episodes that are not written out, with other lines each time. */
  usual: (Omit<Shot, "line"> & { lines?: Line[] })[];
  /** What a note makes of the first episode, and of the shot that says this line. */
  rewrites: { episode?: { shots: Shot[] }; shot: { line: string; shots: Shot[] } };
  /** What a watch finds in the n-th shot, where it has these words. */
  watch: { n: number; words: string; drift: string };
  originality: { picture: string; finding: { close: boolean; like: string; change: string } };
}

const drama: Story = { ...lastBoatHome, season: lastBoatHome, usual: lastBoatHome.crossing };
const keepers: Story & { film: Film } = {
  ...keepersHours,
  season: keepersHours.series,
  usual: keepersHours.day,
};

export const STORIES: readonly Story[] = [drama, keepers];
export const FILM = keepers.film;

export const storyOf = (format: FormatId): Story => (format === "vertical" ? drama : keepers);
