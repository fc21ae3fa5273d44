/*
 * Orders a clip from OpenRouter as a job and later reads how it stands. `submitVideo` returns the
 * id and the address to ask at, and `readVideo` takes that address and asks once per call, so
 * repeating it is up to the caller. It returns a running or ready state and throws when the job is
 * over or lost. The address is checked against the service both when it is taken from the answer
 * and before the key is sent to it.
 */
import { soundAlways } from "../../../shared/catalog/sound.ts";
import type { TakeRemote } from "../../../shared/records.ts";
import type { ClipAsk, JobState, ProviderContext, RemoteJob } from "../contracts.ts";
import { Elsewhere, Refusal, refusesKey, TaskEnded, TaskLost, Uncertain } from "../failures.ts";
import { costOf, dataUri, type Fields, text } from "../fields.ts";
import { getJson } from "../http.ts";
import { saidIn, scrub } from "../scrub.ts";
import { fetchOutput, isAtService, keyHeaders, OPENROUTER, order } from "./access.ts";
import { imagePart } from "./picture.ts";

/** Clips are jobs: sent once, then asked about until they are ready or over. */

const SUBMIT_MS = 120_000;

/** The upstream provider that performs a clip to a recording. */
const AUDIO_PROVIDER = "atlas-cloud";

/**
 * Optional fields are left out altogether, not sent empty.
 */
const videoBody = (ask: ClipAsk): Fields => ({
  model: ask.model.id,
  prompt: ask.prompt,
  duration: ask.durationSec,
  resolution: ask.resolution,
  aspect_ratio: ask.ratio,
  // Neither a clip driven by a recording nor a model that always makes sound has a choice.
  ...(!ask.drivingAudio && !soundAlways(ask.model) && { generate_audio: ask.audio }),
  ...(ask.frames.length > 0 && {
    frame_images: ask.frames.map((frame) => ({ ...imagePart(frame), frame_type: frame.role })),
  }),
  ...(ask.references.length > 0 && { input_references: ask.references.map(imagePart) }),
  ...(ask.drivingAudio && {
    // The recording is the performance: nothing is to rewrite the prompt around it.
    provider: {
      options: { [AUDIO_PROVIDER]: { audio: dataUri(ask.drivingAudio), prompt_extend: false } },
    },
  }),
});

export async function submitVideo(ctx: ProviderContext, ask: ClipAsk): Promise<RemoteJob> {
  const answer = await order(ctx, "/videos", videoBody(ask), SUBMIT_MS);
  const id = text(answer.id);
  // The order went through, so a job may be running and costing money although it can't be
  // followed. Hence an uncertain outcome and not a plain failure.
  if (id === undefined) {
    const none = "OpenRouter accepted the video but returned no job id. Check your activity page.";
    throw new Uncertain(none, undefined, { said: saidIn(answer) });
  }
  const given = text(answer.polling_url);
  // An address elsewhere is not used; a job with the id "abc" is then asked about at `/videos/abc`
  // under the base.
  const poll = given && isAtService(ctx, given) ? given : `${ctx.base}/videos/${id}`;
  return { id, poll };
}

/* The job */

const ENDED: readonly string[] = ["failed", "cancelled", "canceled", "expired"];
const ERROR_MAX = 300;

async function askAbout(ctx: ProviderContext, poll: string): Promise<Fields> {
  if (!isAtService(ctx, poll)) {
    throw new Elsewhere("The job is tracked at another address; nothing was asked, no key sent.");
  }
  try {
    return await getJson(poll, keyHeaders(ctx.key), OPENROUTER);
  } catch (cause) {
    // A refused key or a failure other than a refusal says nothing about the job, so it is passed
    // on as it is. Any other refusal means the outcome can't be learned here.
    if (!(cause instanceof Refusal) || refusesKey(cause)) throw cause;
    const message = `OpenRouter no longer tells this job's outcome: ${cause.message}`;
    throw new TaskLost(message, undefined, { cause });
  }
}

export async function readVideo(
  ctx: ProviderContext,
  { poll = "" }: Pick<TakeRemote, "poll">,
): Promise<JobState> {
  const answer = await askAbout(ctx, poll);
  const status = text(answer.status);
  // An answer without a status does not end the job; `assumed` marks that the phase was not told.
  if (status === undefined) return { state: "running", phase: "pending", assumed: true };
  // Read before the status is judged, so that a job that failed can still report what it cost.
  const costUsd = costOf(answer.usage);
  if (ENDED.includes(status)) {
    const error = JSON.stringify(answer.error ?? "").slice(0, ERROR_MAX);
    throw new TaskEnded(scrub(`OpenRouter: ${status} ${error}`), costUsd, {
      said: saidIn(answer),
    });
  }
  // A status that is not known here counts as running, with its name as the phase.
  if (status !== "completed") return { state: "running", phase: status };
  const [output] = Array.isArray(answer.unsigned_urls) ? answer.unsigned_urls : [];
  const address = text(output);
  if (address === undefined) {
    throw new TaskLost("OpenRouter: the job finished without an output.", costUsd);
  }
  // Nothing is downloaded yet: the output is fetched when the caller calls `fetch`.
  return { state: "ready", costUsd, fetch: () => fetchOutput(ctx, address) };
}
