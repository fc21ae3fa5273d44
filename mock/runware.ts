/*
 * Turns the first task of a body posted to /v1 into a route: an operation and a function that
 * makes the reply later. The server picks the scripted turn by that operation first, so nothing is
 * charged or started until `answer` runs. Pictures and clips are priced, charged and started as
 * jobs under the asker's task id; a picture comes back in the same reply, while a clip is fetched
 * by asking again with its id. Task problems are replies with an `errors` list, but an unknown
 * model or clip size throws `Refused`.
 */
import { RUNWARE_MODELS, RUNWARE_SEEDANCE, RUNWARE_SEEDREAM } from "../shared/catalog/entries.ts";
import { estimateImage, estimateVideo } from "../shared/catalog/estimates.ts";
import { dimensions, sizesAt } from "../shared/catalog/sizes.ts";
import type { MediaModel } from "../shared/catalog/types.ts";
import {
  type Asked,
  bearer,
  type ClipOrder,
  type Desk,
  dataOf,
  type Fields,
  fields,
  list,
  Refused,
  type Reply,
  type Route,
  type Service,
  type Turn,
  text,
} from "./exchange.ts";
import { isClip } from "./jobs.ts";
import { shapeOf } from "./media.ts";

/** Runware: every request is a list of tasks, posted to one address, each under an id of the asker's. */

const modelOf = (id: string): MediaModel => {
  const model = RUNWARE_MODELS.find((entry) => entry.id === id);
  if (!model) throw new Refused(400, `No model ${id}`);
  return model;
};

/** Of a clip that is asked by its size alone. */
function resolutionOf({ sizes = [], resolutions }: MediaModel, size: string): string {
  // The size must match exactly as "width x height" text; if two resolutions offered the same
  // size, the one listed earlier would win.
  const resolution = resolutions.find((each) =>
    sizesAt(each, sizes, resolutions).some(({ width, height }) => `${width}x${height}` === size),
  );
  if (!resolution) throw new Refused(400, `No clip of ${size}`);
  return resolution;
}

const rows = (data: Fields): Reply => ({ json: { data: [data] } });
/**
 * The cost is read from the task itself, so a caller that has charged something puts the sum into
 * a copy of the task first.
 */
const problem = ({ taskUUID, taskType, cost }: Fields, code: string, message: string): Reply => ({
  json: { errors: [{ code, message, taskUUID, taskType, cost }] },
});

/** Above this a picture is a 2K one. */
const STANDARD_PIXELS = 2_360_000;

/** A picture is kept under its id too: whoever lost the answer asks for it. */
async function picture(task: Fields, desk: Desk, turn: Turn): Promise<Reply> {
  const prompt = text(task.positivePrompt);
  const width = Number(task.width);
  const height = Number(task.height);
  const references = list(fields(task.inputs).referenceImages).length;
  // 1024 × 1024 is 1,048,576 pixels and priced as 1K; 2048 × 2048 is 4,194,304 and priced as 2K.
  // Exactly the limit still counts as 1K.
  const resolution = width * height > STANDARD_PIXELS ? "2K" : "1K";
  const usd = estimateImage(modelOf(RUNWARE_SEEDREAM), resolution, references) ?? 0;
  // What is charged may differ from the estimate: a turn can set its own cost, and a turn with
  // `job` costs 0 unless it does. The returned sum goes into both the job and the reply, so they
  // agree with the account.
  const costUsd = desk.charge({ operation: "picture", model: RUNWARE_SEEDREAM, prompt, usd }, turn);
  const note = `Seedream 5.0 Pro · ${width} × ${height} · ${references} references`;
  const job = desk.jobs.start({
    id: text(task.taskUUID),
    costUsd,
    turn,
    order: { prompt, note, width, height },
  });
  // The job is already started here, so the task id is spent although the reply is an error.
  if (turn.job) {
    const failed = { ...task, cost: costUsd };
    return problem(failed, "inferenceFailed", "The picture could not be made.");
  }
  const imageBase64Data = Buffer.from(await desk.jobs.output(job)).toString("base64");
  return rows({ ...taskOf(task), imageBase64Data, cost: costUsd });
}

function clip(task: Fields, desk: Desk, turn: Turn): Reply {
  const prompt = text(task.positivePrompt);
  const inputs = fields(task.inputs);
  const frames = list(inputs.frameImages).map(fields);
  const first = frames.find(({ frame }) => frame === "first");
  // Stays undefined when no frame is marked "first"; the size then comes from the task's width and
  // height.
  const firstFrame = first && dataOf(first.image);
  const seconds = Number(task.duration);
  const sound = fields(task.settings).audio === true;
  const model = modelOf(RUNWARE_SEEDANCE);
  const size = firstFrame
    ? dimensions(text(task.resolution), shapeOf(firstFrame), model.sizes, model.resolutions)
    : { width: Number(task.width), height: Number(task.height) };
  // A task with a first frame names its resolution; one without may give only a size, from which
  // the resolution is looked up.
  const resolution = text(task.resolution) || resolutionOf(model, `${task.width}x${task.height}`);
  const usd = estimateVideo(model, {
    resolution,
    ratio: `${size.width}:${size.height}`,
    durationSec: seconds,
    audio: sound,
    hasFrame: frames.length > 0,
    frames: frames.length,
    references: list(inputs.referenceImages).length,
  });
  const order: ClipOrder = {
    prompt,
    note: `Seedance 2.5 · ${resolution} · ${seconds} s`,
    seconds,
    sound,
    firstFrame,
    ...size,
  };
  // Charged before the job starts, because the job keeps the cost that later polls report.
  const costUsd = desk.charge(
    { operation: "clip", model: RUNWARE_SEEDANCE, prompt, usd: usd ?? 0 },
    turn,
  );
  desk.jobs.start({ id: text(task.taskUUID), costUsd, turn, order });
  return rows(taskOf(task));
}

const taskOf = ({ taskType, taskUUID }: Fields) => ({ taskType, taskUUID });

const unknown = (task: Fields): Reply => problem(task, "taskNotFound", "No task has this id.");

/** Clips wait to be fetched. A picture was answered at once. */
async function poll(task: Fields, { jobs, origin }: Desk): Promise<Reply> {
  const job = jobs.find(text(task.taskUUID));
  // A picture's id is answered as unknown here, even though its job exists.
  if (!job || !isClip(job.order)) return unknown(task);
  const { id, costUsd: cost } = job;
  const row = { taskType: "videoInference", taskUUID: id };
  switch (await jobs.stateOf(job)) {
    case "running":
      return rows({ ...row, status: "processing" });
    // A failed clip is still a data row, with the error inside it, unlike the `errors` list of a
    // failed picture.
    case "failed": {
      const error = { code: "inferenceFailed", message: "The task could not be done." };
      return rows({ ...row, status: "error", cost, error });
    }
    case "done":
      // The origin already ends in the provider's id, so this link comes back to the files branch
      // of `runware`.
      return rows({ ...row, status: "success", cost, videoURL: `${origin}/files/${id}` });
  }
}

/** What was asked and answered, also at once. */
async function details(task: Fields, { jobs, origin }: Desk): Promise<Reply> {
  const job = jobs.find(text(task.taskUUID));
  const state = job && (await jobs.stateOf(job));
  // A job that is still running is reported like an id that nobody used.
  if (!job || state === "running") return unknown(task);
  const { id, costUsd: cost } = job;
  const made = {
    taskType: "imageInference",
    taskUUID: id,
    cost,
    imageURL: `${origin}/files/${id}`,
  };
  const error = {
    code: "inferenceFailed",
    message: "The task could not be done.",
    taskUUID: id,
    cost,
  };
  const response = [state === "done" ? { data: [made], error: null } : { data: [], error }];
  return rows({ ...taskOf(task), request: [], response });
}

function balance(task: Fields, { account: { credits, used } }: Desk): Reply {
  // `used` grows with each charge: 100 credits with 0.25 used leave 99.75.
  const balance = { amount: credits - used, freeBalance: 0, currency: "USD" };
  return rows({ ...taskOf(task), balance });
}

/** A task id serves once. */
function generate(task: Fields, desk: Desk, operation: "picture" | "clip"): Route {
  const id = text(task.taskUUID);
  // Looked up while routing, so a repeated id starts no second job and costs nothing; the request
  // still counts as its operation and uses up a scripted turn.
  if (desk.jobs.find(id)) {
    const answer = () => problem(task, "conflictTaskUUID", "The task id was used before.");
    return { operation, answer };
  }
  const work = operation === "picture" ? picture : clip;
  return { operation, answer: (turn) => work(task, desk, turn) };
}

function routeOf({ body }: Asked, desk: Desk): Route | undefined {
  // Only the first task of the list is read.
  const task = fields(list(body)[0]);
  switch (task.taskType) {
    case "imageInference":
      return generate(task, desk, "picture");
    case "videoInference":
      return generate(task, desk, "clip");
    case "getResponse":
      return { operation: "poll", answer: () => poll(task, desk) };
    case "getTaskDetails":
      return { operation: "poll", answer: () => details(task, desk) };
    case "accountManagement":
      return { operation: "account", answer: () => balance(task, desk) };
    default:
      // Without a route the server answers 404.
      return undefined;
  }
}

export const runware: Service = (asked, desk) => {
  const [, file] = /^\/files\/(.+)$/.exec(asked.path) ?? [];
  // Matched before `bearer` runs, so a file link is answered without that check.
  if (file) return { operation: "file", answer: () => desk.jobs.file(file) };
  bearer(asked);
  return asked.path === "/v1" ? routeOf(asked, desk) : undefined;
};
