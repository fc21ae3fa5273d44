import { spoken } from "../../../shared/shots/reads.ts";
import { inRow, sentence } from "./pieces.ts";

/** How a clip is told to its model. Some families do best in a form of their own. */

/** A line that the model itself speaks, in sync with the mouth. */
export interface SaidLine {
  speaker: string | undefined;
  text: string;
  /** The language, the voice and the delivery: "French, in a young man's energetic American voice, low". */
  manner: string;
}

export interface ClipFacts {
  style: string;
  action: string;
  camera: string;
  /** Everybody in the shot, each with their look. */
  cast: string;
  /** How the place looks, without a stop at the end. */
  place: string;
  line: SaidLine | undefined;
  /** How the speaker is filmed whose line the model does not speak. */
  speaking: string;
  /** The mouth follows a recording. */
  driven: boolean;
  /** The clip ends on a picture of its own. */
  ends: boolean;
  /** Whether the clip comes with sound, and what is heard in it beside the line. */
  sounding: boolean;
  heard: string;
  lettering: boolean;
  seconds: number;
}

const ANY_SOUND = "the natural sound of the place and of every action in it";
const MOUTH =
  "moves naturally with each word, small and precise, never exaggerated on open vowels; the eyes stay off the lens.";
const KEEP_LETTERING = "Any lettering in the frame stays exactly as it is. No other text";

const MUSIC_FREE =
  "No music, no background music, no BGM, no score, no instrumental, no melody, no synth effects, no ambient pad.";

const isSilent = ({ line, driven }: ClipFacts): boolean => !line && !driven;
const soundWords = ({ heard }: ClipFacts): string => `Sound: ${sentence(heard || ANY_SOUND)}`;
const subtitleWords = ({ lettering }: ClipFacts): string =>
  `${lettering ? `${KEEP_LETTERING}, no` : "No"} subtitles, no on-screen text`;
const inLines = (...lines: (string | false | undefined)[]): string =>
  lines.filter(Boolean).join("\n");

/** In each form of a prompt they hold what is to be said. */
const QUOTES = /["“”«»{}]/u;
/** More than a prompt has. One that a stranger wrote may be nothing else. */
const MOST_QUOTES = 1000;

/** Whether the line's words stand in the prompt as what is to be said. Nobody hears a comma, nor a quote among them. */
export function asksToSay(prompt: string, line: string): boolean {
  const said = spoken(line);
  const parts = prompt.split(QUOTES, MOST_QUOTES).map(spoken);
  const told = parts.join("");
  let end = 0;
  const quotes = new Set(parts.map((part) => (end += part.length)));
  return [...quotes].some((at) => quotes.has(at + said.length) && told.startsWith(said, at));
}

/* Any model */

function generalSpeech({ line, speaking }: ClipFacts): string {
  if (!line) return speaking;
  const { speaker = "Narrator", text, manner } = line;
  return `${speaker} says in ${manner}: "${text}" The mouth ${MOUTH}`;
}

function generalSound(facts: ClipFacts): string {
  const { line, sounding, heard } = facts;
  if (!sounding) return "";
  if (line) return heard && `Around the line: ${sentence(heard)}`;
  return `${soundWords(facts)} No one speaks: no voice, no words.`;
}

export function generalPrompt(facts: ClipFacts): string {
  const { style, action, camera, cast, place, ends, lettering } = facts;
  return inRow(
    style,
    sentence(action),
    sentence(camera),
    cast && `Characters: ${cast}.`,
    place && `${place}.`,
    ends
      ? "Natural, subtle motion from the first frame to the last frame; one continuous shot, no cuts."
      : "Natural, subtle motion that continues the first frame; one continuous shot, no cuts.",
    "Faces, hair and clothes stay exactly as in the first frame.",
    generalSpeech(facts),
    generalSound(facts),
    `${lettering ? KEEP_LETTERING : "No text"}, no subtitles, no background music.`,
  );
}

/* Seedance 2.5 */

export const isSeedance25 = (modelKey: string): boolean =>
  /seedance[-@]2[.-]5(?![\d.])/u.test(modelKey);

function seedanceSpeech({ line, speaking }: ClipFacts): string {
  if (!line) return speaking;
  const { speaker = "The speaker", text, manner } = line;
  return `In ${manner}, ${speaker} says: {${text}} Everyone else keeps their mouth naturally closed while ${speaker} speaks; the eyes stay off the lens.`;
}

function seedancePrompt(facts: ClipFacts): string {
  const { style, action, camera, cast, place, ends, sounding } = facts;
  return inLines(
    sounding && "Audio: voices and environmental sounds only. No music of any kind.",
    action,
    cast &&
      `${cast} — keep each character's face, hair, wardrobe and proportions exactly as in the first frame. Normal human eyes, no glowing eyes.`,
    inRow(place && `Scene: ${place}.`, `Look: ${style}`),
    inRow(
      camera && `Camera: ${sentence(camera)}`,
      ends
        ? "One continuous shot from the first frame to the last frame, no cuts."
        : "One continuous shot that continues the first frame, no cuts.",
    ),
    seedanceSpeech(facts),
    sounding &&
      inRow(soundWords(facts), isSilent(facts) && "No one speaks: no voice, no words.", MUSIC_FREE),
    `${subtitleWords(facts)}.`,
  );
}

/* Wan 3.0 */

function wanSpeech(facts: ClipFacts): string {
  const { line, speaking } = facts;
  if (!line) return inRow(speaking, isSilent(facts) && "No dialogue.");
  const { speaker = "The speaker", text, manner } = line;
  return `${speaker} says: "${text}" (In ${manner}). Lip sync: the mouth ${MOUTH}`;
}

function wanPrompt(facts: ClipFacts): string {
  const { style, action, camera, cast, place, sounding, seconds } = facts;
  return inLines(
    "Generate single shot.",
    style,
    inRow(`Shot 1 [0-${seconds}s]`, sentence(camera), action),
    cast && `Characters: ${cast}.`,
    place && `Setting: ${place}.`,
    "Faces, hair and clothes stay exactly as in the first frame.",
    wanSpeech(facts),
    sounding
      ? `${soundWords(facts)} No BGM, generate only ambient and action sounds.`
      : "No music.",
    `${subtitleWords(facts)}, no watermark. No character position changes, no costume changes, no scale drift.`,
  );
}

/** The prompt in the form that the model's family knows best; none for a model without one. */
export function clipPrompt(modelKey: string, facts: ClipFacts): string | undefined {
  if (isSeedance25(modelKey)) return seedancePrompt(facts);
  return modelKey.includes("wan-3.0") ? wanPrompt(facts) : undefined;
}
