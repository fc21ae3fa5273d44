/*
 * Checks a clip ask, builds Runware's task from it and sends it, giving back a job before the clip
 * exists. A bad ask makes clipBody throw before sendTask is called, so nothing goes out for it.
 * The caller chooses the task id, and that same id becomes the job's id for later polling.
 */
import { RUNWARE_SEEDANCE, SEEDANCE_SIZES } from "../../../shared/catalog/entries.ts";
import { sizeOf } from "../../../shared/catalog/sizes.ts";
import type { FrameRole } from "../../../shared/catalog/types.ts";
import { checkFrames, checkScene, listedSize } from "../bytedance.ts";
import type { ClipAsk, ProviderContext, RemoteJob } from "../contracts.ts";
import { Refusal } from "../failures.ts";
import { dataUri, type Fields } from "../fields.ts";
import { submitProblem } from "./problems.ts";
import { checkTaskId, sendTask } from "./sending.ts";
import { isAbout } from "./tasks.ts";

/** Seedance's clips: taken on at once, made later. */

const ANSWER_MS = 120_000;

/** The first frame sets the shape; without one, the size does. */
function shapeOf({ frames, resolution, ratio }: ClipAsk): Fields {
  if (frames.length > 0) return { resolution };
  // At 1080p and 21:9 this gives 2206 by 946 pixels; an unlisted pair ends in the Refusal below.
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
    // First frames go ahead of last ones, whatever order the ask has them in.
    const frameImages = [...imagesOf("first_frame", "first"), ...imagesOf("last_frame", "last")];
    return { inputs: { frameImages } };
  }
  return references.length > 0 ? { inputs: { referenceImages: references.map(dataUri) } } : {};
}

export function clipBody(ask: ClipAsk, taskUUID: string): Fields {
  // submitClip falls back to an empty id, so a caller that leaves it out is stopped here.
  if (taskUUID === "") throw new Refusal("Runware: no task id; nothing was sent.");
  checkTaskId(taskUUID);
  checkScene(ask, "; nothing was sent.");
  // A clip with frames skips the size lookup in shapeOf, so its resolution has to be checked here.
  // Object.hasOwn keeps inherited names such as toString from passing.
  if (!Object.hasOwn(SEEDANCE_SIZES, ask.resolution)) {
    throw new Refusal(`Seedance 2.5 makes no ${ask.resolution}; nothing was sent.`);
  }
  checkFrames(ask);
  return {
    taskType: "videoInference",
    taskUUID,
    model: RUNWARE_SEEDANCE,
    positivePrompt: ask.prompt,
    duration: ask.durationSec,
    ...shapeOf(ask),
    ...inputsOf(ask),
    settings: { audio: ask.audio },
    numberResults: 1,
    outputType: "URL",
    outputFormat: "MP4",
    includeCost: true,
    deliveryMethod: "async",
  };
}

export const submitClip = async (
  ctx: ProviderContext,
  ask: ClipAsk,
  taskUUID = "",
): Promise<RemoteJob> =>
  sendTask(ctx, clipBody(ask, taskUUID), ANSWER_MS, ({ errors }) => {
    // An error about another task is passed over and the clip counts as taken on; polling tells
    // what became of it.
    const problem = errors.find(isAbout(taskUUID));
    if (problem) throw submitProblem(problem);
    return { id: taskUUID };
  });
