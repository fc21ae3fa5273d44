import { Refused, type Reply, type Turn } from "./exchange.ts";

/** Work that a service does after it has answered. */

export interface Job {
  id: string;
  costUsd: number;
  mediaType: "image/png" | "video/mp4";
  turn: Turn;
  /** Makes the output, or has it from before. */
  output: () => Promise<Uint8Array>;
  readyAt: number;
}

export type JobState = "running" | "done" | "failed";

export interface Jobs {
  start(job: Omit<Job, "readyAt">): Job;
  /** Undefined: the service knows no such job, or no longer. */
  find(id: string): Job | undefined;
  stateOf(job: Job): Promise<JobState>;
  /** The output as a download. */
  file(id: string): Promise<Reply>;
}

/** A job takes at least `workMs`, and as long as its output needs to be made. */
export function createJobs(workMs: number): Jobs {
  const jobs = new Map<string, Job>();
  const find = (id: string): Job | undefined => {
    const job = jobs.get(id);
    return job?.turn.job === "vanishes" ? undefined : job;
  };
  return {
    find,
    start(started) {
      const { turn, output } = started;
      const job = {
        ...started,
        output: async () => turn.media ?? output(),
        readyAt: Date.now() + workMs,
      };
      jobs.set(job.id, job);
      // Begins at once. A failure is told to whoever asks about the job.
      job.output().catch(() => {});
      return job;
    },
    async stateOf(job) {
      if (Date.now() < job.readyAt) return "running";
      if (job.turn.job === "fails") return "failed";
      return job.output().then(
        () => "done",
        () => "failed",
      );
    },
    async file(id) {
      const job = find(id);
      if (!job) throw new Refused(404, `There is no file ${id}.`);
      return { bytes: await job.output(), mediaType: job.mediaType };
    },
  };
}
