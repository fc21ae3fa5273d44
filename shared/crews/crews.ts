import { DEFAULT_TEXT_MODEL } from "../catalog/entries.ts";
import type { CrewGroup } from "../intents.ts";
import type { Crew, CrewModels, CrewRole, FormatId } from "../records.ts";
import { own } from "../values.ts";
import {
  AI_FESTIVAL_CRAFT,
  BEDTIME_CRAFT,
  COMEDY_CRAFT,
  SERIES_CRAFT,
  VERTICAL_CRAFT,
} from "./texts.ts";

/** The crews that ship with the desk, and what stands in where a show names no model. */

export const CREW_ROLES: readonly CrewRole[] = [
  "text",
  "image",
  "references",
  "video",
  "lines",
  "wides",
];

/** The fields that travel together as a crew's writing. */
export const CREW_CRAFT = [
  "rules",
  "structure",
  "camera",
  "averageShotSec",
  "shotLengths",
  "keyLines",
  "music",
] as const satisfies readonly (keyof Crew)[];

/** The groups in which crews are compared and merged. */
export const CREW_GROUPS: readonly CrewGroup[] = [...CREW_ROLES, "sound", "writing"];

/**
 * From this schema on a crew's craft is in force whatever the format, pictures wait for the originality check,
 * and the copy can be updated, adjusted and replaced.
 */
export const CREW_SCHEMA = 2;

export const DEFAULT_MODELS = {
  text: DEFAULT_TEXT_MODEL,
  image: "openrouter:bytedance-seed/seedream-5-0-lite",
  video: "openrouter:google/veo-3.1-lite",
  voice: "openrouter:elevenlabs/eleven-v4",
  music: "openrouter:google/lyria-3-pro-preview",
};
export const DEFAULT_RESOLUTION = "720p";

/** Watches an episode's frames and checks a show's design for originality. */
export const WATCH_MODEL = "openrouter:google/gemini-4-argon";

const SUNBURST = "openrouter:openai/gpt-image-2.5-sunburst";
const NANO_BANANA = "openrouter:google/gemini-nano-banana-2.1";
const HAILUO = "openrouter:minimax/hailuo-3";
const WAN = "openrouter:alibaba/wan-3.0";
const HEYGEN = "openrouter:heygen/heygen-video-1";

const firstRelease = (
  id: string,
  models: Omit<CrewModels, "text">,
  craft: Partial<Crew>,
  starts: NonNullable<Crew["starts"]>,
): Crew => ({
  id,
  version: 1,
  schema: 2,
  models: { text: "openrouter:anthropic/claude-opus-5.5", ...models },
  sound: true,
  rules: [],
  ...craft,
  starts,
});

const FILM_MODELS = { image: SUNBURST, video: HAILUO, wides: WAN };

/** The crews that each format offers, the default first. */
export const FORMAT_CREWS: Readonly<Record<FormatId, readonly [Crew, ...Crew[]]>> = {
  vertical: [
    firstRelease("studio", { image: SUNBURST, video: HAILUO }, VERTICAL_CRAFT, {
      resolution: "1080p",
    }),
    firstRelease(
      "express",
      { image: NANO_BANANA, references: SUNBURST, video: WAN },
      VERTICAL_CRAFT,
      { resolution: "720p" },
    ),
  ],
  series: [
    firstRelease(
      "prime-time",
      { image: SUNBURST, video: HEYGEN, lines: HAILUO, wides: WAN },
      SERIES_CRAFT,
      { resolution: "1080p" },
    ),
    firstRelease(
      "webisode",
      { image: NANO_BANANA, references: SUNBURST, video: HEYGEN, lines: HAILUO },
      SERIES_CRAFT,
      { resolution: "720p" },
    ),
  ],
  film: [
    firstRelease("festival", FILM_MODELS, {}, { targetSec: 120, resolution: "1080p" }),
    firstRelease("comedy", FILM_MODELS, COMEDY_CRAFT, { targetSec: 90, resolution: "1080p" }),
    firstRelease("ai-festival", FILM_MODELS, AI_FESTIVAL_CRAFT, {
      targetSec: 180,
      style: "photoreal",
      resolution: "1080p",
    }),
    firstRelease("bedtime", { image: SUNBURST, video: WAN }, BEDTIME_CRAFT, {
      targetSec: 180,
      style: "animation3d",
    }),
  ],
};

export const CREWS: readonly Crew[] = Object.values(FORMAT_CREWS).flat();

/** The releases of each crew, oldest first. */
export type CrewReleases = Readonly<Record<string, readonly Crew[]>>;

export const CREW_RELEASES: CrewReleases = Object.fromEntries(
  CREWS.map((crew) => [crew.id, [crew]]),
);

export const releasesOf = (releases: CrewReleases, id: string): readonly Crew[] | undefined =>
  own(releases, id);
