import type { ProjectView } from "../../../shared/folder.ts";

/** What the creator is told of records that the pages lack. */
export interface ProblemNote {
  /** Files that don't read, or that are other versions of an episode. */
  what: "damaged" | "versions";
  count: number;
  first: string;
  /** The first names. */
  files: string;
  /** The episode that the first one is another version of. */
  title: string;
}

const NAMED = 2;

export function problemNotes(project: ProjectView): ProblemNote[] {
  const { away, folder } = project;
  // What only a newer Mivo reads is not damaged, and nobody can mend a file of a folder that is not in its place.
  if (away || (!folder.writer && folder.newer)) return [];
  // An unfinished change is finished at the next opening, unless its records were changed since.
  const problems = project.problems.filter(({ kind }) => kind !== "pending");
  return (["damaged", "versions"] as const).flatMap((what) => {
    const these = problems.filter(({ about }) => (about !== undefined) === (what === "versions"));
    const [first] = these;
    if (!first) return [];
    const { file, about = "" } = first;
    const shown = project.productions.find(({ id }) => about.endsWith(`/${id}.json`));
    const names = these.slice(0, NAMED).map((one) => one.file);
    const files = names.join(", ") + (these.length > NAMED ? "…" : "");
    return { what, count: these.length, first: file, files, title: shown?.title || about };
  });
}
