/*
 * Makes changes to a project folder on disk through a desk's applier and compares the records
 * before and after. A test fills an empty temporary folder from a fixture and then opens a desk on
 * it, so what the desk knows comes from those files. Changes of the window go through `send` with
 * the revision they were made on, while those of the main process go to `applyMain`. The first
 * kind is refused by an answer with a code, the second by a thrown `MainRefused`. Undo is tested
 * by the text of the files, so a field lost or written otherwise counts as a difference.
 */
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { MainIntent, ShowIntent, WindowIntent } from "../../shared/intents.ts";
import type { Show, ShowPlace } from "../../shared/records.ts";
import { parseEnvelope } from "../../shared/show/intentRules.ts";
import { decode, encode } from "../../shared/wire.ts";
import { MainRefused } from "./applier.ts";
import { series } from "./commands/commands.fixture.ts";
import { INTENT_META } from "./commands/meta.ts";
import { CHANGES, draft, folderFor, type OpenDesk, openDesk, writeFolder } from "./desk.fixture.ts";
import { missingReferences, missingReferencesSentence } from "./missingReferences.ts";
import { recordText } from "./recordFiles.ts";

let root: string;
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), "mivo-desk-"));
});
afterEach(() => rmSync(root, { recursive: true, force: true }));

/**
 * The id that `send` puts on each change. A change that names another folder is refused as
 * `wrong_folder`.
 */
const folder = "prj_harbour";

/** The project file, characters and productions as they lie on disk. */
function records(): Record<string, string> {
  // The paths are relative to `root`. `characters/char_tom.json` passes the filter and
  // `drafts/run_1.json` does not, so saving or settling a draft never shows up as a changed
  // record.
  const files = readdirSync(root, { recursive: true, encoding: "utf8" });
  return Object.fromEntries(
    files
      .filter((file) => /^(mivo|characters\/\w+|productions\/\w+)\.json$/.test(file))
      .map((file) => [file, readFileSync(join(root, file), "utf8")]),
  );
}

/** Sends a change as the window does, over the wire and through the check of its form. */
function send({ applier, rev }: OpenDesk, intent: WindowIntent, at = rev()) {
  // Without `at` a change carries the desk's revision of that moment; a test of staleness passes
  // an older one. A malformed change throws here, so it can't be mistaken for a refusal by the
  // applier.
  const envelope = parseEnvelope(decode(encode({ intent, rev: at, folder })));
  if (!envelope) throw new Error("invalid_payload");
  return applier.apply(envelope);
}

const isMain = (intent: ShowIntent): intent is MainIntent =>
  INTENT_META[intent.type].from === "main";

test("the texts of a show that was edited by hand are saved one by one, with what stands beside them", () => {
  writeFolder(root, series());
  const file = join(root, "mivo.json");
  const onDisk = () => JSON.parse(readFileSync(file, "utf8"));
  const place = { id: "place_quay", name: "Quay", look: "wet", smell: "tar" };
  const film = { plants: [{ plant: "A key" }], mood: "calm" };
  // Two beats claim number 2 and the third has none. The first keeps its 2 and the others get 1
  // and 3, so "B" is the beat that is retitled below by its number 1.
  const plan = [
    { n: 2, title: "A", mood: 1 },
    { n: 2, title: "B" },
    { title: "C", seconds: null },
  ];
  writeFileSync(
    file,
    JSON.stringify({ ...onDisk(), show: { ...onDisk().show, plan, places: [place], film } }),
  );

  const desk = openDesk(root);
  const told = () => desk.store.state().file.show as Show;
  expect(told().plan.map(({ n }) => n)).toEqual([2, 1, 3]);
  const retitled = told().plan.map((beat) => (beat.n === 1 ? { ...beat, title: "New" } : beat));
  const edits: WindowIntent[] = [
    { type: "editPlan", plan: retitled },
    { type: "editPlace", place: { ...(told().places[0] as ShowPlace), look: "dry" } },
    { type: "editShow", patch: { film: { ...told().film, pitch: "A bell" } } },
    { type: "acceptPlan" },
  ];
  for (const edit of edits) expect(send(desk, edit), edit.type).toMatchObject({ ok: true });
  // Fields that no edit named, such as `smell` and `mood`, have to survive, and a plant without a
  // `payoff` gets an empty one. Properties left out of this expectation, such as `seconds`, are
  // not checked.
  expect(onDisk().show).toMatchObject({
    plan: [
      { n: 2, title: "A", mood: 1 },
      { n: 1, title: "New" },
      { n: 3, title: "C" },
    ],
    places: [{ ...place, look: "dry" }],
    film: { pitch: "A bell", mood: "calm", plants: [{ plant: "A key", payoff: "" }] },
  });
});

test.each(Object.values(CHANGES))("$type is made, undone and made again", (intent) => {
  writeFolder(root, folderFor(intent.type));
  const desk = openDesk(root);
  if (intent.type === "joinShowScene") send(desk, CHANGES.splitShowScene);
  if ("runId" in intent) {
    // `landRecap` gives `recap`: the draft must be of the task that the change lands, or it is
    // refused as `wrong_task`.
    const task = intent.type.slice("land".length).toLowerCase();
    desk.store.saveDraft(draft(intent.runId, task as "show"));
  }
  const before = records();
  const make = (change: ShowIntent): WindowIntent | null => {
    // `applyMain` throws by itself when it refuses. An answer to `send` has to be turned into a
    // throw, so that both ways end in an inverse or a failed test.
    if (isMain(change)) return desk.applier.applyMain(desk.store, change);
    const answer = send(desk, change);
    if (!answer.ok) throw new Error(answer.message);
    return answer.inverse;
  };
  const undo = make(intent);
  const after = records();
  // A change that did nothing would pass the comparisons below without proving anything.
  expect(after).not.toEqual(before);
  const redo = undo && make(undo);
  // A brief edit is undone by an edit of its own, which tells the time at which it was made.
  const renewed = (files: Record<string, string>): unknown =>
    intent.type === "editBrief" ? JSON.stringify(files).replace(/updatedAt[^,}]*/g, "") : files;
  // A change that handed out no inverse fails here, as its records still stand as they were in
  // `after`.
  expect(renewed(records())).toEqual(renewed(before));
  if (redo) make(redo);
  expect(renewed(records())).toEqual(renewed(after));
});

test("a change made on records that were written since is refused, and nothing is written", () => {
  writeFolder(root, series());
  const desk = openDesk(root);
  const seen = desk.rev();
  expect(send(desk, CHANGES.editShow, seen)).toMatchObject({ ok: true });
  const before = records();
  // The edit before it wrote the show, which this change touches too. The refusal brings the
  // current revision along.
  expect(send(desk, CHANGES.acceptPlan, seen)).toMatchObject({
    ok: false,
    refusal: { code: "stale" },
    rev: desk.rev(),
  });
  expect(records()).toEqual(before);
  // The same old revision is good enough for a change that the earlier write did not touch: age
  // alone is no ground for refusal.
  expect(send(desk, CHANGES.addShowShot, seen).ok).toBe(true);
});

test("a desk that sleeps before it writes leaves the records to the one that took the folder", () => {
  writeFolder(root, series());
  let awake = true;
  const desk = openDesk(root, {
    writer: () => awake,
    now() {
      // The folder is lost at the moment the clock is read. A check made only before that would
      // let the write through, so the applier has to ask again before it writes.
      awake = false;
      return "2026-01-02";
    },
  });
  const before = records();
  expect(send(desk, CHANGES.editShow)).toMatchObject({ refusal: { code: "folder_in_use" } });
  expect(records()).toEqual(before);
});

test("an Undo is used once, and only one that this desk handed out", () => {
  writeFolder(root, series());
  const desk = openDesk(root);
  const answer = send(desk, CHANGES.editShow);
  const undo = answer.ok && answer.inverse;
  if (!undo) throw new Error("no Undo");
  const refused = { ok: false, refusal: { code: "moved_since" } };
  // A second desk on the same folder never handed out this Undo. Its refusal must not use the Undo
  // up either, as the first desk still takes it on the next line.
  expect(send(openDesk(root), undo)).toMatchObject(refused);
  expect(send(desk, undo).ok).toBe(true);
  expect(send(desk, undo)).toMatchObject(refused);
});

test.each<[string, WindowIntent]>([
  ["mivo.json", CHANGES.editPlace],
  ["characters/char_tom.json", CHANGES.editCast],
  ["productions/prod_one.json", CHANGES.editShowShot],
])(
  "an edit of %s is undone, though the record was made by hand or by a newer desk",
  (file, edit) => {
    writeFolder(root, series());
    // The record now lacks two fields and, from the next line on, has a `mood` that the desk did
    // not give it. Undo must neither fill in the first nor drop the second.
    const { tags: _, notes: __, ...record } = JSON.parse(readFileSync(join(root, file), "utf8"));
    const odd = { ...record, show: record.show && { ...record.show, mood: "calm" }, mood: "calm" };
    // Written with the desk's own `recordText`, so that the comparison of texts at the end is
    // about contents and not about spacing.
    writeFileSync(join(root, file), recordText(odd));
    const desk = openDesk(root);
    const before = records();
    const answer = send(desk, edit);
    const undo = answer.ok && answer.inverse;
    if (!undo) throw new Error("no Undo");
    expect(send(desk, undo).ok).toBe(true);
    expect(records()).toEqual(before);
  },
);

test.each([
  ["an episode", "productions/prod_one.json", CHANGES.editShowShot],
  ["a character", "characters/char_tom.json", CHANGES.editCast],
])("%s whose file was renamed is edited, and has its name back", (_, file, edit) => {
  writeFolder(root, series());
  const before = records();
  // The folder that holds the file. The name hides the outer `folder` only within this test;
  // `send` still uses the project's id.
  const folder = join(root, file, "..");
  const names = readdirSync(folder);
  renameSync(join(root, file), join(folder, "Renamed.json"));
  const desk = openDesk(root);
  const answer = send(desk, edit);
  // The names were read before the renaming, so the old name must be back and `Renamed.json` gone,
  // with no second copy left.
  expect(readdirSync(folder)).toEqual(names);
  expect(desk.store.state().problems).toEqual([]);
  if (answer.ok && answer.inverse) send(desk, answer.inverse);
  expect(records()).toEqual(before);
});

test("a paid answer lands once, as the task that it was written for", () => {
  writeFolder(root, series());
  const { applier, store } = openDesk(root);
  const land = () => applier.applyMain(store, CHANGES.landRecap);
  expect(land).toThrow(MainRefused);
  store.saveDraft(draft("run_1", "episode"));
  expect(land).toThrow(expect.objectContaining({ refusal: { code: "wrong_task" } }));
  // The right task is not enough: a draft with the status `cut` is refused with the same code.
  store.saveDraft({ ...draft("run_1", "recap"), status: "cut" });
  expect(land).toThrow(expect.objectContaining({ refusal: { code: "wrong_task" } }));
  store.saveDraft(draft("run_1", "recap"));
  land();
  expect([store.draft("run_1")?.settled?.as, store.state().drafts]).toEqual(["kept", []]);
  expect(land).toThrow(expect.objectContaining({ refusal: { code: "already_settled" } }));
});

test("an answer whose draft somebody moved lands once, too", () => {
  writeFolder(root, series());
  const { applier, store } = openDesk(root);
  const moved = { ...draft("run_1", "recap"), productionId: "prod_one" };
  mkdirSync(join(root, "drafts"));
  // Written past the store after the desk was opened, with a production named in a draft that lies
  // in the top folder. The second landing is refused only if the first one settled this draft as
  // well.
  writeFileSync(join(root, "drafts/run_1.json"), JSON.stringify(moved));
  applier.applyMain(store, CHANGES.landRecap);
  expect(() => applier.applyMain(store, CHANGES.landRecap)).toThrow(
    expect.objectContaining({ refusal: { code: "already_settled" } }),
  );
});

test("while a show is written its crew stays, and other changes go on", () => {
  writeFolder(root, series());
  let writing = false;
  const desk = openDesk(root, { writing: () => writing });
  const changed = send(desk, CHANGES.setShowCrew);
  writing = true;
  const refused = { ok: false, refusal: { code: "writing_running" } };
  expect(send(desk, CHANGES.useShowCrew)).toMatchObject(refused);
  // The crew was changed before the writing began, but its Undo would change the crew now, so it
  // is refused like any other change of crew.
  if (changed.ok && changed.inverse) expect(send(desk, changed.inverse)).toMatchObject(refused);
  expect(send(desk, CHANGES.editShow).ok).toBe(true);
});

test("nothing is written into a folder that another desk took, or that is no longer open", () => {
  writeFolder(root, series());
  const lost = openDesk(root, { writer: () => false });
  const before = records();
  expect(send(lost, CHANGES.editShow)).toMatchObject({ refusal: { code: "folder_in_use" } });
  expect(() => lost.applier.applyMain(lost.store, CHANGES.cutRendered)).toThrow(MainRefused);
  expect(() => lost.applier.stillWrites(lost.store)).toThrow(MainRefused);
  const { applier, rev } = openDesk(root);
  // Sent without `send`, which would put the right folder on it.
  const elsewhere = applier.apply({ intent: CHANGES.editShow, rev: rev(), folder: "prj_other" });
  expect(elsewhere).toMatchObject({ refusal: { code: "wrong_folder" } });
  // Both desks were opened on the same path, yet the store of one is refused by the applier of the
  // other.
  expect(() => applier.stillWrites(lost.store)).toThrow(
    expect.objectContaining({ refusal: { code: "wrong_folder" } }),
  );
  expect(records()).toEqual(before);
});

test("a dry run tells what would be written, and writes nothing", () => {
  writeFolder(root, series());
  const { applier, rev } = openDesk(root);
  const before = records();
  const ownAs = { id: "crew_abcdefghijkl", name: "Mine" };
  // The adjusted crew becomes one of the show's own under the id and name in `ownAs`, and the
  // patch shows it with `sound` off.
  const answer = applier.dryRun({ intent: CHANGES.adjustShowCrew, rev: rev(), folder }, { ownAs });
  expect(answer).toMatchObject({
    ok: true,
    patch: {
      changes: [{ file: "mivo.json", next: { show: { crew: { ...ownAs, sound: false } } } }],
    },
  });
  expect(records()).toEqual(before);
});

test("the references that are gone are named by their places in the request", () => {
  const references = ["a", "b", "c"].map((path) => ({ path }));
  const missing = missingReferences(references, (path) => path === "a");
  // Positions count from 1: "a" is there, so "b" and "c" are missing at 2 and 3. `total` counts
  // all the references, not just the missing ones.
  expect(missing).toEqual({
    code: "missing_reference",
    paths: ["b", "c"],
    positions: [2, 3],
    total: 3,
  });
  expect(missing && missingReferencesSentence(missing)).toBe(
    "2 reference images are no longer in the folder: nothing is sent without them.",
  );
});
