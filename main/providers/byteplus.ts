/*
 * Talks to BytePlus ModelArk for one key: pictures come back in the answer to the request, clips
 * as a task that is submitted, polled and then downloaded. Paid requests go through order and
 * reads through getJson. The class of a failure tells the caller what it may assume: a Refusal
 * made nothing, an Uncertain one may have been billed, TaskEnded and TaskLost close a task, and
 * other errors leave its outcome open. The key goes to the API's base address and not to the
 * storage that holds the finished files.
 */
import { SEEDANCE_DIRECT, SEEDREAM_DIRECT, SEEDREAM_SIZES } from "../../shared/catalog/entries.ts";
import type { TakeRemote } from "../../shared/records.ts";
import { plainOrigin } from "./addresses.ts";
import { checkFrames, checkScene, listedSize, SEEDREAM_REFERENCES_MAX } from "./bytedance.ts";
import type {
  ClipAsk,
  JobState,
  Made,
  MediaAdapter,
  PictureAsk,
  ProviderContext,
  RemoteJob,
} from "./contracts.ts";
import { download, isNotServed } from "./download.ts";
import {
  KnownUncertain,
  Refusal,
  refusesKey,
  sparingKey,
  TaskEnded,
  TaskLost,
  Uncertain,
} from "./failures.ts";
import { costOf, dataUri, type Fields, fieldsOf, mediumIn, num, objects, text } from "./fields.ts";
import { bearer, getJson, postPaid } from "./http.ts";
import { saidIn } from "./scrub.ts";

/** BytePlus ModelArk: Seedream's pictures in one answer, Seedance's clips as tasks. */

const BYTEPLUS = "BytePlus";

const TASKS = "/contents/generations/tasks";
/**
 * An id is put into a path that is requested with the key. Slashes and dots are not allowed, so
 * that "cgt-7/../.." can't lead to another address.
 */
const TASK_ID = /^cgt-[A-Za-z0-9-]+$/;

/**
 * How long to wait for an answer. A picture is made while the request is open and gets ten
 * minutes; a clip is only taken on and gets two.
 */
const PING_MS = 15_000;
const PICTURE_MS = 600_000;
const CLIP_MS = 120_000;

/** Whether the key may list tasks, which costs nothing. */
export async function ping({ key, base }: ProviderContext): Promise<void> {
  // One entry is enough to see that the key is accepted.
  const url = `${base}${TASKS}?page_num=1&page_size=1`;
  await sparingKey(getJson(url, bearer(key), BYTEPLUS, PING_MS));
}

/**
 * The body is an argument, so it is built, and a Refusal thrown, before anything is sent.
 */
const order = ({ key, base }: ProviderContext, path: string, body: Fields, timeoutMs: number) =>
  sparingKey(postPaid(base + path, bearer(key), body, BYTEPLUS, timeoutMs));

/* Pictures */

function seedreamBody({ prompt, ratio, resolution, references }: PictureAsk): Fields {
  if (references.length > SEEDREAM_REFERENCES_MAX) {
    throw new Refusal(`Seedream takes at most ${SEEDREAM_REFERENCES_MAX} reference images.`);
  }
  // Everything but 2K is made as 1K, 4K too. An unlisted ratio then sends the bare "2K" or "1K" as
  // the size.
  const made = resolution === "2K" ? "2K" : "1K";
  return {
    model: SEEDREAM_DIRECT,
    prompt,
    size: listedSize(SEEDREAM_SIZES, made, ratio) ?? made,
    output_format: "png",
    response_format: "b64_json",
    watermark: false,
    ...(references.length > 0 && { image: references.map(dataUri) }),
  };
}

/**
 * Takes the first image that has data, so a failed entry beside a good one does no harm. Without
 * any, the request was still accepted, hence Uncertain with the cost if the answer names one.
 */
export async function seedream(ctx: ProviderContext, ask: PictureAsk): Promise<Made> {
  const answer = await order(ctx, "/images/generations", seedreamBody(ask), PICTURE_MS);
  const costUsd = costOf(answer.usage);
  const images = objects(answer.data);
  const picture = images.map((image) => text(image.b64_json)).find(Boolean);
  if (picture === undefined) {
    const none = "Seedream accepted the request but returned no image.";
    // The reason may stand with the single image or with the answer as a whole.
    const failed = images.find(({ error }) => error) ?? answer;
    throw new Uncertain(none, costUsd, { said: saidIn(failed) });
  }
  return { data: mediumIn(picture), costUsd };
}

/* Clips */

const imagePart = (url: string, role: string) => ({ type: "image_url", image_url: { url }, role });
const referencePart = (url: string) => imagePart(url, "reference_image");

/**
 * Both checks run before the body is put together. Since frames exclude portraits and references,
 * content holds the text and then either frames, or portraits followed by references.
 */
function seedanceBody(ask: ClipAsk): Fields {
  checkScene(ask, ".");
  checkFrames(ask);
  const { prompt, frames, references, assetIds } = ask;
  return {
    model: SEEDANCE_DIRECT,
    content: [
      { type: "text", text: prompt },
      ...frames.map((frame) => imagePart(dataUri(frame), frame.role)),
      ...assetIds.map((id) => referencePart(`asset://${id}`)),
      ...references.map((reference) => referencePart(dataUri(reference))),
    ],
    duration: ask.durationSec,
    resolution: ask.resolution,
    // The first frame sets the shape.
    ratio: frames.length > 0 ? "adaptive" : ask.ratio,
    generate_audio: ask.audio,
    watermark: false,
    draft: false,
    output_format: "mp4",
    ...(references.length + assetIds.length > 0 && { omni_reference_task_type: "reference" }),
  };
}

export async function submitSeedance(ctx: ProviderContext, ask: ClipAsk): Promise<RemoteJob> {
  const answer = await order(ctx, TASKS, seedanceBody(ask), CLIP_MS);
  const id = text(answer.id);
  // The clip may be in the making and billed, but without a usable id it can't be followed; so
  // this is no Refusal, after which one would simply ask again.
  if (id === undefined || !TASK_ID.test(id)) {
    const none = "BytePlus accepted the scene but returned no task id. Check the ModelArk console.";
    throw new Uncertain(none, undefined, { said: saidIn(answer) });
  }
  return { id, poll: `${ctx.base}${TASKS}/${id}` };
}

const GONE: readonly (number | undefined)[] = [404, 410];
const ENDED: readonly string[] = ["failed", "expired", "cancelled", "canceled"];

/**
 * Turns a refusal that concerns the task into TaskLost. Errors that are no Refusal, such as a 500,
 * go on as they are, and so does a refused key: neither says anything about the task, which may be
 * readable later.
 */
async function readTask({ key, base }: ProviderContext, id: string): Promise<Fields> {
  try {
    return await getJson(`${base}${TASKS}/${id}`, bearer(key), BYTEPLUS);
  } catch (cause) {
    if (!(cause instanceof Refusal) || refusesKey(cause)) throw cause;
    const message = GONE.includes(cause.status)
      ? `BytePlus task ${id} no longer exists.`
      : `BytePlus no longer tells task ${id}'s outcome: ${cause.message}`;
    throw new TaskLost(message, undefined, { cause });
  }
}

/**
 * Reads a task once and gives its state, or throws when it has ended without a clip. The id is
 * checked again here, since it comes from the caller's record and not straight from
 * submitSeedance.
 */
export async function readSeedance(
  ctx: ProviderContext,
  { id, submittedAt }: Pick<TakeRemote, "id" | "submittedAt">,
): Promise<JobState> {
  if (!TASK_ID.test(id)) throw new Refusal("Invalid task id; no key sent.");
  const task = await readTask(ctx, id);
  const status = text(task.status);
  // An answer without a status proves nothing either way, so the task counts as queued and the
  // state is marked as assumed.
  if (status === undefined) return { state: "running", phase: "queued", assumed: true };
  // Read before the endings are told apart, because a failed task can have a cost too.
  const costUsd = costOf(task.usage);
  if (ENDED.includes(status)) {
    const said = saidIn(task);
    throw new TaskEnded(`Seedance ${status}${said ? `: ${said}` : ""}`, costUsd, { said });
  }
  // Any other word of the service's is passed on as the phase, so an unknown one keeps the task
  // running instead of ending it.
  if (status !== "succeeded") return { state: "running", phase: status };
  const address = text(fieldsOf(task.content).video_url);
  if (address === undefined) throw new TaskLost("Seedance succeeded without a video.", costUsd);
  // Whatever the service or a clock says, it was not there before it was asked for.
  const madeAt = Math.max(Date.parse(submittedAt), (num(task.updated_at) ?? Number.NaN) * 1000);
  // Nothing is downloaded until fetch is called. Without updated_at, madeAt is NaN; no comparison
  // with it holds, so fetchClip then passes on every failure as it came.
  return { state: "ready", costUsd, fetch: () => fetchClip(ctx, address, madeAt, costUsd) };
}

/** For so long it serves what it made, though it tells of its tasks for a week. */
const SERVED_MS = 24 * 60 * 60_000;

async function fetchClip(
  { base }: ProviderContext,
  address: string,
  madeAt: number,
  costUsd: number | undefined,
): Promise<Uint8Array> {
  try {
    // A signed address of the storage, which must not see the key.
    return await download(address, {}, undefined, plainOrigin(base));
  } catch (cause) {
    // Both have to be true. A file that is not served within the first 24 hours may still come,
    // and another failure says nothing about whether it is kept.
    if (!(isNotServed(cause) && Date.now() - madeAt > SERVED_MS)) throw cause;
    const message = "BytePlus made this clip and billed it, and keeps it no longer.";
    throw new KnownUncertain("not_kept", message, costUsd, { cause });
  }
}

/**
 * What the rest of the program uses of this service; both halves of clip work on the same task id.
 */
export const bytePlus: MediaAdapter = {
  id: "byteplus",
  pollEveryMs: 6000,
  refusals: "not-billed",
  portraits: true,
  picture: seedream,
  clip: { submit: submitSeedance, poll: readSeedance },
};
