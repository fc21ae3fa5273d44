/*
 * Turns picture and clip asks into Runware tasks, sends them as paid requests and reads what
 * became of them. Both kinds build and check their whole body first, so a refusal there comes
 * before anything is sent, and then go through sendTask. A picture comes back in that same answer,
 * while a clip leaves only its task id. readTask takes such an id, asks for the waiting response
 * and turns to the task's details when that one is lost. Nothing is kept here between calls, so
 * the id is all that ties a later question to the task.
 */
import {
  RUNWARE_SEEDANCE,
  RUNWARE_SEEDREAM,
  SEEDANCE_SIZES,
  SEEDREAM_SIZES,
} from "../../../shared/catalog/entries.ts";
import { sizeOf } from "../../../shared/catalog/sizes.ts";
import type { FrameRole } from "../../../shared/catalog/types.ts";
import type { TakeKind, TakeRemote } from "../../../shared/records.ts";
import { plainOrigin } from "../addresses.ts";
import { checkFrames, checkScene, listedSize, SEEDREAM_REFERENCES_MAX } from "../bytedance.ts";
import type {
  ClipAsk,
  JobState,
  Made,
  MediaAdapter,
  PictureAsk,
  ProviderContext,
  RemoteJob,
} from "../contracts.ts";
import { download } from "../download.ts";
import { Refusal, refusesKey, TaskLost, Uncertain } from "../failures.ts";
import { costOf, dataUri, type Fields, mediumIn, objects, text } from "../fields.ts";
import {
  ask,
  isAbout,
  isTaskId,
  type Rows,
  rowsOf,
  sendTask,
  submitProblem,
  taskEnded,
  taskProblem,
} from "./tasks.ts";

/** Runware: Seedream's pictures, made while the desk waits, and Seedance's clips, made later. */

const PICTURE_MS = 300_000;
const CLIP_MS = 120_000;

function checkTaskId(taskUUID: string): void {
  if (!isTaskId(taskUUID)) {
    throw new Refusal("Runware needs a UUID v4 for its task; nothing was sent.");
  }
}

/* Pictures */

function pictureBody(
  { prompt, ratio, resolution, references }: PictureAsk,
  taskUUID: string,
): Fields {
  const size = sizeOf(listedSize(SEEDREAM_SIZES, resolution, ratio) ?? "");
  // Both picture and submitClip default the id to an empty string, so a caller that passes none is
  // stopped before sendTask is reached.
  if (taskUUID === "" || !size) {
    throw new Refusal(
      `Runware: no task id or no ${ratio} size at ${resolution}; nothing was sent.`,
    );
  }
  checkTaskId(taskUUID);
  if (references.length > SEEDREAM_REFERENCES_MAX) {
    throw new Refusal(
      `Seedream 5.0 Pro takes at most ${SEEDREAM_REFERENCES_MAX} reference images; nothing was sent.`,
    );
  }
  // Sync delivery with base64 data puts the picture into the answer itself, where pictureIn looks
  // for it. Without references the spread of false adds nothing, so the task has no inputs key at
  // all.
  return {
    taskType: "imageInference",
    taskUUID,
    model: RUNWARE_SEEDREAM,
    positivePrompt: prompt,
    ...size,
    ...(references.length > 0 && { inputs: { referenceImages: references.map(dataUri) } }),
    numberResults: 1,
    outputType: "base64Data",
    outputFormat: "PNG",
    includeCost: true,
    deliveryMethod: "sync",
  };
}

function pictureIn({ results, errors }: Rows, taskUUID: string): Made {
  const [other] = results;
  // The row naming this task wins; failing that, the first row is taken, as only one task was
  // posted. With no rows at all, row is undefined and the branch for a missing picture decides.
  const row = results.find((each) => each.taskUUID === taskUUID) ?? other;
  const base64 = row?.imageBase64Data;
  if (typeof base64 !== "string") {
    // Errors count only once no picture was found, so a picture that did arrive is kept even
    // beside an error row.
    const problem = errors.find(isAbout(taskUUID));
    if (problem) throw submitProblem(problem);
    throw new Uncertain(
      row?.status === "processing"
        ? "Runware is still making the picture; Mivo asks about it by its task id, nothing is sent again."
        : "Runware accepted the picture but returned none; Mivo asks about it by its task id.",
    );
  }
  const costUsd = costOf(row);
  const data = mediumIn(base64);
  // The cost goes along with the error, so that what was paid is still known without a picture.
  if (data.length === 0) throw new Uncertain("Runware returned an empty picture.", costUsd);
  return { data, costUsd };
}

export const picture = async (
  ctx: ProviderContext,
  asked: PictureAsk,
  taskUUID = "",
): Promise<Made> =>
  sendTask(ctx, pictureBody(asked, taskUUID), PICTURE_MS, (rows) => pictureIn(rows, taskUUID));

/* Clips */

/** The first frame sets the shape; without one, the size does. */
function shapeOf({ frames, resolution, ratio }: ClipAsk): Fields {
  if (frames.length > 0) return { resolution };
  const size = sizeOf(listedSize(SEEDANCE_SIZES, resolution, ratio) ?? "");
  if (!size) {
    throw new Refusal(`Seedance 2.5 makes no ${ratio} at ${resolution}; nothing was sent.`);
  }
  return { ...size };
}

function inputsOf({ frames, references }: ClipAsk): Fields {
  if (frames.length > 0) {
    const imagesOf = (role: FrameRole, frame: "first" | "last") =>
      frames.filter((each) => each.role === role).map((each) => ({ image: dataUri(each), frame }));
    // Grouping by role fixes the order whatever order the frames came in: [last_frame,
    // first_frame] is sent as first, then last. References are left out whenever there are frames.
    const frameImages = [...imagesOf("first_frame", "first"), ...imagesOf("last_frame", "last")];
    return { inputs: { frameImages } };
  }
  return references.length > 0 ? { inputs: { referenceImages: references.map(dataUri) } } : {};
}

function clipBody(asked: ClipAsk, taskUUID: string): Fields {
  if (taskUUID === "") throw new Refusal("Runware: no task id; nothing was sent.");
  checkTaskId(taskUUID);
  checkScene(asked, "; nothing was sent.");
  // With frames, shapeOf passes the resolution on without looking it up, so it is checked here for
  // both cases. Object.hasOwn keeps inherited names such as "toString" from counting as a listed
  // resolution.
  if (!Object.hasOwn(SEEDANCE_SIZES, asked.resolution)) {
    throw new Refusal(`Seedance 2.5 makes no ${asked.resolution}; nothing was sent.`);
  }
  checkFrames(asked);
  return {
    taskType: "videoInference",
    taskUUID,
    model: RUNWARE_SEEDANCE,
    positivePrompt: asked.prompt,
    duration: asked.durationSec,
    ...shapeOf(asked),
    ...inputsOf(asked),
    settings: { audio: asked.audio },
    numberResults: 1,
    outputType: "URL",
    outputFormat: "MP4",
    includeCost: true,
    deliveryMethod: "async",
  };
}

/**
 * The body is built before sendTask is called, so its refusals reject the promise with nothing
 * posted. The clip is delivered async, so the answer is searched only for an error about this
 * task; without one the task counts as accepted, even if no result row came, and the id that was
 * passed in becomes the job's id.
 */
export const submitClip = async (
  ctx: ProviderContext,
  asked: ClipAsk,
  taskUUID = "",
): Promise<RemoteJob> =>
  sendTask(ctx, clipBody(asked, taskUUID), CLIP_MS, ({ errors }) => {
    const problem = errors.find(isAbout(taskUUID));
    if (problem) throw submitProblem(problem);
    return { id: taskUUID };
  });

/* What became of a task: a clip, or a picture whose answer was lost */

async function askAbout(
  ctx: ProviderContext,
  taskUUID: string,
  taskType: "getResponse" | "getTaskDetails",
): Promise<Rows> {
  let rows: Rows;
  try {
    rows = await ask(ctx, { taskType, taskUUID });
  } catch (cause) {
    // A refused question becomes TaskLost, which lets readTask go on to the task's details. A
    // refused key and failures such as a broken connection tell nothing about the task, so they
    // pass unchanged.
    if (!(cause instanceof Refusal) || refusesKey(cause)) throw cause;
    const message = `Runware no longer tells this task's outcome: ${cause.message}`;
    throw new TaskLost(message, undefined, { cause });
  }
  const results = rows.results.filter(isAbout(taskUUID));
  const errors = rows.errors.filter(isAbout(taskUUID));
  const [problem] = errors;
  // An error is thrown here only when no result row is left. If both kinds are present, both are
  // returned and stateIn weighs them.
  if (problem && results.length === 0) throw taskProblem(problem);
  return { results, errors };
}

const addressIn = (row: Fields): string | undefined => text(row.videoURL) ?? text(row.imageURL);

function ready(row: Fields, { base }: ProviderContext): JobState {
  const costUsd = costOf(row);
  const base64 = text(row.imageBase64Data);
  if (base64 !== undefined) {
    // The picture is already in the row, so fetching it only decodes the text and makes no
    // request.
    return { state: "ready", costUsd, fetch: async () => mediumIn(base64) };
  }
  const address = addressIn(row);
  if (address === undefined) {
    throw new TaskLost("Runware: the task succeeded without a result.", costUsd);
  }
  // An address of the storage, which must not see the key.
  const fetch = () => download(address, {}, undefined, plainOrigin(base));
  return { state: "ready", costUsd, fetch };
}

function stateIn({ results, errors }: Rows, ctx: ProviderContext): JobState {
  // A finished row is preferred wherever it stands: [processing, success] reads as success.
  // Without any row the empty object leaves the phase undefined, which gives a running state
  // marked as assumed, because Runware did not say so.
  const row = results.find(({ status }) => status === "success") ?? results[0] ?? {};
  const phase = text(row.status);
  if (phase === undefined) return { state: "running", phase: "processing", assumed: true };
  if (phase === "error") throw taskEnded(errors[0], costOf(row));
  return phase === "success" ? ready(row, ctx) : { state: "running", phase };
}

/** What waits to be fetched. A picture was answered at once: where no row tells of one, nothing waits. */
async function waiting(ctx: ProviderContext, taskUUID: string, kind: TakeKind): Promise<JobState> {
  const rows = await askAbout(ctx, taskUUID, "getResponse");
  if (kind === "image" && rows.results.length === 0) {
    throw new TaskLost("Runware does not know this task.");
  }
  return stateIn(rows, ctx);
}

/** What was answered at once can't be fetched later: Runware tells it among the details of its task. */
async function recalled(ctx: ProviderContext, taskUUID: string, lost: TaskLost): Promise<JobState> {
  const details = await askAbout(ctx, taskUUID, "getTaskDetails");
  // A response may be one object or a list of them. Each is read as a full answer with its own
  // results and errors, since rowsOf takes that shape.
  const answers = details.results
    .flatMap(({ response }) => objects(Array.isArray(response) ? response : [response]))
    .map(rowsOf);
  const errors = answers.flatMap((answer) => answer.errors);
  const made = answers.flatMap(({ results }) => results);
  const results = [
    ...made.map((row) => ({ status: "success", ...row })),
    ...errors.map((error) => ({ status: "error", cost: error.cost })),
  ];
  if (results.length > 0) return stateIn({ results, errors }, ctx);
  // Details that name the task but hold no answer yet mean it is still running.
  const isInTheMaking = details.results.length > 0 && answers.length === 0;
  // What has a cost is done.
  if (!isInTheMaking || lost.cost !== undefined) throw lost;
  return { state: "running", phase: "processing" };
}

export async function readTask(
  ctx: ProviderContext,
  { id }: Pick<TakeRemote, "id">,
  kind: TakeKind,
): Promise<JobState> {
  if (!isTaskId(id)) throw new Refusal("Invalid Runware task id; no key sent.");
  try {
    return await waiting(ctx, id, kind);
  } catch (lost) {
    // Only a lost task is worth the second question; any other failure goes straight to the
    // caller.
    if (!(lost instanceof TaskLost)) throw lost;
    // If the details also end in a TaskLost without a cost, the first loss is thrown, as it may
    // carry one. A TaskLost with a cost, or a failure of another kind, replaces it.
    return recalled(ctx, id, lost).catch((failure: unknown) => {
      // Only a cost is news.
      throw failure instanceof TaskLost && failure.cost === undefined ? lost : failure;
    });
  }
}

export const runware: MediaAdapter = {
  id: "runware",
  pollEveryMs: 5000,
  refusals: "not-billed",
  intents: true,
  picture,
  clip: { submit: submitClip, poll: readTask },
};
