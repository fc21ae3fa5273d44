/*
 * Runs pickLanded on an opened test episode and reads from the sent intents which takes were
 * chosen, and in what order. The picks go through the same folder line as the creator's own
 * changes, so the order of calls in a test decides who comes first. pickLanded returns before its
 * picks are made, which is why the tests settle before they look at the intents. The set of
 * awaited slots is looked at separately, since a pick that succeeds does not update it by itself.
 */
import { beforeEach, expect, test } from "vitest";
import { newShowCrew } from "../../../shared/crews/copies.ts";
import type { ApplyAnswer, WindowIntent } from "../../../shared/intents.ts";
import { change } from "../../app/changeLine.ts";
import { markReplacements, replacementsKey } from "../../takes/replacements.ts";
import { show } from "../../takes/takes.fixture.ts";
import { awaitedSlots, pickLanded } from "./autoPick.ts";
import { actOnce, type EpisodeEdits, undoableLine, undoNewest } from "./changes.ts";
import { chooseTake } from "./choices.ts";
import {
  dataNow,
  episodeView,
  ID,
  now,
  openEpisode,
  pictureFor,
  push,
  shot,
} from "./episode.fixture.ts";
import type { EpisodeKey } from "./episodeStore.ts";

/**
 * pickLanded gives no promise to wait for, so a short timer lets the chained picks run out.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5));
const picked = (intents: WindowIntent[]) =>
  intents.map((intent) => (intent.type === "pickForShot" ? intent.takeId : intent.type));
/**
 * The same undoable line that the page's edits use, but without the toast that would tell a
 * failure.
 */
const actsOf = (key: EpisodeKey): Pick<EpisodeEdits, "act"> => ({
  act: (...made) => actOnce(undoableLine(key), ...made),
});
/**
 * A minute ahead, so that a take made with it is later than a mark set at the current time during
 * a test.
 */
const createdAt = new Date(Date.now() + 60_000).toISOString();

let view: ReturnType<typeof episodeView>;
beforeEach(() => {
  view = episodeView([shot("shot_1"), shot("shot_2")], {
    generations: [pictureFor("shot_1", "gen_1"), pictureFor("shot_2", "gen_2")],
  });
});

test("landed pictures are picked, and a change of the creator's waits for one of them alone", async () => {
  const { key, intents } = openEpisode(view);
  pickLanded(now(), ID);
  expect([...awaitedSlots(key)]).toEqual(["picture:shot_1", "picture:shot_2"]);
  // The first one is in the line by now.
  await Promise.resolve();
  // The second pick joins the line only when the first is done, so this change, which joins in
  // between, goes before gen_2.
  await change({ type: "acceptPlan" });
  await settle();
  expect(picked(intents())).toEqual(["gen_1", "acceptPlan", "gen_2"]);
  // Only this second call takes the chosen slots out of the awaited set.
  pickLanded(now(), ID);
  expect(awaitedSlots(key).size).toBe(0);
  // No replacement was marked for these slots, so their picks left no undo step.
  expect(await undoNewest(key)).toBe(false);
});

test("a slot that the creator emptied stays empty, and is no longer waited for", async () => {
  const { key, intents } = openEpisode(view);
  pickLanded(now(), ID);
  await settle();
  await change({
    type: "pickForShot",
    productionId: ID,
    slot: "picture",
    shotId: "shot_1",
    takeId: null,
  });
  // The same pick is still noted as chosen in `tries`, so the emptied slot is not filled again.
  pickLanded(now(), ID);
  await settle();
  expect(picked(intents())).toEqual(["gen_1", "gen_2", null]);
  expect(awaitedSlots(key).size).toBe(0);
});

test("a take that the creator chooses as another one lands stays", async () => {
  const { intents } = openEpisode(view);
  void change({
    type: "pickForShot",
    productionId: ID,
    slot: "picture",
    shotId: "shot_1",
    takeId: "gen_mine",
  });
  // Shot_1 is still empty in this view, so its pick is queued. At its turn the slot is looked up
  // again, is no longer awaited, and the pick is dropped without an intent.
  pickLanded(now(), ID);
  await settle();
  expect(picked(intents())).toEqual(["gen_mine", "gen_2"]);
});

test("a refused pick waits until the folder has gone on", async () => {
  const refusal = { code: "not_landed" } as const;
  const refuse = (): ApplyAnswer => ({ ok: false, message: "No.", refusal, rev: now().rev });
  const { key, intents } = openEpisode(view, { apply: refuse });
  pickLanded(now(), ID);
  await settle();
  expect(awaitedSlots(key).size).toBe(0);
  // A new view object with the same revision is no reason to try again: the revision must be above
  // the one noted at the refusal.
  pickLanded({ ...now() }, ID);
  await settle();
  expect(intents()).toHaveLength(2);
  // The push raises the revision, so both refused picks are sent once more: two intents become
  // four.
  pickLanded(push({}), ID);
  await settle();
  expect(intents()).toHaveLength(4);
});

test("a pick that another landing outran is made at once, and never offered for sale again", async () => {
  const { key, intents, answers } = openEpisode(view);
  const apply = answers.apply;
  // Refuses just the first request as stale and moves the folder on, after putting the usual
  // answer back for the repeat.
  answers.apply = () => {
    answers.apply = apply;
    return { ok: false, message: "No.", refusal: { code: "stale" }, rev: push({}).rev };
  };
  pickLanded(now(), ID);
  await settle();
  expect(picked(intents())).toEqual(["gen_1", "gen_1", "gen_2"]);
  // Both slots are still listed because pickLanded has not run again since the picks were made.
  // Until then nothing is offered for them.
  expect(awaitedSlots(key).size).toBe(2);
});

test("no picture is put on a shot before the show's designs are checked", async () => {
  const file = { ...view.file, show: show({ crew: newShowCrew("vertical") }) };
  const { key, intents } = openEpisode({ ...view, file });
  pickLanded(now(), ID);
  await settle();
  expect(intents()).toEqual([]);
  // A held picture is skipped before it is noted as tried, so its slot goes on counting as
  // awaited.
  expect(awaitedSlots(key).size).toBe(2);
});

test("what the creator asked for in place of another can be undone", async () => {
  const { key, intents } = openEpisode({
    ...view,
    productions: episodeView([shot("shot_1", { picture: "gen_1" })]).productions,
    generations: [pictureFor("shot_1", "gen_1"), pictureFor("shot_1", "gen_new", { createdAt })],
  });
  // The mark lets a later take replace gen_1 in a filled slot. Clearing it after the pick is also
  // what makes the pick leave an undo step.
  markReplacements(replacementsKey(view.file.id, ID), ["picture:shot_1"], new Date().toISOString());
  pickLanded(now(), ID);
  await settle();
  expect(await undoNewest(key)).toBe(true);
  expect(picked(intents())).toEqual(["gen_new", "gen_1"]);
});

test("what was asked for earlier takes no slot for which the creator has chosen since", async () => {
  const output = { path: "media/first.png", mediaType: "image/png" };
  const first = { ...pictureFor("shot_1", "gen_first"), output };
  const generations = [first, pictureFor("shot_1", "gen_1")];
  const { key, intents } = openEpisode(
    episodeView([shot("shot_1", { picture: "gen_1" })], { generations }),
  );
  markReplacements(
    replacementsKey(now().file.id, ID),
    ["picture:shot_1"],
    new Date().toISOString(),
  );
  const slot = { kind: "picture", productionId: ID, shotId: "shot_1" } as const;
  // Choosing clears the mark at once, before the change has its turn, so gen_late finds no
  // replacement to fill.
  chooseTake(dataNow(), actsOf(key), slot, first);
  // By the turn of this second press the slot holds the take already, so nothing is sent.
  chooseTake(dataNow(), actsOf(key), slot, first);
  await settle();
  const late = pictureFor("shot_1", "gen_late", { createdAt });
  pickLanded(push({ generations: [...generations, late] }), ID);
  await settle();
  expect(picked(intents())).toEqual(["gen_first"]);
  // Pressed twice it is chosen once, and one Undo takes it back.
  await undoNewest(key);
  expect(picked(intents())).toEqual(["gen_first", "gen_1"]);
});
