import { type Job, type Jobs, Refused } from "./exchange.ts";

/** The work that services do after they have answered. A job takes at least `workMs`, and as long as its output needs to be made. */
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
