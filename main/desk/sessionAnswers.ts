import { join } from "node:path";
import type { ProjectFile } from "../../shared/records.ts";
import { isRecordId } from "../../shared/rules.ts";
import { isRecord } from "../../shared/values.ts";
import { readJson } from "../store/recordFiles.ts";

/** What the creator answered in a folder before the first spending there. The desk only reads it. */

interface SessionAnswer {
  spending?: "none" | "budget";
}

export interface Sessions {
  read(folderId: string): SessionAnswer;
  /** A folder with a show counts as answered. */
  spendingAnswered(file: ProjectFile): boolean;
}

export function createSessions(profile: string): Sessions {
  function read(folderId: string): SessionAnswer {
    const answer = isRecordId(folderId)
      ? readJson(join(profile, "session", `${folderId}.json`))
      : null;
    const spending = isRecord(answer) ? answer.spending : undefined;
    return spending === "none" || spending === "budget" ? { spending } : {};
  }

  return {
    read,
    spendingAnswered: ({ id, show }) => Boolean(show) || read(id).spending !== undefined,
  };
}
