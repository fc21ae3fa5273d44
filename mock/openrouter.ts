/*
 * Matches a request to a route, whose answer function does the work later, when it is called with
 * a turn. Lists and sign-in are tried first, then comes the bearer check, then the account, the
 * making routes and the video jobs. The making functions share one path: find the model's listing,
 * read the body's fields, work out a price, call desk.charge and shape the reply. A clip gets a
 * job id at once, and polling and download find the job by that id in desk.jobs. The desk's
 * account holds the used sum and the limits that are checked before something is made.
 */
import { randomUUID } from "node:crypto";
import { estimateImage, estimateVideo } from "../shared/catalog/estimates.ts";
import { mediaModel } from "../shared/catalog/fixtures.ts";
import { MUSIC_PRICES } from "../shared/catalog/prices.ts";
import { dimensions } from "../shared/catalog/sizes.ts";
import { soundAlways } from "../shared/catalog/sound.ts";
import { own } from "../shared/values.ts";
import { chatEvents, event, written } from "./chat.ts";
import {
  type Asked,
  bearer,
  type ClipOrder,
  type Desk,
  dataOf,
  fields,
  list,
  Refused,
  type Reply,
  type Route,
  type Service,
  type Turn,
  text,
} from "./exchange.ts";
import { drawPicture, playMusic, samplesOf, speakLine } from "./media.ts";
import {
  clipListings,
  musicListings,
  pictureListings,
  pictureProviders,
  pictureUsd,
  speechListings,
  writerListings,
} from "./openrouterListings.ts";
import { signIn } from "./openrouterSignIn.ts";
import { drawnUsd } from "./publishedListings.ts";

/** OpenRouter: its lists, pictures, clips as jobs, speech, music, chats and account. */

const API = "/api/v1";

/**
 * The id comes unchecked from the body, so a missing or non-string one fails the strict comparison
 * and ends in the same 400. Callers run this first, so a wrong model is refused before media is
 * made or a charge is booked.
 */
function listed<Listing extends { id: string }>(
  listings: readonly Listing[],
  id: unknown,
): Listing {
  const found = listings.find((listing) => listing.id === id);
  if (!found) throw new Refused(400, `${id} is not a valid model ID`);
  return found;
}

async function picture({ body }: Asked, desk: Desk, turn: Turn): Promise<Reply> {
  const ask = fields(body);
  const { id: model, supported_parameters: takes } = listed(pictureListings, ask.model);
  // The key's presence decides, whatever its value. Sunburst lists no resolution, so an ask with
  // "2K" is refused, while an ask without the field passes and is drawn at the 1K default below.
  for (const parameter of ["resolution", "aspect_ratio", "quality"]) {
    if (parameter in ask && !(parameter in takes)) {
      throw new Refused(400, `${model} does not support ${parameter}.`);
    }
  }
  const prompt = text(ask.prompt);
  const resolution = text(ask.resolution) || "1K";
  const references = list(ask.input_references).length;
  const size = dimensions(resolution, text(ask.aspect_ratio));
  const note = `${model} · ${resolution} · ${references} references`;
  // Drawing comes before the charge: if it throws, nothing has been charged. Media that the turn
  // brings along replaces the drawing.
  const bytes = turn.media ?? (await drawPicture({ prompt, note, ...size }));
  // drawnUsd knows the models billed by the token and gives undefined for others, which then get
  // the estimate per image. A price of 0 would stand, as ?? passes over null and undefined alone.
  const usd =
    drawnUsd(ask) ??
    estimateImage(mediaModel("image", model, pictureUsd(model)), resolution, references) ??
    0;
  const cost = desk.charge({ operation: "picture", model, prompt, usd }, turn);
  const b64_json = Buffer.from(bytes).toString("base64");
  return { json: { created: 0, data: [{ b64_json, media_type: "image/jpeg" }], usage: { cost } } };
}

function clip({ body }: Asked, desk: Desk, turn: Turn): Reply {
  const ask = fields(body);
  const { id: model, pricing_skus: skus } = listed(clipListings, ask.model);
  const prompt = text(ask.prompt);
  const resolution = text(ask.resolution);
  const ratio = text(ask.aspect_ratio);
  const seconds = Number(ask.duration);
  const frames = list(ask.frame_images).map(fields);
  const first = frames.find(({ frame_type }) => frame_type === "first_frame");
  const drivenBy = fields(fields(fields(ask.provider).options)["atlas-cloud"]).audio;
  // Driving audio or a model that cannot be silent turns sound on even where generate_audio is
  // false. This has to be settled before the estimate, which takes sound as an input.
  const sound = ask.generate_audio === true || drivenBy !== undefined || soundAlways({ id: model });
  const usd = estimateVideo(mediaModel("video", model, { kind: "video-skus", skus }), {
    resolution,
    ratio,
    durationSec: seconds,
    audio: sound,
    hasFrame: frames.length > 0,
    frames: frames.length,
    references: list(ask.input_references).length,
  });
  // Both kinds of frame count in the price above, but the order carries just the first one. The
  // speech key is left out, not set to undefined, when no audio drives the clip.
  const order: ClipOrder = {
    prompt,
    seconds,
    sound,
    firstFrame: first && dataOf(fields(first.image_url).url),
    ...(drivenBy !== undefined && { speech: dataOf(drivenBy) }),
    note: `${model} · ${resolution} · ${seconds} s`,
    ...dimensions(resolution, ratio),
  };
  const id = randomUUID();
  // The charge comes before the job starts because the job keeps the charged sum, which poll
  // reports later.
  const costUsd = desk.charge({ operation: "clip", model, prompt, usd: usd ?? 0 }, turn);
  desk.jobs.start({ id, costUsd, turn, order });
  const polling_url = `${desk.origin}${API}/videos/${id}`;
  return { json: { id, polling_url, status: "pending" }, status: 202 };
}

/**
 * Polling charges nothing: the cost was fixed when the clip was ordered. A running job shows no
 * usage, while a failed one reports its cost just as a completed one does.
 */
async function poll(id: string, { jobs, origin }: Desk): Promise<Reply> {
  const job = jobs.find(id);
  if (!job) throw new Refused(404, "No such video.");
  const usage = { cost: job.costUsd };
  switch (await jobs.stateOf(job)) {
    case "running":
      return { json: { id, status: "in_progress" } };
    case "failed":
      return { json: { id, status: "failed", error: "The video could not be made.", usage } };
    case "done": {
      const unsigned_urls = [`${origin}${API}/videos/${id}/content?index=0`];
      return { json: { id, status: "completed", unsigned_urls, usage } };
    }
  }
}

const SPEAK_IN_SAMPLES = ["heygen/heygen-voice-1"];

async function speech({ body }: Asked, desk: Desk, turn: Turn): Promise<Reply> {
  const ask = fields(body);
  const { id: model, pricing, supported_voices } = listed(speechListings, ask.model);
  const prompt = text(ask.input);
  const voice = text(ask.voice);
  if (!supported_voices.includes(voice)) throw new Refused(400, "Unknown voice");
  const isSamples = ask.response_format === "pcm";
  // For these models a missing format is refused as well, not replaced by a default. The check
  // stands before speaking and charging, so a refusal costs nothing.
  if (!isSamples && SPEAK_IN_SAMPLES.includes(model)) {
    const got = text(ask.response_format);
    throw new Refused(400, `${model} only supports response_format="pcm". Got "${got}".`);
  }
  const bytes = turn.media ?? (await speakLine(prompt, voice));
  // Speech is priced by the character of input: 1,000 characters at 0.00008 come to 0.08 dollars.
  // The length counts UTF-16 units, so most emoji count as two or more.
  const usd = Number(pricing.prompt) * prompt.length;
  desk.charge({ operation: "speech", model, prompt, usd }, turn);
  return isSamples
    ? {
        bytes: turn.media ?? (await samplesOf(bytes)),
        mediaType: "audio/pcm;rate=24000;channels=1",
      }
    : { bytes, mediaType: "audio/mpeg" };
}

/* Streams */

/** A piece of audio is cut where its base64 stays whole. */
const AUDIO_PIECE = 30_000;

async function music({ body }: Asked, desk: Desk, turn: Turn): Promise<Reply> {
  const ask = fields(body);
  const { id: model } = listed(musicListings, ask.model);
  const prompt = list(ask.messages)
    .map((message) => text(fields(message).content))
    .join("\n");
  const bytes = Buffer.from(turn.media ?? (await playMusic(prompt, 30)));
  const usd = own(MUSIC_PRICES, model)?.perClip ?? 0;
  const cost = desk.charge({ operation: "music", model, prompt, usd }, turn);
  // A line that opens with a colon is a comment in an event stream; clients have to skip it, not
  // parse it as JSON.
  const events = [": OPENROUTER PROCESSING\n\n"];
  // 30,000 is a multiple of 3, so a full piece becomes 40,000 base64 characters without padding,
  // and the pieces can be joined. 70,000 bytes make pieces of 30,000, 30,000 and 10,000; padding
  // can appear on the last alone. A new piece size must stay divisible by 3.
  for (let at = 0; at < bytes.length; at += AUDIO_PIECE) {
    const data = bytes.toString("base64", at, at + AUDIO_PIECE);
    events.push(event({ choices: [{ delta: { audio: { data } } }] }));
  }
  events.push(event({ choices: [{ delta: {}, finish_reason: "stop" }], usage: { cost } }));
  return { events: [...events, event("[DONE]")] };
}

function chat({ body }: Asked, desk: Desk, turn: Turn): Reply {
  const ask = fields(body);
  const { id: model, pricing } = listed(writerListings, ask.model);
  const answer = written(ask, Number(ask.max_tokens), turn);
  // Listing prices are strings in dollars per token. 1,000 prompt tokens at 0.000002 and 500
  // answer tokens at 0.00001 make 0.002 + 0.005 = 0.007.
  const usd =
    answer.promptTokens * Number(pricing.prompt) + answer.answerTokens * Number(pricing.completion);
  const cost = desk.charge({ operation: "text", model, prompt: answer.prompt, usd }, turn);
  const thinks = event({ model, choices: [{ delta: { reasoning: "A plan first." } }] });
  return { events: [": OPENROUTER PROCESSING\n\n", thinks, ...chatEvents(answer, { cost })] };
}

/* Addresses */

const free = (operation: Route["operation"], json: unknown): Route => ({
  operation,
  answer: () => ({ json }),
});

function lists({ path, query }: Asked): Route | undefined {
  if (path === `${API}/images/models`) return free("models", { data: pictureListings });
  if (path === `${API}/videos/models`) return free("models", { data: clipListings });
  if (path === `${API}/models`) {
    const all = [...writerListings, ...musicListings];
    return free("models", {
      data: query.get("output_modalities") === "speech" ? speechListings : all,
    });
  }
  // The id itself holds a slash, hence (.+). "/api/v1/images/models/a/b/endpoints" gives "images/"
  // and "a/b"; without the images part the first group is undefined and the id is looked up among
  // the writers.
  const [, pictures, id = ""] = /^\/api\/v1\/(images\/)?models\/(.+)\/endpoints$/.exec(path) ?? [];
  if (id === "") return undefined;
  if (pictures) return free("prices", { id, endpoints: pictureProviders(id) });
  // This lookup runs while the route is being matched, so an unknown id throws here and not in the
  // answer.
  const { pricing } = listed(writerListings, id);
  return free("prices", { data: { id, endpoints: [{ provider_name: "Stand-in", pricing }] } });
}

function account({ path }: Asked, { account: { credits, used, keyLimit } }: Desk) {
  if (path === `${API}/credits`) {
    return free("account", { data: { total_credits: credits, total_usage: used } });
  }
  if (path !== `${API}/key`) return undefined;
  // A null limit means that the key has none, so what remains is null too, not a number. A limit
  // of 10 with 4 used leaves 6.
  const limit_remaining = keyLimit === null ? null : keyLimit - used;
  return free("key", { data: { limit: keyLimit, limit_remaining, usage: used } });
}

/** Nothing is made for an account or a key that has nothing left. */
function checkLimits({ account: { credits, used, keyLimit } }: Desk): void {
  const refuse = (code: number, message: string, limit_source: string) => {
    throw new Refused(code, message, { error: { code, message, metadata: { limit_source } } });
  };
  // The key is checked before the account, so when both are used up the answer is 403, not 402.
  // Reaching a limit exactly is enough to refuse; the price of the coming request plays no part.
  if (keyLimit !== null && used >= keyLimit) {
    refuse(403, "Key limit exceeded.", "openrouter_key_limit");
  }
  if (used >= credits) refuse(402, "Insufficient credits.", "openrouter_credits");
}

function made(asked: Asked, desk: Desk): Route | undefined {
  const route = (operation: Route["operation"], answer: typeof picture | typeof clip): Route => ({
    operation,
    // Limits are read when the answer runs, not when the route is matched, so charges booked in
    // between count.
    answer(turn) {
      checkLimits(desk);
      return answer(asked, desk, turn);
    },
  });
  switch (`${asked.method} ${asked.path}`) {
    case `POST ${API}/images`:
      return route("picture", picture);
    case `POST ${API}/videos`:
      return route("clip", clip);
    case `POST ${API}/audio/speech`:
      return route("speech", speech);
    case `POST ${API}/chat/completions`:
      // Music and text share one address; the modalities in the body tell them apart.
      return list(fields(asked.body).modalities).includes("audio")
        ? route("music", music)
        : route("text", chat);
  }
  // Polling and download skip checkLimits, so a clip can still be fetched once the credits are
  // used up. "/videos/models" would match this pattern with "models" as its id, but lists has
  // already taken that path.
  const [, id, file] = /^\/api\/v1\/videos\/([^/]+)(\/content)?$/.exec(asked.path) ?? [];
  if (id === undefined) return undefined;
  if (!file) return { operation: "poll", answer: () => poll(id, desk) };
  return { operation: "file", answer: () => desk.jobs.file(id) };
}

export const openrouter: Service = (asked, desk) => {
  // These come before bearer because they must work without a key: sign-in is how a caller gets
  // one.
  const open = lists(asked) ?? signIn(asked);
  if (open) return open;
  bearer(asked);
  return account(asked, desk) ?? made(asked, desk);
};
