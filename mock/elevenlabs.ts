/*
 * Answers as ElevenLabs does, for the voices, the subscription, spoken lines and re-voiced
 * recordings. The key is checked first, then the path picks the operation. Both kinds of audio
 * work pass through `checkVoice`, make their bytes, charge an estimate to the desk and return MP3.
 */
import { ELEVEN_MODELS, ELEVEN_STS_MODEL } from "../shared/catalog/entries.ts";
import { estimateRevoice, estimateVoice } from "../shared/catalog/estimates.ts";
import { elevenSuccessor, VOICE_DESCRIPTIONS } from "../shared/catalog/voices.ts";
import {
  type Asked,
  type Desk,
  fields,
  Refused,
  type Reply,
  type Service,
  type Turn,
  text,
} from "./exchange.ts";
import { revoice, speakLine } from "./media.ts";

/** ElevenLabs: lines spoken, recordings re-voiced. It reports no cost. */

const VOICES = [
  { voice_id: "MockVoice00000000001", name: "Nora - calm narrator" },
  { voice_id: "MockVoice00000000002", name: "Emil" },
];
/** No account lists these. */
const LIBRARY = Object.keys(VOICE_DESCRIPTIONS).map((name) => elevenSuccessor(name)?.id);

/**
 * Accepts the listed voices and those of the library, which no listing shows. The refusal repeats
 * its code and message under `detail`, beside the plain message.
 */
function checkVoice(id: string): void {
  if (LIBRARY.includes(id) || VOICES.some(({ voice_id }) => voice_id === id)) return;
  const message = `A voice with voice_id '${id}' was not found.`;
  const code = "voice_not_found";
  throw new Refused(404, message, {
    detail: { type: "not_found", code, status: code, message },
  });
}
const CHARACTERS = 100_000;
/**
 * The rate of 128 kbit/s, used to tell a length in seconds from a count of bytes.
 */
const MP3_BYTES_PER_SECOND = 16_000;

async function speech(voice: string, { body }: Asked, desk: Desk, turn: Turn): Promise<Reply> {
  const ask = fields(body);
  const model = ELEVEN_MODELS.find(({ id }) => id === ask.model_id);
  if (!model) throw new Refused(400, `A model with ID ${ask.model_id} does not exist.`);
  const prompt = text(ask.text);
  const bytes = turn.media ?? (await speakLine(prompt, voice));
  // The price follows the length of the text, even when the turn brings its own audio.
  const usd = estimateVoice(model, prompt.length) ?? 0;
  desk.charge({ operation: "speech", model: model.id, prompt, usd }, turn);
  return { bytes, mediaType: "audio/mpeg" };
}

async function otherVoice(voice: string, { body }: Asked, desk: Desk, turn: Turn): Promise<Reply> {
  const { audio, model_id } = fields(body);
  // The recording must arrive as a `Blob`, so a text in its place is refused before its bytes are
  // read.
  if (model_id !== ELEVEN_STS_MODEL.id || !(audio instanceof Blob)) {
    throw new Refused(400, "A recording and its model are needed.");
  }
  const recording = new Uint8Array(await audio.arrayBuffer());
  const bytes = turn.media ?? (await revoice(recording, voice));
  // The length is taken from the audio returned, not from the recording sent: 80,000 bytes are
  // charged as 5 seconds.
  const usd = estimateRevoice(ELEVEN_STS_MODEL, bytes.length / MP3_BYTES_PER_SECOND) ?? 0;
  // There is no text to record here, so the voice id stands as the prompt.
  desk.charge({ operation: "revoice", model: ELEVEN_STS_MODEL.id, prompt: voice, usd }, turn);
  return { bytes, mediaType: "audio/mpeg" };
}

export const elevenlabs: Service = (asked, desk) => {
  const { path, headers } = asked;
  if (!headers["xi-api-key"]) throw new Refused(401, "No API key was given.");
  if (path === "/v1/voices")
    return { operation: "voices", answer: () => ({ json: { voices: VOICES } }) };
  if (path === "/v1/user/subscription") {
    const json = { tier: "creator", character_count: 1200, character_limit: CHARACTERS };
    return { operation: "account", answer: () => ({ json }) };
  }
  // "/v1/speech-to-speech/abc" gives the kind "speech" and the voice "abc". A further segment
  // after the voice keeps the path from matching.
  const [, kind, voice] = /^\/v1\/(text|speech)-to-speech\/([^/]+)$/.exec(path) ?? [];
  if (!voice) return undefined;
  const work = kind === "text" ? speech : otherVoice;
  return {
    operation: kind === "text" ? "speech" : "revoice",
    // The voice is checked when the answer is made, so a request for an unknown one is still known
    // by its operation.
    answer(turn) {
      checkVoice(voice);
      return work(voice, asked, desk, turn);
    },
  };
};
