/*
 * Checks how changes made through undoableLine are gathered into undo steps, and how undoNewest
 * takes them back. A step holds the inverses of one turn, the last change first, and is taken only
 * when the Undo has its turn in the folder's line. The tests follow this through the intents sent,
 * the pictures the shots then hold, or the steps themselves. The last two look at the store of
 * steps directly: what it shares with the folder, and how it treats a rewrite reported twice.
 */
import { expect, test } from "vitest";
import type { WindowIntent } from "../../../shared/intents.ts";
import { change } from "../../app/changeLine.ts";
import { undoableLine, undoNewest } from "./changes.ts";
import { episodeView, ID, now, openEpisode, shot } from "./episode.fixture.ts";
import { followWriter, pushUndo, takeUndoStep } from "./undo.ts";

const pick = (shotId: string, takeId: string | null): WindowIntent => ({
  type: "pickForShot",
  productionId: ID,
  slot: "picture",
  shotId,
  takeId,
});
const shots = ["shot_1", "shot_2"].map((id) => shot(id, { picture: `${id}_first` }));

test("what was changed as one is undone as one, the last change first", async () => {
  const { key, intents } = openEpisode(episodeView(shots));
  const line = undoableLine(key);
  await line((apply) => apply(pick("shot_1", "gen_a")));
  // The turn fails after two changes were made. Their inverses are kept all the same, as one step,
  // so that what did go through can be undone.
  const failing = line(async (apply) => {
    await apply(pick("shot_1", "gen_b"));
    await apply(pick("shot_2", "gen_c"));
    throw new Error("No third.");
  });
  await expect(failing).rejects.toThrow("No third.");
  expect(await undoNewest(key)).toBe(true);
  // The first three intents are the changes themselves, and the two after them are the Undo, from
  // the last change back.
  expect(intents().slice(3)).toEqual([pick("shot_2", "shot_2_first"), pick("shot_1", "gen_a")]);
  expect([await undoNewest(key), await undoNewest(key)]).toEqual([true, false]);
  expect(intents().at(-1)).toEqual(pick("shot_1", "shot_1_first"));
});

const [old, drawn] = ["gen_old", "gen_new"];
const refusedFor = (code: "moved_since" | "writing_running") => ({
  ok: false as const,
  rev: 1,
  message: `Refused: ${code}`,
  refusal: { code },
});
const [refused, writing] = [refusedFor("moved_since"), refusedFor("writing_running")];
const full = new Error("The disk is full.");
// The number is the request of the Undo at which the failures begin, and they follow one another
// from there. The two lists are the pictures after this Undo and after the next. The Undo runs
// from shot_3 back to shot_1. With two refusals from request 2, shot_3 is old already, shot_2 is
// refused, and so is drawing shot_3 again: the other two are left for the next Undo. With one
// refusal shot_3 is drawn again and the step is dropped.
test.each([
  ["first change finds a full disk", 1, [full], [drawn, drawn, drawn], [old, old, old]],
  ["first change is for after a writing", 1, [writing], [drawn, drawn, drawn], [old, old, old]],
  ["changes are refused both ways", 2, [refused, refused], [drawn, drawn, old], [old, old, old]],
  ["second change is refused", 2, [refused], [drawn, drawn, drawn], [drawn, drawn, drawn]],
  ["second change finds a full disk", 2, [full, full], [drawn, drawn, old], [old, old, old]],
])(
  "an Undo whose %s is made whole, not at all or by the next",
  async (_, nth, failures, then, afterNext) => {
    const ids = ["shot_1", "shot_2", "shot_3"];
    const { key, answers } = openEpisode(episodeView(ids.map((id) => shot(id, { picture: old }))));
    const pictures = () => now().productions[0]?.sequences[0]?.shots.map(({ picture }) => picture);
    await undoableLine(key)(async (make) => {
      for (const id of ids) await make(pick(id, drawn));
    });
    const { apply } = answers;
    let asked = 0;
    answers.apply = (envelope) => {
      asked += 1;
      // Before the nth request and after the last failure this finds nothing, and the usual answer
      // is given.
      const failure = failures[asked - nth];
      if (failure instanceof Error) throw failure;
      return failure ?? apply(envelope);
    };
    await expect(undoNewest(key)).rejects.toThrow(failures[0]?.message);
    expect(pictures()).toEqual(then);
    await undoNewest(key);
    expect(pictures()).toEqual(afterNext);
  },
);

test("an Undo takes back what was still being saved when it was pressed", async () => {
  const { key, intents } = openEpisode(episodeView(shots));
  const line = undoableLine(key);
  await line((apply) => apply(pick("shot_1", "gen_a")));
  // Sent past the undoable line, so it leaves no step of its own.
  void change({ type: "acceptPlan" });
  void line((apply) => apply(pick("shot_2", "gen_b")));
  // Nothing was awaited in between: the Undo queues behind both changes, and by its turn the step
  // of shot_2 is the newest.
  await undoNewest(key);
  expect(intents().at(-1)).toEqual(pick("shot_2", "shot_2_first"));
});

test("of the records in an Undo, only what it changes is a copy", () => {
  const { key } = openEpisode(episodeView(shots));
  // The clone shares no object with the folder, so the identity checked at the end can only come
  // from pushUndo.
  const [record] = structuredClone(now().productions);
  const [first, second] = record?.sequences[0]?.shots ?? [];
  if (!record || !first || !second) throw new Error("no shots");
  first.description = "As it was";
  const records = { productions: [{ id: ID, record }] };
  const inverse = { type: "restoreShowRecords", records, expect: records } as const;
  pushUndo(key, inverse);
  const [kept] = takeUndoStep(key) ?? [];
  expect(kept).toEqual(inverse);
  const shotsKept =
    kept?.type === "restoreShowRecords"
      ? kept.records.productions?.[0]?.record?.sequences[0]?.shots
      : undefined;
  // The second shot was not altered, so the step holds the folder's own object in place of the
  // clone's.
  expect(shotsKept?.[1]).toBe(now().productions[0]?.sequences[0]?.shots[1]);
});

test("a rewrite that the page finds as it begins, and is told of too, is undone once", () => {
  const view = episodeView(shots);
  const undo = { root: view.root, productionId: ID, inverse: pick("shot_1", "gen_a") };
  const { key, tell } = openEpisode(view, {}, { undos: [{ runId: "run_1", ...undo }] });
  followWriter();
  const done = { type: "done", text: "", result: null, costUsd: 0, model: "" } as const;
  tell("onAgent", { ...done, runId: "run_1", undo });
  // The same inverse under another run is a step of its own: run_1 counts once and run_2 once,
  // which makes two.
  tell("onAgent", { ...done, runId: "run_2", undo });
  const steps = [takeUndoStep(key), takeUndoStep(key), takeUndoStep(key)];
  expect(steps).toEqual([[undo.inverse], [undo.inverse], undefined]);
});
