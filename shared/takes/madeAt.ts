import type { Take } from "../records.ts";

/** When a take was made. It is dated after all those of its folder, and one of them may be ahead of the clock. */
export const madeAt = ({ createdAt, finishedAt = createdAt }: Take): string =>
  createdAt < finishedAt ? createdAt : finishedAt;
