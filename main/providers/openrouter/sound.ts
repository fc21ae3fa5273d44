import { readablePrice } from "../../../shared/price.ts";
import { readEvents } from "../body.ts";
import type { Made, MusicAsk, ProviderContext, SpeechAsk } from "../contracts.ts";
import { Refusal, Uncertain } from "../failures.ts";
import { type Fields, fieldsOf, objects, text } from "../fields.ts";
import { audioBytes, paidMedia } from "../http.ts";
import { scrub } from "../scrub.ts";
import type { Response } from "../transport.ts";
import { keyHeaders, OPENROUTER } from "./access.ts";

/** Lines spoken and pieces of music. */

const JSON_TYPE = { "Content-Type": "application/json" };

export async function speakOpenRouter(
  { key, base }: ProviderContext,
  { model, text: input, voiceId, voiceName }: SpeechAsk,
): Promise<Made> {
  const voice = voiceId || voiceName;
  if (!voice?.trim()) throw new Refusal("An explicit voice is required.");
  return paidMedia(
    `${base}/audio/speech`,
    { ...keyHeaders(key), ...JSON_TYPE, Accept: "audio/mpeg" },
    JSON.stringify({ model: model.id, voice, input, response_format: "mp3" }),
    OPENROUTER,
    audioBytes,
  );
}

/* Music */

export const generateMusic = (
  { key, base }: ProviderContext,
  { model, prompt }: MusicAsk,
): Promise<Made> =>
  paidMedia(
    `${base}/chat/completions`,
    { ...keyHeaders(key), ...JSON_TYPE, Accept: "text/event-stream" },
    JSON.stringify({
      model: model.id,
      messages: [{ role: "user", content: prompt }],
      modalities: ["audio"],
      audio: { format: "mp3" },
      stream: true,
    }),
    OPENROUTER,
    readMusic,
  );

const BASE64 = /^[A-Za-z0-9+/]*={0,2}$/;

interface HeardMusic {
  base64: string;
  /** The service said that this was all. */
  whole: boolean;
  costUsd?: number | undefined;
}

function hear(chunk: Fields, heard: HeardMusic): void {
  if (chunk.error) {
    throw new Uncertain(scrub(`OpenRouter music: ${JSON.stringify(chunk.error)}`), heard.costUsd);
  }
  const [choice = {}] = objects(chunk.choices);
  heard.base64 += text(fieldsOf(fieldsOf(choice.delta).audio).data) ?? "";
  heard.costUsd = readablePrice(fieldsOf(chunk.usage).cost) ?? heard.costUsd;
  if (choice.finish_reason === "stop") heard.whole = true;
}

async function readMusic({ body }: Response): Promise<Made> {
  if (!body) throw new Uncertain("OpenRouter returned no music stream.");
  const heard: HeardMusic = { base64: "", whole: false };
  try {
    for await (const data of readEvents(body, { last: true })) {
      if (data === "[DONE]") heard.whole = true;
      else hear(fieldsOf(JSON.parse(data)), heard);
    }
  } catch (cause) {
    if (cause instanceof Uncertain) throw cause;
    // Nothing is missing from music whose end was told.
    if (!heard.whole) {
      throw new Uncertain("OpenRouter: the music stream was cut off.", heard.costUsd, { cause });
    }
  }
  const { base64, whole, costUsd } = heard;
  if (!whole || base64 === "" || base64.length % 4 === 1 || !BASE64.test(base64)) {
    throw new Uncertain("OpenRouter: the music answer was incomplete.", costUsd);
  }
  const data = Buffer.from(base64, "base64");
  if (data.length === 0) throw new Uncertain("OpenRouter returned empty music.", costUsd);
  return { data, costUsd };
}
