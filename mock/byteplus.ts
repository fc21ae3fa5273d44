/*
 * Answers as ModelArk does: a picture comes back in the reply itself, while a clip takes three
 * requests. `clip` starts a job and returns its id, `poll` reports the state of that job and, once
 * done, the address of the file, and `clipFile` serves it. The jobs live on the desk, which links
 * the three steps by id.
 */
import { randomUUID } from "node:crypto";
import { SEEDANCE_DIRECT, SEEDREAM_DIRECT } from "../shared/catalog/entries.ts";
import { dimensions, sizeOf } from "../shared/catalog/sizes.ts";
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
  type Service,
  type Turn,
  text,
} from "./exchange.ts";
import { drawPicture, shapeOf } from "./media.ts";

/** BytePlus ModelArk: pictures at once, clips as tasks. It bills by tokens and names no amounts. */

const TASKS = "/api/v3/contents/generations/tasks";

/** What it reports: nothing, unless a test has it name a cost. */
const usageOf = ({ costUsd }: Turn) => ({
  usage: { total_tokens: 1, ...(costUsd !== undefined && { cost: costUsd }) },
});

/**
 * Media set on the turn replaces the drawing. The charge comes after the bytes are ready, so a
 * drawing that fails charges nothing.
 */
async function picture({ body }: Asked, desk: Desk, turn: Turn): Promise<Reply> {
  const ask = fields(body);
  if (ask.model !== SEEDREAM_DIRECT) throw new Refused(404, `The model ${ask.model} is not found.`);
  const prompt = text(ask.prompt);
  const asked = text(ask.size);
  // A size that `sizeOf` does not resolve is measured as a square.
  const size = sizeOf(asked) ?? dimensions(asked, "1:1");
  const note = `Seedream 5.0 Pro · ${asked} · ${list(ask.image).length} references`;
  const bytes = turn.media ?? (await drawPicture({ prompt, note, ...size }));
  desk.charge({ operation: "picture", model: SEEDREAM_DIRECT, prompt, usd: 0 }, turn);
  const b64_json = Buffer.from(bytes).toString("base64");
  return { json: { model: ask.model, data: [{ b64_json, size: asked }], ...usageOf(turn) } };
}

function clip({ body }: Asked, desk: Desk, turn: Turn): Reply {
  const ask = fields(body);
  if (ask.model !== SEEDANCE_DIRECT) throw new Refused(404, `The model ${ask.model} is not found.`);
  const content = list(ask.content).map(fields);
  const prompt = text(content.find(({ type }) => type === "text")?.text);
  const first = content.find(({ role }) => role === "first_frame");
  const firstFrame = first && dataOf(fields(first.image_url).url);
  // A first frame decides the shape of the clip, and the ratio asked for counts only without one.
  const ratio = firstFrame ? shapeOf(firstFrame) : text(ask.ratio);
  const resolution = text(ask.resolution);
  const seconds = Number(ask.duration);
  const order: ClipOrder = {
    prompt,
    seconds,
    sound: ask.generate_audio === true,
    firstFrame,
    note: `Seedance 2.5 · ${resolution} · ${seconds} s`,
    ...dimensions(resolution, ratio),
  };
  const id = `cgt-${randomUUID()}`;
  // Charged when ordered, not when done; the job keeps the cost and the turn for later requests.
  const costUsd = desk.charge({ operation: "clip", model: SEEDANCE_DIRECT, prompt, usd: 0 }, turn);
  desk.jobs.start({ id, costUsd, turn, order });
  return { json: { id } };
}

async function poll(id: string, { jobs, origin }: Desk): Promise<Reply> {
  const job = jobs.find(id);
  if (!job) throw new Refused(404, `The task ${id} is not found.`);
  // Usage comes from the turn that ordered the clip, not from the one that polls.
  const task = { id, model: SEEDANCE_DIRECT, ...usageOf(job.turn) };
  switch (await jobs.stateOf(job)) {
    case "running":
      return { json: { ...task, status: "running" } };
    case "failed": {
      const error = { code: "InternalServiceError", message: "The video could not be made." };
      return { json: { ...task, status: "failed", error } };
    }
    case "done": {
      const video_url = `${origin}/files/${id}.mp4?X-Tos-Signature=signed`;
      // `readyAt` is in milliseconds and the reply in whole seconds: 5,900 becomes 5.
      const updated_at = Math.floor(job.readyAt / 1000);
      return { json: { ...task, status: "succeeded", content: { video_url }, updated_at } };
    }
  }
}

/** The address of a clip is good for a day, its task for seven. */
const SIGNED_MS = 24 * 60 * 60_000;

function clipFile(id: string, { jobs }: Desk): Promise<Reply> {
  // An unknown id counts as ready at 0, in 1970, so it is refused below as expired rather than as
  // not found.
  const { readyAt = 0 } = jobs.find(id) ?? {};
  if (Date.now() > readyAt + SIGNED_MS) throw new Refused(403, "Request has expired");
  return jobs.file(id);
}

export const byteplus: Service = (asked, desk) => {
  const { method, path } = asked;
  // Files are matched before the key is checked, because the address of a clip is fetched without
  // one.
  const [, file] = /^\/files\/(.+)\.mp4$/.exec(path) ?? [];
  if (file) return { operation: "file", answer: () => clipFile(file, desk) };
  bearer(asked);
  if (path === "/api/v3/images/generations") {
    return { operation: "picture", answer: (turn) => picture(asked, desk, turn) };
  }
  if (path === TASKS) {
    return method === "POST"
      ? { operation: "clip", answer: (turn) => clip(asked, desk, turn) }
      : { operation: "account", answer: () => ({ json: { items: [], total: 0 } }) };
  }
  // What follows the slash is the id: a path ending in "/tasks/cgt-1" polls "cgt-1", and an empty
  // id matches nothing.
  const id = path.startsWith(`${TASKS}/`) ? path.slice(TASKS.length + 1) : "";
  return id === "" ? undefined : { operation: "poll", answer: () => poll(id, desk) };
};
