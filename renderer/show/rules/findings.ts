/*
 * Looks up which models were measured for a role in a format, and which sentence tells the result.
 * The table is typed by format and role, so leaving one out does not compile, and a finding has to
 * exist as a word key under show:crewAdjust.tested. Callers get one cell of it as a map whose
 * order is that of the rows.
 */
import type { CrewRole, FormatId } from "../../../shared/records.ts";
import type { WordKey } from "../../app/words.ts";

/** The models that Mivo's makers measured for each role of a format, in the order in which menus list them. */

type Tested<Key> = Key extends `show:crewAdjust.tested.${infer Finding}` ? Finding : never;
/** Names the sentence that says how a model did. */
export type Finding = Tested<WordKey>;

const OPUS = "openrouter:anthropic/claude-opus-5.5";
const SONNET = "openrouter:anthropic/claude-sonnet-5.5";
const SUNBURST = "openrouter:openai/gpt-image-2.5-sunburst";
const NANO = "openrouter:google/gemini-nano-banana-2.1";
const SEEDREAM = "openrouter:bytedance-seed/seedream-5-0-lite";
const H3 = "openrouter:minimax/hailuo-3";
const WAN = "openrouter:alibaba/wan-3.0";
const HEYGEN = "openrouter:heygen/heygen-video-1";
const KLING = "openrouter:kwaivgi/kling-v3.0-pro";
const VEO = "openrouter:google/veo-3.1";
const SEEDANCE = "openrouter:bytedance/seedance-2.5";

/**
 * The finding is checked against the word keys, but the model key is any string: a misspelt one
 * compiles and is simply never matched.
 */
type Findings = readonly (readonly [modelKey: string, finding: Finding])[];

/**
 * With satisfies, text and references stay known as present; annotated as Partial they would be
 * optional, and the formats that spread this would lack required roles.
 */
const everywhere = {
  text: [
    [OPUS, "opusBench"],
    [SONNET, "sonnetBench"],
  ],
  references: [[SUNBURST, "sunburstReferences"]],
} as const satisfies Partial<Record<CrewRole, Findings>>;

const FINDINGS: Readonly<Record<FormatId, Readonly<Record<CrewRole, Findings>>>> = {
  vertical: {
    ...everywhere,
    image: [
      [SUNBURST, "sunburstVertical"],
      [NANO, "nanoVertical"],
      [SEEDREAM, "seedreamVertical"],
    ],
    video: [
      [H3, "h3Vertical"],
      [WAN, "wanVertical"],
    ],
    lines: [[H3, "h3LinesVertical"]],
    wides: [[WAN, "wanVertical"]],
  },
  series: {
    ...everywhere,
    image: [
      [SUNBURST, "sunburstSeries"],
      [NANO, "nanoSeries"],
    ],
    video: [
      [HEYGEN, "heygenSeries"],
      [H3, "h3Series"],
      [WAN, "wanSeries"],
    ],
    lines: [[H3, "h3LinesSeries"]],
    wides: [[WAN, "wanWidesSeries"]],
  },
  film: {
    ...everywhere,
    image: [
      [SUNBURST, "sunburstFilm"],
      [NANO, "nanoFilm"],
      [SEEDREAM, "seedreamFilm"],
    ],
    video: [
      [H3, "h3Film"],
      [WAN, "wanFilm"],
      [KLING, "klingFilm"],
      [VEO, "veoFilm"],
      [SEEDANCE, "seedanceFilm"],
    ],
    lines: [[H3, "h3LinesFilm"]],
    wides: [[WAN, "wanWidesFilm"]],
  },
};

/**
 * A model without a finding gives undefined, as KLING does for the video of a vertical. Each call
 * builds a new map, so two results are never the same object.
 */
export const findingsOf = (format: FormatId, role: CrewRole): ReadonlyMap<string, Finding> =>
  new Map(FINDINGS[format][role]);
