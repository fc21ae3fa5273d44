/*
 * Checks the undo of a crew change in its two steps: the show's change is taken back first, and
 * the crew that was saved with it is removed after that. The bridge is a fake whose answers each
 * test sets, and `desk.asked` tells which calls reached it. The cases go through the answers to
 * the removal and two refusals of the first step.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { OwnCrewResult } from "../../../shared/crews/ownAsks.ts";
import type { RefusalRecord, WindowIntent } from "../../../shared/intents.ts";
import { fakeBridge } from "../../app/bridge.fixture.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { setFolderSnapshot } from "../../app/folder.ts";
import { undoCrewChange } from "./crewUndo.ts";

const inverse: WindowIntent = { type: "acceptPlan" };
const saved = { id: "crew_000000000001", rev: 2, name: "Night" };
let desk: ReturnType<typeof fakeBridge>;

beforeEach(() => {
  desk = fakeBridge();
  // What a change is answered with is in the window's view by then.
  desk.answers.apply = ({ rev }) => {
    setFolderSnapshot(folderView({ rev: rev + 1 }));
    return { ok: true, rev: rev + 1, inverse: null };
  };
  vi.stubGlobal("mivo", desk.mivo);
  setFolderSnapshot(folderView());
});

const refused = (code: string) => ({ ok: false, code, message: "" }) as const;

// A crew that is already gone counts as undone, since nothing is left to remove. The other two
// refusals leave it in the list, and the words say so.
test.each<[OwnCrewResult<object>, string]>([
  [{ ok: true }, "Undone."],
  [refused("own_crew_gone"), "Undone."],
  [refused("crew_moved"), "Undone. Night was changed since, and stays in your crews."],
  [refused("unwritable"), "Undone. Night could not be taken out of your crews: delete it there."],
])("a crew that was saved with the change goes with it: %o", async (answer, words) => {
  desk.answers.removeOwnCrew = () => answer;
  const forget = vi.fn();
  expect(await undoCrewChange({ inverse, saved }, forget)).toBe(words);
  expect(forget).toHaveBeenCalledOnce();
  expect(desk.asked("removeOwnCrew")).toEqual([[{ id: saved.id, rev: 2 }]]);
});

// The number is how often `forget` runs: a stale change can't be undone any more, but one that met
// a busy writer can be tried again.
test.each<[RefusalRecord["code"], number]>([
  ["stale", 1],
  ["writing_running", 0],
])("a show that is %s keeps the saved crew", async (code, forgotten) => {
  const refusal = { code } as RefusalRecord;
  desk.answers.apply = () => ({ ok: false, rev: 1, refusal, message: "Not now." });
  const forget = vi.fn();
  await expect(undoCrewChange({ inverse, saved }, forget)).rejects.toThrow("Not now.");
  expect(forget).toHaveBeenCalledTimes(forgotten);
  expect(desk.asked("removeOwnCrew")).toEqual([]);
});
