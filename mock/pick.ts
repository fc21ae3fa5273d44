import { fnv } from "../shared/fingerprint.ts";

/** One of them: always the same one for the same words. */
export const pick = <T>(from: readonly T[], words: string): T | undefined =>
  from[Number.parseInt(fnv(words), 16) % from.length];
