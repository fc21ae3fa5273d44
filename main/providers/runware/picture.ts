/*
 * Checks a picture ask, sends it as one Runware task and waits for the image in the same answer. A
 * bad ask makes pictureBody throw before sendTask is called. pictureIn then reads the answer,
 * where a missing image becomes Uncertain rather than a Refusal, since the task may have been
 * charged and can still be asked about by its id.
 */
import { RUNWARE_SEEDREAM, SEEDREAM_SIZES } from "../../../shared/catalog/entries.ts";
import { sizeOf } from "../../../shared/catalog/sizes.ts";
import { listedSize, SEEDREAM_REFERENCES_MAX } from "../bytedance.ts";
import type { Made, PictureAsk, ProviderContext } from "../contracts.ts";
import { Refusal, Uncertain } from "../failures.ts";
import { costOf, dataUri, type Fields } from "../fields.ts";
import { submitProblem } from "./problems.ts";
import { checkTaskId, sendTask } from "./sending.ts";
import { isAbout, type Rows } from "./tasks.ts";

/** Seedream's pictures: made while the desk waits. */

const ANSWER_MS = 300_000;

export function pictureBody(
  { prompt, ratio, resolution, references }: PictureAsk,
  taskUUID: string,
): Fields {
  // A 2K picture at 3:2 comes to 2496 by 1664 pixels; an unlisted pair leaves no size and is
  // refused below.
  const size = sizeOf(listedSize(SEEDREAM_SIZES, resolution, ratio) ?? "");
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
  // A row under this id wins wherever it stands in the list. Failing that the first row is taken,
  // so an answer that leaves the id out still counts.
  const row = results.find((each) => each.taskUUID === taskUUID) ?? other;
  const problem = errors.find(isAbout(taskUUID));
  // With a row at hand the problem doesn't end the ask here: the row may hold a picture that was
  // paid for.
  if (problem && !row) throw submitProblem(problem);
  const base64 = row?.imageBase64Data;
  if (typeof base64 !== "string") {
    throw new Uncertain(
      row?.status === "processing"
        ? "Runware is still making the picture; Mivo asks about it by its task id, nothing is sent again."
        : "Runware accepted the picture but returned none; Mivo asks about it by its task id.",
    );
  }
  const costUsd = costOf(row);
  const data = Buffer.from(base64, "base64");
  // Buffer.from doesn't throw on bad base64, so the length has to tell whether anything came. The
  // cost goes along, as the money may be spent.
  if (data.length === 0) throw new Uncertain("Runware returned an empty picture.", costUsd);
  return { data, costUsd };
}

export const picture = async (
  ctx: ProviderContext,
  ask: PictureAsk,
  taskUUID = "",
): Promise<Made> =>
  sendTask(ctx, pictureBody(ask, taskUUID), ANSWER_MS, (rows) => pictureIn(rows, taskUUID));
