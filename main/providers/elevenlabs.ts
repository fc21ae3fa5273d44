import { ELEVEN_STS_MODEL } from "../../shared/catalog/entries.ts";
import { elevenSuccessor } from "../../shared/catalog/voices.ts";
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
  failure instanceof Refusal && failure.reason === "noPermission";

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

/**
 * Finds the ids of a voice by its name, each for where the service does not know the one before: an account may still list
 * a voice that has ended. Each account's voices are read once.
 */
export function voiceResolver(): (ctx: ProviderContext, name: string) => Promise<string[]> {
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
    const unlisted = elevenSuccessor(name)?.id ?? (UNLISTED_ID.test(asked) ? asked : undefined);
    const voices = await voicesOf(ctx).catch((failure: unknown): Voice[] => {
      if (unlisted !== undefined && lacksPermission(failure)) return [];
      throw failure;
    });
    const voice =
      voices.find((each) => each.name === name) ??
      voices.find((each) => shortName(each) === name) ??
      voices.find(({ id }) => id === asked);
    const ids = new Set([voice?.id, unlisted].filter((id) => id !== undefined));
    if (ids.size === 0) {
      const message = `ElevenLabs: the account has no voice named ${asked}.`;
      throw new Refusal(message, undefined, { reason: "noVoice" });
    }
    return [...ids];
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

/** In the first of the voices that the service knows: it does nothing for one that it does not. */
async function inVoice(ctx: ProviderContext, ids: readonly string[], audio: Media): Promise<Made> {
  const [voiceId = "", ...others] = ids;
  try {
    return await speechToSpeech(ctx, { voiceId, audio });
  } catch (failure) {
    const isUnknown = failure instanceof Refusal && failure.reason === "noVoice";
    if (!isUnknown || others.length === 0) throw failure;
    return inVoice(ctx, others, audio);
  }
}

/** With a memory of the accounts' voices of its own. */
export function createElevenLabs(): MediaAdapter {
  const idsOf = voiceResolver();
  return {
    id: "elevenlabs",
    pollEveryMs: 8000,
    sendsAtOnce: 2,
    refusals: "not-billed",
    speech: speak,
    revoice: async (ctx, { voice, audio }) => inVoice(ctx, await idsOf(ctx, voice), audio),
  };
}
