/*
 * Orders speech and music through one paid helper, each with its own reader for the answer. Speech
 * is asked for as mp3, and once more as raw samples if the service refuses with a 400 that names
 * pcm. Music comes as an event stream whose base64 pieces gather in one record, decoded only after
 * the stream has told its end.
 */
import { readablePrice } from "../../../shared/price.ts";
import { readBody, readEvents } from "../body.ts";
import type { Made, MusicAsk, ProviderContext, SpeechAsk } from "../contracts.ts";
import { Refusal, sparingKey, Uncertain } from "../failures.ts";
import { type Fields, fieldsOf, objects, text } from "../fields.ts";
import { audioBytes, noRecording, paidMedia } from "../http.ts";
import { saidIn } from "../scrub.ts";
import type { Response } from "../transport.ts";
import { keyHeaders, OPENROUTER } from "./access.ts";
import { wavOf } from "./pcm.ts";

/** Lines spoken and pieces of music. */

function orderSound(
  { key, base }: ProviderContext,
  path: string,
  payload: Fields,
  accept: string,
  read: (answer: Response) => Promise<Made>,
): Promise<Made> {
  const headers = { ...keyHeaders(key), "Content-Type": "application/json", Accept: accept };
  const body = JSON.stringify(payload);
  return sparingKey(paidMedia(base + path, headers, body, OPENROUTER, read));
}

/* Lines */

export async function speakOpenRouter(
  ctx: ProviderContext,
  { model, text: input, voiceId, voiceName }: SpeechAsk,
): Promise<Made> {
  // `||` lets an empty id fall through to the name. An id of spaces does not, and is refused
  // before anything is sent.
  const voice = voiceId || voiceName;
  if (!voice?.trim()) throw new Refusal("An explicit voice is required.");
  const speak = (response_format: string, accept: string, read: typeof readSpeech) =>
    orderSound(
      ctx,
      "/audio/speech",
      { model: model.id, voice, input, response_format },
      accept,
      read,
    );
  try {
    return await speak("mp3", "audio/mpeg", readSpeech);
  } catch (refusal) {
    // Which models speak in samples alone is told by nothing but this.
    const wantsSamples =
      refusal instanceof Refusal && refusal.status === 400 && /\bpcm\b/i.test(refusal.message);
    // An Uncertain passes straight through here: that order may have been billed, so it must not
    // be repeated.
    if (!wantsSamples) throw refusal;
    return speak("pcm", "audio/pcm", readSamples);
  }
}

const readSpeech = audioBytes(OPENROUTER);

async function readSamples(answer: Response): Promise<Made> {
  const { data } = await readSpeech(answer);
  const type = answer.headers.get("content-type") ?? "";
  // The first bytes overrule the declared type: an answer typed audio/pcm that starts with RIFF or
  // ID3 is already a file, and a WAV header before it would spoil it.
  const hasHeader = /^(RIFF|ID3)/.test(Buffer.from(data.subarray(0, 4)).toString("latin1"));
  const isBare = /^audio\/(pcm|l16)\b/i.test(type) && !hasHeader;
  return { data: isBare ? wavOf(data, type) : data };
}

/* Music */

export function generateMusic(ctx: ProviderContext, { model, prompt }: MusicAsk): Promise<Made> {
  const payload = {
    model: model.id,
    messages: [{ role: "user", content: prompt }],
    modalities: ["text", "audio"],
    audio: { format: "mp3" },
    stream: true,
  };
  return orderSound(ctx, "/chat/completions", payload, "text/event-stream", readMusic);
}

const CUT_OFF = "OpenRouter: the music stream was cut off.";
const BASE64 = /^[A-Za-z0-9+/]*={0,2}$/;

interface HeardMusic {
  base64: string;
  /** The service said that this was all. */
  whole: boolean;
  costUsd?: number | undefined;
}

function hear(chunk: Fields, heard: HeardMusic): void {
  if (chunk.error) throw new Uncertain(CUT_OFF, heard.costUsd, { said: saidIn(chunk) });
  const [choice = {}] = objects(chunk.choices);
  heard.base64 += text(fieldsOf(fieldsOf(choice.delta).audio).data) ?? "";
  heard.costUsd = readablePrice(fieldsOf(chunk.usage).cost) ?? heard.costUsd;
  // Reading goes on after this, since the cost may come in a later event.
  if (choice.finish_reason === "stop") heard.whole = true;
}

async function readMusic(answer: Response): Promise<Made> {
  const { body, headers } = answer;
  // A JSON answer is no stream, even with status 200, so it is read whole for what it says.
  if (headers.get("content-type")?.includes("json")) {
    throw noRecording(OPENROUTER, await readBody(answer));
  }
  if (!body) throw new Uncertain("OpenRouter returned no music stream.");
  const heard: HeardMusic = { base64: "", whole: false };
  try {
    for await (const data of readEvents(body, { last: true })) {
      if (data === "[DONE]") {
        heard.whole = true;
        break;
      }
      const chunk = fieldsOf(JSON.parse(data));
      // Once the end was told, a late error must not reach `hear`, which would throw the finished
      // music away.
      if (chunk.error && heard.whole) break;
      hear(chunk, heard);
    }
  } catch (cause) {
    if (cause instanceof Uncertain) throw cause;
    // Nothing is missing from music whose end was told.
    if (!heard.whole) throw new Uncertain(CUT_OFF, heard.costUsd, { cause });
  }
  const { base64, whole, costUsd } = heard;
  // Joining before decoding lets pieces split anywhere: "bXA" and "z" make "bXAz". Padding in the
  // middle or a length of 4n + 1 is caught here, because `Buffer.from` would decode such text
  // without complaint.
  if (!whole || base64 === "" || base64.length % 4 === 1 || !BASE64.test(base64)) {
    throw new Uncertain("OpenRouter: the music answer was incomplete.", costUsd);
  }
  const data = Buffer.from(base64, "base64");
  // "==" passes the pattern but decodes to no bytes.
  if (data.length === 0) throw new Uncertain("OpenRouter returned empty music.", costUsd);
  return { data, costUsd };
}
