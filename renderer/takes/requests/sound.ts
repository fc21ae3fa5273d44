import { ELEVEN_STS_MODEL } from "../../../shared/catalog/entries.ts";
import { soundIn, VOICE_DESCRIPTIONS } from "../../../shared/catalog/voices.ts";
import { cueOf } from "../../../shared/cut/cues.ts";
import type {
  CharacterVoice,
  Production,
  Shot,
  Show,
  SpokenLine,
  Take,
  TakeLinks,
} from "../../../shared/records.ts";
import { lineText, readFingerprint } from "../../../shared/shots/freshness.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { own } from "../../../shared/values.ts";
import { wholeWords, wordsOf } from "../../../shared/words.ts";
import { type RequestContext, showModel, withEpisodeCrew } from "./models.ts";
import { inRow, languageName, sentence, shotOf, speakerAmong, unended } from "./pieces.ts";

/** What is heard: the lines, read by their characters' voices, and the music. */

/* Voices */

export function voiceDescription(
  voice: CharacterVoice | undefined,
  language: string,
): string | undefined {
  const heard = voice && own(VOICE_DESCRIPTIONS, voice.voiceId.toLowerCase());
  if (!heard) return undefined;
  const { who, age } = heard;
  return `${age === "older" ? "an" : "a"} ${age} ${who}'s ${soundIn(language, heard)} voice`;
}

/** Whether the prompt of a clip that speaks describes another voice. One in words that we don't know tells nothing. */
export function asksForOtherVoice(
  prompt: string,
  voice: CharacterVoice,
  language: string,
): boolean {
  const asksFor = (voiceId: string): boolean => {
    const described = voiceDescription({ ...voice, voiceId }, language);
    // Somebody's look or a line may describe a voice, too: not behind the language.
    return Boolean(described && prompt.includes(`${languageName(language)}, in ${described}`));
  };
  return !asksFor(voice.voiceId) && Object.keys(VOICE_DESCRIPTIONS).some(asksFor);
}

/* Lines */

const MOST_DELIVERY_WORDS = 6;
/** These tell what somebody does or says next, not how the line sounds. */
const NO_DELIVERY = new RegExp(wholeWords("then|answers?|replies|says"), "iu");

/** The delivery in a few words, where it is told in a few words. */
export function shortDelivery(delivery: string): string | undefined {
  const [short = ""] = delivery.split(/[:;]/, 1);
  const words = wordsOf(short);
  const isShort = words.length > 0 && words.length <= MOST_DELIVERY_WORDS;
  return isShort && !NO_DELIVERY.test(short) ? short.trim() : undefined;
}

/** How a line is said, as a clip's model is told. */
export function deliveryWords(line: SpokenLine | undefined): string[] {
  const delivery = unended(line?.delivery ?? "");
  return delivery ? [shortDelivery(delivery) ?? delivery] : [];
}

const lineLinks = (production: Production, shot: Shot, role: "read" | "revoice"): TakeLinks => ({
  productionId: production.id,
  shotId: shot.id,
  ...(shot.line?.characterId && { characterId: shot.line.characterId }),
  role,
});

const voiceParams = ({ voiceId, name }: CharacterVoice) => ({ voiceId, voiceName: name });

const readModelOf = ({ show }: RequestContext, { model, provider }: CharacterVoice): string =>
  model || (provider === "elevenlabs" ? "elevenlabs:eleven_v4" : showModel(show, "voice"));

/** The shot's line, read aloud. None where nobody speaks or the speaker has no voice. */
export function readRequest(
  context: RequestContext,
  production: Production,
  shotId: string,
): TakeRequest | undefined {
  const episode = withEpisodeCrew(context, production);
  const shot = shotOf(production, shotId);
  const speaker = speakerAmong(shot, episode.characters);
  const voice = speaker?.voice;
  if (!voice || !lineText(shot) || !shot.line) return undefined;
  const modelKey = readModelOf(episode, voice);
  const { text, delivery = "" } = shot.line;
  const tag = /eleven/iu.test(modelKey) && shortDelivery(delivery);
  return {
    kind: "voice",
    modelKey,
    prompt: tag ? `[${tag}] ${text}` : text,
    presets: {},
    params: voiceParams(voice),
    references: [],
    links: lineLinks(production, shot, "read"),
    madeOf: readFingerprint(shot, speaker),
  };
}

/** The speech of a finished clip in its character's own voice. */
export function revoiceRequest(
  context: RequestContext,
  production: Production,
  shotId: string,
  clip: Take,
): TakeRequest {
  const shot = shotOf(production, shotId);
  const speaker = speakerAmong(shot, context.characters);
  const voice = speaker?.voice;
  const landed = clip.kind === "video" && clip.status === "succeeded" ? clip.output : undefined;
  if (!shot.line || !voice || !landed) {
    throw new Error("Re-voicing needs a line, a voice and a finished clip.");
  }
  const { durationSec } = clip.params;
  return {
    kind: "voice",
    modelKey: ELEVEN_STS_MODEL.key,
    prompt: shot.line.text,
    presets: {},
    params: { ...voiceParams(voice), ...(durationSec !== undefined && { durationSec }) },
    references: [{ path: landed.path, role: "reference" }],
    links: lineLinks(production, shot, "revoice"),
    madeOf: readFingerprint(shot, speaker),
  };
}

/* Music */

function cuesWords({ format }: Show, { sequences }: Production): string {
  const cues = sequences.flatMap(({ title, music }) => {
    const cue = cueOf(music);
    return cue ? [`« ${title} »: ${sentence(cue)}`] : [];
  });
  if (cues.length === 0) {
    const mood = format === "vertical" ? "the episode's tension" : "the story's own";
    return `Mood: ${mood}, under dialogue.`;
  }
  const scenes = cues.length === 1 ? "one scene" : `${cues.length} scenes`;
  return `It plays under ${scenes}, as its plan spots it — ${cues.join(" ")}`;
}

export function musicRequest(context: RequestContext, production: Production): TakeRequest {
  const { show } = withEpisodeCrew(context, production);
  const logline = production.logline || show.logline;
  return {
    kind: "music",
    modelKey: showModel(show, "music"),
    prompt: inRow(
      `Purely instrumental underscore for an episode of « ${show.title} »: ${sentence(logline)}`,
      cuesWords(show, production),
      "Sparse and steady so lines stay clear over it, loopable.",
      "Instruments only: no human voice of any kind — no singing, humming, choir, whisper, speech or spoken word.",
    ),
    presets: {},
    params: {},
    references: [],
    links: { productionId: production.id, role: "music" },
  };
}
