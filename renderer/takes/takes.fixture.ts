/*
 * Builds the records that tests of requests and prices start from: a catalog with fixed round
 * prices, and builders for characters, shots, productions, shows and takes. The builders fill in a
 * complete record and lay the caller's members over it, so a test names only what it is about.
 * `context` joins a show, the two characters and the catalog; the production is built apart and
 * handed over beside it. The catalog and the two characters are made once, when the module loads,
 * and shared by the tests that import them.
 */
import { ELEVEN_MODELS, ELEVEN_STS_MODEL } from "../../shared/catalog/entries.ts";
import { mediaModel } from "../../shared/catalog/fixtures.ts";
import type { Catalog, MediaModel } from "../../shared/catalog/types.ts";
import { VOICE_DESCRIPTIONS } from "../../shared/catalog/voices.ts";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { DEFAULT_MODELS } from "../../shared/crews/crews.ts";
import type {
  Character,
  FormatId,
  Production,
  Sequence,
  Shot,
  Show,
  Take,
} from "../../shared/records.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import { type Patch, patched } from "../../shared/values.ts";
import type { FilmContext } from "./requests/models.ts";

/** A small show with its design drawn, and what can be bought for it. */

const picture = (id: string, more: Partial<MediaModel> = {}): MediaModel =>
  mediaModel(
    "image",
    id,
    { kind: "image", perImage: 0.05 },
    { maxReferences: 14, resolutions: ["1K", "2K", "4K"], ...more },
  );

/**
 * Costs the same for every model unless `more` brings its own pricing: 5 s are 0.5 at 720p and 1.0
 * at 1080p.
 */
const clip = (id: string, more: Partial<MediaModel> = {}): MediaModel =>
  mediaModel(
    "video",
    id,
    { kind: "per-second", byResolution: { "720p": 0.1, "1080p": 0.2 } },
    {
      frames: ["first_frame", "last_frame"],
      resolutions: ["720p", "1080p"],
      durations: [3, 4, 5, 6, 8, 10],
      audio: true,
      ...more,
    },
  );

/**
 * Pictures and clips cost the same whichever model is chosen, so a test can work out a total by
 * hand. `typical.test.ts` looks up `alibaba/wan-3.0` by its id to take its price away; under
 * another id that test would change nothing.
 */
export const catalog: Catalog = {
  image: [
    picture("openai/gpt-image-2.5-sunburst", { label: "GPT Image 2.5 Sunburst" }),
    picture("google/gemini-nano-banana-2.1", {
      label: "Nano Banana 2.1",
      resolutions: ["1K", "4K"],
    }),
    picture("bytedance-seed/seedream-5-0-lite", { label: "Seedream 5.0 Lite" }),
    picture("google/gemini-3.1-flash-image", { label: "Gemini 3.1 Flash Image" }),
  ],
  video: [
    clip("minimax/hailuo-3", { label: "Hailuo 3" }),
    clip("alibaba/wan-3.0", { label: "Wan 3.0", audioIn: true }),
    clip("alibaba/wan-3.0-prime", { label: "Wan 3.0 Prime", audioIn: true }),
    clip("bytedance/seedance-2.5", { label: "Seedance 2.5" }),
    clip("heygen/heygen-video-1", { label: "HeyGen Video 1" }),
    clip("google/veo-3.1-lite", { label: "Veo 3.1 Lite" }),
  ],
  voice: [
    ...ELEVEN_MODELS,
    ELEVEN_STS_MODEL,
    mediaModel(
      "voice",
      "elevenlabs/eleven-v4",
      { kind: "voice", perThousandChars: 0.08 },
      { label: "Eleven v4", voices: Object.keys(VOICE_DESCRIPTIONS) },
    ),
  ],
  music: [mediaModel("music", "google/lyria-3-pro-preview", { kind: "music", perClip: 0.08 })],
  text: [],
  fetchedAt: "2026-01-01T00:00:00.000Z",
};

/**
 * `look` and `images` follow from the arguments, not from `members`: a name given in `members`
 * leaves the old one in `look`.
 */
export const character = (
  id: string,
  name: string,
  members: Partial<Character> = {},
): Character => ({
  id,
  name,
  role: "lead",
  look: `${name} in a grey coat.`,
  personality: "dry",
  voice: { provider: "openrouter", voiceId: "george", name: "George", model: DEFAULT_MODELS.voice },
  images: [`media/${id}.png`, `media/${id}-body.png`],
  status: "approved",
  by: "agent",
  tags: [],
  createdAt: "",
  updatedAt: "",
  ...members,
});

/**
 * Has no line, no characters and no picture; a test that needs speech or a cast adds them.
 */
export const shot = (id: string, members: Partial<Shot> = {}): Shot => ({
  id,
  description: "A gull lands on the rail.",
  prompt: "",
  durationSec: 4,
  camera: "Locked.",
  characters: [],
  takes: [],
  status: "planned",
  ...members,
});

/**
 * Puts all shots in one sequence. `scene` is laid over that sequence and `members` over the whole,
 * so `members.sequences` replaces the shots passed first. The brief says "vertical" whatever the
 * format of the show beside it.
 */
export const production = (
  shots: readonly Shot[],
  scene: Partial<Sequence> = {},
  members: Partial<Production> = {},
): Production => ({
  id: "prod_1",
  episode: 1,
  title: "Twelve on",
  logline: "Eleven come off.",
  status: "producing",
  brief: { audience: "", centralPoint: "", format: "vertical", tone: "", lengthSec: 75 },
  scripts: [],
  sequences: [{ id: "seq_1", title: "The pier", summary: "", shots: [...shots], ...scene }],
  notes: [],
  createdAt: "",
  updatedAt: "",
  ...members,
});

/**
 * The same object goes into each call of `show`, so a test should pass its own `places` rather
 * than change this one.
 */
const PIER = { id: "place_1", name: "The pier", look: "Bare planks. ", picture: "media/pier.png" };

/** Also without what every new show has: a member that is given no value is left out. */
export const show = (members: Patch<Show> = {}, format: FormatId = "vertical"): Show =>
  patched<Show>(
    {
      format,
      title: "Last Boat",
      logline: "Twelve go aboard",
      idea: "",
      style: "noir",
      language: "en",
      targetSec: 75,
      plan: [],
      places: [PIER],
      resolution: "720p",
      look: "media/look.png",
      crew: newShowCrew(format),
    },
    members,
  );

export const ines = character("char_ines", "Ines");
export const tomas = character("char_tomas", "Tomas");

/**
 * Calls `show` anew each time, but hands out the shared characters and catalog. A test that needs
 * other prices spreads the catalog into a new one.
 */
export const context = (
  members: Patch<Show> = {},
  generations: readonly Take[] = [],
): FilmContext => ({
  show: show(members),
  characters: [ines, tomas],
  catalog,
  generations,
});

/**
 * The path follows from `id`. An `output` in `members` replaces the whole output, path included.
 */
export const landed = (id: string, members: Partial<Take> = {}): Take =>
  take({ id, output: { path: `media/lab/${id}`, mediaType: "" }, ...members });
