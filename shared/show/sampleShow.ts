import type { FormatId } from "../records.ts";

/** A sample show as the manifest lists it. Its media paths lie below its folder. */
export interface SampleShow {
  id: string;
  title: string;
  format: FormatId;
  logline: string;
  poster: string;
  episodes: { n: number; title: string; seconds: number; cut: string; costUsd: number }[];
  totalUsd: number;
}
