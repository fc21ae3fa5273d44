import { ELEVEN_STS_MODEL } from "../../shared/catalog/entries.ts";
import { own } from "../../shared/values.ts";
import type { Made, Media, MediaAdapter, ProviderContext, SpeechAsk } from "./contracts.ts";
import { Refusal, sparingKey } from "./failures.ts";
import { type Fields, num, objects, text } from "./fields.ts";
import { audioBytes, getBeforeSending, getJson, paidMedia, type RequestHeaders } from "./http.ts";
import { httpClient } from "./transport.ts";

/** ElevenLabs: lines spoken, and recordings given another voice. It reports no costs. */

const ELEVENLABS = "ElevenLabs";

const ACCOUNT_MS = 10_000;

const keyHeader = (key: string): RequestHeaders => ({ "xi-api-key": key });

export interface Subscription {
  tier?: string | undefined;
  /** Characters. */
  used?: number | undefined;
  limit?: number | undefined;
}

/** A key may be made for some things alone: one that lacks a permission still works. */
const lacksPermission = (failure: unknown): boolean =>
  failure instanceof Refusal && failure.message.includes("missing_permissions");

/** An account whose characters are used up is refused with the status of a wrong key. */
const isUsedUp = ({ message }: Refusal): boolean => message.includes("quota_exceeded");

const permitted = <T>(answer: Promise<T>): Promise<T> =>
  sparingKey(answer, (refusal) => lacksPermission(refusal) || isUsedUp(refusal));

/** Empty for a key that works and may not read its account. */
export async function subscription({ key, base }: ProviderContext): Promise<Subscription> {
  const url = `${base}/v1/user/subscription`;
  let plan: Fields;
  try {
    plan = await getJson(url, keyHeader(key), ELEVENLABS, ACCOUNT_MS);
  } catch (failure) {
    if (lacksPermission(failure)) return {};
    throw failure;
  }
  return {
    tier: text(plan.tier),
    used: num(plan.character_count),
    limit: num(plan.character_limit),
  };
}

/* Voices */

/** Every account can use these, whether it lists them or not. */
const PREMADE_VOICES: Readonly<Record<string, string>> = {
  roger: "CwhRBWXzGAHq8TQ4Fs17",
  sarah: "EXAVITQu4vr4xnSDxMaL",
  laura: "FGY2WhTYpPnrIDTdsKH5",
  charlie: "IKne3meq5aSn9XLyUdCD",
  george: "JBFqnCBsd6RMkjVDRZzb",
  callum: "N2lVS1w4EtoT3dr4eOWO",
  river: "SAz9YHcvj6GT2YYXdXww",
  harry: "SOYHLrjzK2X1ezoPC6cr",
  liam: "TX3LPaxmHKxFdv7VOQHJ",
  alice: "Xb7hH8MSUJpSbSDYk0k2",
  matilda: "XrExE9yKIg1WjnnlVkGX",
  will: "bIHbv24MWmeRgasZH58o",
  jessica: "cgSgspJ2msm6clMCkdW9",
  eric: "cjVigY5qzO86Huf0OWal",
  bella: "hpp4J3VqNfWAUOO0d1Us",
  chris: "iP95p4xoKVk53GoZ742B",
  brian: "nPczCjzI2devNBz1zQrb",
  daniel: "onwK4e9ZLuTAKqWW03F9",
  lily: "pFZP5JQG7iQjIQuC4Bku",
  adam: "pNInz6obpgDQGcFmaJgB",
  bill: "pqHfZKP75CvOlQylNhV4",
};

interface Voice {
  id: string;
  name: string;
}

async function readVoices({ key, base }: ProviderContext): Promise<Voice[]> {
  const url = `${base}/v1/voices`;
  const answer = await permitted(getBeforeSending(url, keyHeader(key), ELEVENLABS));
  return objects(answer.voices).flatMap((voice) => {
    const id = text(voice.voice_id);
    return id === undefined ? [] : [{ id, name: text(voice.name)?.toLowerCase() ?? "" }];
  });
}

/** Voices are listed as "Roger - laid-back": the show knows them by the first part. */
function shortName({ name }: Voice): string {
  const [first = ""] = name.split(" - ");
  return first.trim();
}

/** An id, which no name looks like: the service serves voices that the account does not list. */
const UNLISTED_ID = /^(?=.*\d)[A-Za-z0-9]{20}$/;

/** Finds the id of a voice by its name. Each account's voices are read once. */
export function voiceResolver(): (ctx: ProviderContext, name: string) => Promise<string> {
  const accounts = new Map<string, Promise<Voice[]>>();

  function voicesOf(ctx: ProviderContext): Promise<Voice[]> {
    const account = `${ctx.base} ${ctx.key}`;
    const known = accounts.get(account);
    if (known) return known;
    const reading = readVoices(ctx);
    accounts.set(account, reading);
    reading.catch(() => accounts.delete(account));
    return reading;
  }

  return async (ctx, asked) => {
    const name = asked.toLowerCase();
    const unlisted = own(PREMADE_VOICES, name) ?? (UNLISTED_ID.test(asked) ? asked : undefined);
    const voices = await voicesOf(ctx).catch((failure: unknown): Voice[] => {
      if (unlisted !== undefined && lacksPermission(failure)) return [];
      throw failure;
    });
    const voice =
      voices.find((each) => each.name === name) ??
      voices.find((each) => shortName(each) === name) ??
      voices.find(({ id }) => id === asked);
    const id = voice?.id ?? unlisted;
    if (id === undefined) {
      throw new Refusal(`ElevenLabs: the account has no voice named ${asked}.`);
    }
    return id;
  };
}

/* Recordings */

const VOICE_ID = /^[A-Za-z0-9]{8,40}$/;

function addressOf(base: string, kind: "text" | "speech", voiceId: string | undefined): string {
  if (voiceId === undefined || !VOICE_ID.test(voiceId)) throw new Refusal("Invalid voice id.");
  return `${base}/v1/${kind}-to-speech/${voiceId}?output_format=mp3_44100_128`;
}

const headersWith = (key: string): RequestHeaders => ({ ...keyHeader(key), Accept: "audio/mpeg" });

export async function speak(
  { key, base }: ProviderContext,
  { model, text, voiceId }: SpeechAsk,
): Promise<Made> {
  const url = addressOf(base, "text", voiceId);
  const headers = { ...headersWith(key), "Content-Type": "application/json" };
  const body = JSON.stringify({ text, model_id: model.id });
  return permitted(paidMedia(url, headers, body, ELEVENLABS, audioBytes(ELEVENLABS)));
}

export async function speechToSpeech(
  { key, base }: ProviderContext,
  { voiceId, audio }: { voiceId: string; audio: Media },
): Promise<Made> {
  const url = addressOf(base, "speech", voiceId);
  const { FormData } = await httpClient();
  const form = new FormData();
  form.set("audio", new Blob([audio.data], { type: audio.mediaType }), "clip-audio");
  form.set("model_id", ELEVEN_STS_MODEL.id);
  form.set("remove_background_noise", "true");
  return permitted(paidMedia(url, headersWith(key), form, ELEVENLABS, audioBytes(ELEVENLABS)));
}

/** With a memory of the accounts' voices of its own. */
export function createElevenLabs(): MediaAdapter {
  const voiceIdOf = voiceResolver();
  return {
    id: "elevenlabs",
    pollEveryMs: 8000,
    sendsAtOnce: 2,
    refusals: "not-billed",
    speech: speak,
    revoice: async (ctx, { voice, audio }) =>
      speechToSpeech(ctx, { voiceId: await voiceIdOf(ctx, voice), audio }),
  };
}
