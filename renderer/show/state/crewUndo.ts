import type { OwnCrewResult } from "../../../shared/crews/ownAsks.ts";
import type { WindowIntent } from "../../../shared/intents.ts";
import type { Show } from "../../../shared/records.ts";
import { same } from "../../../shared/values.ts";
import { change } from "../../app/changeLine.ts";
import { isWritingRunningRefusal } from "../../app/folder.ts";
import { translate } from "../../app/words.ts";
import type { AdjustDone } from "../adjust/target.ts";
import { refreshOwnCrews } from "./ownCrews.ts";

/** The way back from a change of a show's crew, and from the crew of the creator's own that was saved with it. */
export type CrewUndo = Omit<AdjustDone, "text">;

/** Whether the show still has the crew that the change gave it: main takes back nothing over a later one. */
export const isUndoable = (inverse: WindowIntent | null | undefined, { crew }: Show): boolean =>
  inverse?.type !== "restoreShowRecords" || same(inverse.expect.show?.crew, crew);

/**
 * Answers the words for the creator; nothing when another folder is open by then. `forget` runs once there is no more
 * to undo. While the writer is at work it stays for later.
 */
export async function undoCrewChange(
  { inverse, saved }: CrewUndo,
  forget: () => void,
): Promise<string | undefined> {
  try {
    if (inverse && !(await change(inverse))) return undefined;
  } catch (error) {
    if (!isWritingRunningRefusal(error)) forget();
    throw error;
  }
  forget();
  return saved ? removeSaved(saved) : translate("show:crewMenu.undone");
}

async function removeSaved({ id, rev, name }: NonNullable<CrewUndo["saved"]>): Promise<string> {
  const removed: OwnCrewResult<object> = await mivo
    .removeOwnCrew({ id, rev })
    .catch((error) => ({ ok: false, code: "", message: String(error) }));
  const entry = (await refreshOwnCrews()).find((one) => one.id === id);
  if (removed.ok || removed.code === "own_crew_gone") return translate("show:crewMenu.undone");
  const kept = { name: (entry?.readable && entry.file.crew.name) || name };
  return removed.code === "crew_moved"
    ? translate("show:crewMenu.undoKept", kept)
    : translate("show:crewMenu.undoKeptStuck", kept);
}
