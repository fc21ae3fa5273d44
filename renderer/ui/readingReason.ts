/*
 * Several reasons may hold at once, and the order of the checks decides which one is told.
 */
import type { ProjectView } from "../../shared/folder.ts";

export type ReadingReason = "away" | "sample" | "newer" | "full" | "linked" | "held";

/** Why an open folder is only read, if it is. */
export function readingReason(project: ProjectView | null): ReadingReason | undefined {
  if (!project) return undefined;
  if (project.away) return "away";
  if (project.file.sample) return "sample";
  // With a writer, newer, linked and full no longer count.
  if (project.folder.writer) return undefined;
  if (project.folder.newer) return "newer";
  if (project.folder.linked) return "linked";
  return project.folder.full ? "full" : "held";
}
