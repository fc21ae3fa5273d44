import { type ClipOrder, type Job, type Jobs, type PictureOrder, Refused } from "./exchange.ts";
import { drawPicture, filmClip } from "./media.ts";
import type { Memory } from "./memory.ts";

export const isClip = (order: PictureOrder | ClipOrder): order is ClipOrder => "seconds" in order;

/** Made once, however often it is asked for. */
const output = async ({ turn, order }: Job): Promise<Uint8Array> =>
  turn.media ?? (isClip(order) ? filmClip(order) : drawPicture(order));

/** The work that services do after they have answered. A job takes at least `workMs`, and as long as its output needs to be made. */
export function createJobs(workMs: number, memory: Memory<Job>): Jobs {
  const find = (id: string): Job | undefined => {
    const job = memory.get(id);
    return job?.turn.job === "vanishes" ? undefined : job;
  };
  return {
    find,
    output,
    start(started) {
      const job = { ...started, readyAt: Date.now() + workMs };
      memory.set(job.id, job);
      // Begins at once. A failure is told to whoever asks about the job.
      output(job).catch(() => {});
      return job;
    },
    async stateOf(job) {
      if (Date.now() < job.readyAt) return "running";
      if (job.turn.job === "fails") return "failed";
      return output(job).then(
        () => "done",
        () => "failed",
      );
    },
    async file(id) {
      const job = find(id);
      if (!job) throw new Refused(404, `There is no file ${id}.`);
      const mediaType = isClip(job.order) ? "video/mp4" : "image/jpeg";
      return { bytes: await output(job), mediaType };
    },
  };
}
