import type { ProjectView } from "../../shared/folder.ts";
import { spendOf } from "../../shared/takes/spend.ts";

/** An open folder; what was spent there follows from its records. */
export const folderView = (members: Partial<ProjectView> = {}): ProjectView => {
  const view: Omit<ProjectView, "spend"> = {
    root: "/Users/ana/Movies/Mivo/Last Boat Home",
    identity: "1 1",
    file: {
      schema: 1,
      id: "prj_1",
      createdAt: "2026-01-01T00:00:00.000Z",
      channel: {
        name: "Last Boat Home",
        tagline: "",
        audience: "",
        promise: "",
        voice: "",
        destinations: [],
      },
    },
    bible: [],
    characters: [],
    productions: [],
    generations: [],
    drafts: [],
    likeness: { schema: 1, entries: {} },
    problems: [],
    rev: 1,
    folder: { writer: true },
    ...members,
  };
  return { spend: spendOf(view.generations), ...view };
};
