/*
 * Opens a real `ProjectStore` on a folder and joins it to an applier whose other dependencies are
 * mostly fixed answers, so that tests can make changes on disk without the rest of the program.
 * `CHANGES` holds an intent for each type but the Undo, and `folderFor` gives the folder that an
 * intent was written for; the two belong together, since the intents name ids and crew stamps of
 * those folders. A test puts the files down with `writeFolder`, opens the desk there and passes an
 * intent to the applier. A landing of a run also needs a draft saved under `run_1` first.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { newShowCrew } from "../../shared/crews/copies.ts";
import { CREW_RELEASES } from "../../shared/crews/crews.ts";
import { crewStamp } from "../../shared/crews/hashes.ts";
import { withTestReleases } from "../../shared/crews/offers.ts";
import type { IntentOf, IntentType } from "../../shared/intents.ts";
import type { Draft, Show, TaskName } from "../../shared/records.ts";
import { tm } from "../strings/lookup.ts";
import { type Applier, type ApplierDeps, createApplier } from "./applier.ts";
import { type Folder, film, series } from "./commands/commands.fixture.ts";
import { newId, now } from "./recordFiles.ts";
import { refusalWords } from "./refusalWords.ts";
import { createRevs } from "./revisions.ts";
import { ProjectStore } from "./store.ts";

/** A desk with a show open on disk, and one change of each type to make there. */

export function writeFolder(root: string, folder: Pick<Folder, "files">): void {
  // Files go straight to the disk, past the store, so no revision moves. Files already there under
  // other names stay: a test that wants a clean folder has to remove the old one first.
  for (const [file, text] of folder.files) {
    mkdirSync(dirname(join(root, file)), { recursive: true });
    writeFileSync(join(root, file), text);
  }
}

export interface OpenDesk {
  applier: Applier;
  store: ProjectStore;
  rev(): number;
}

/**
 * What a test passes in `deps` is spread last and so wins over the answers given here; the crash
 * tests hand in their `afterWrite` that way.
 */
export function openDesk(root: string, deps: Partial<ApplierDeps> = {}): OpenDesk {
  const store = new ProjectStore(root);
  // Goes up by one for each file that the store reports: it starts at 1, so the first write is
  // touched with 2, and `rev()` then answers 2.
  let clock = 1;
  const revs = createRevs(clock);
  // The increment comes before the touch, so no file gets the revision at which the desk was
  // opened.
  store.onWrite = (file) => revs.touch(file, ++clock);
  const applier = createApplier({
    store: () => store,
    revs: () => revs,
    // Read through a function, as in `rev`, because the number itself would stay at its value from
    // the opening.
    clock: () => clock,
    writer: () => true,
    session: () => "session",
    writing: () => false,
    now,
    newId,
    words: (refusal) => refusalWords(refusal, tm),
    // Every crew has a newer release here.
    releases: withTestReleases(CREW_RELEASES),
    catalog: () => undefined,
    ownCrew: () => undefined,
    ...deps,
  });
  return { applier, store, rev: () => clock };
}

/**
 * The status is landed but `settled` is missing, so `waitingDrafts` still counts it as waiting,
 * and a landing has something to settle. The times are fixed, so two drafts differ only in id and
 * task.
 */
export const draft = (id: string, task: TaskName): Draft => ({
  id,
  task,
  status: "landed",
  text: "{}",
  by: "agent",
  provider: "openrouter",
  model: "m",
  json: true,
  startedAt: "2026-01-01T00:00:00.000Z",
  updatedAt: "2026-01-01T00:00:00.000Z",
});

/**
 * These pieces are spread into several intents below, so an id changed here changes in all of
 * them.
 */
const one = { productionId: "prod_one" };
/**
 * Holds the production's id too, so spreading it names the shot completely.
 */
const shotA = { ...one, shotId: "shot_a" };
const reel = { productionId: "prod_film" };
/**
 * The same id that tests give to `draft` before they land an answer.
 */
const run = { runId: "run_1" };
const shots = [{ description: "Fog", camera: "static", seconds: 4, characters: ["Tom", "Ada"] }];
/**
 * The shots above name Ada, and `landEpisode` brings her into the cast in the same answer.
 */
const newCast = [{ name: "Ada", role: "", look: "red coat", personality: "", voiceHint: "" }];
const crew = newShowCrew("series");
/**
 * The stamp is worked out from the show in the folder itself rather than written down, so it
 * follows when the fixture's crew changes. It goes with that folder alone, which is why
 * `resetShowCrew` takes a reading of its own from the changed crew.
 */
const readOf = (folder: Folder) => ({ expect: crewStamp(folder.file().show as Show), from: 2 });
/**
 * Taken once, when the module loads, from the plain series; `setShowCrew` and `adjustShowCrew`
 * share it.
 */
const read = readOf(series());
/** A series whose crew the creator changed. */
const silent = (): Folder => series({ crew: { ...crew, sound: false } });
/**
 * A model that the crew leaves out becomes null here instead of undefined, so `adjustShowCrew`
 * names all six: without `lines` in the crew its patch says `lines: null`.
 */
const { text, image, video, lines = null, wides = null, references = null } = crew.models;

/**
 * Ties each key to the intent of that same type, so a new intent type doesn't type-check until
 * `CHANGES` has an example of it. `restoreShowRecords` is left out, as it needs a change made
 * before it.
 */
type Changes = { [T in Exclude<IntentType, "restoreShowRecords">]: IntentOf<T> };

/** One of each; the Undo is made by them all. */
export const CHANGES: Changes = {
  editShow: { type: "editShow", patch: { title: "New", styleNote: undefined } },
  setShowCrew: { type: "setShowCrew", crew: "webisode", ...read },
  adjustShowCrew: {
    type: "adjustShowCrew",
    ...read,
    clear: [],
    sound: false,
    rules: ["One rule."],
    models: { text, image, video, lines, wides, references },
  },
  resetShowCrew: { type: "resetShowCrew", ...readOf(silent()) },
  updateShowCrew: { type: "updateShowCrew", version: 2, written: true, writing: true, keep: [] },
  declineCrewUpdate: { type: "declineCrewUpdate", version: 2 },
  useShowCrew: { type: "useShowCrew", ...one },
  editPlan: { type: "editPlan", plan: [{ n: 1, title: "", summary: "" }] },
  acceptPlan: { type: "acceptPlan" },
  editPlace: { type: "editPlace", place: { id: "place_new", name: "Pier", look: "" } },
  removePlace: { type: "removePlace", id: "place_quay" },
  editCast: {
    type: "editCast",
    character: { id: "char_tom", name: "Tom", role: "", look: "", personality: "" },
  },
  setVoice: {
    type: "setVoice",
    characterId: "char_tom",
    voice: { provider: "elevenlabs", voiceId: "v", name: "V" },
  },
  editShowShot: { type: "editShowShot", ...shotA, patch: { line: undefined, still: true } },
  addShowShot: { type: "addShowShot", ...one },
  removeShowShot: { type: "removeShowShot", ...shotA },
  moveShowShot: { type: "moveShowShot", ...shotA, toIndex: 2 },
  splitShowScene: { type: "splitShowScene", ...reel, shotId: "shot_b" },
  joinShowScene: { type: "joinShowScene", ...reel, shotId: "shot_b" },
  editShowScene: {
    type: "editShowScene",
    ...reel,
    sceneId: "seq_quay",
    patch: { music: "bells" },
    expect: { music: "low strings" },
  },
  pickForShot: { type: "pickForShot", ...shotA, slot: "picture", takeId: "gen_picture" },
  pickForCharacter: {
    type: "pickForCharacter",
    characterId: "char_tom",
    slot: "body",
    takeId: "gen_picture",
  },
  pickForPlace: { type: "pickForPlace", placeId: "place_quay", takeId: "gen_picture" },
  pickLook: { type: "pickLook", takeId: "gen_picture" },
  leaveWatchDrift: { type: "leaveWatchDrift", ...shotA },
  editEpisodeSound: { type: "editEpisodeSound", ...one, patch: { burnCaptions: true } },
  editBrief: {
    type: "editBrief",
    ...one,
    patch: { idea: null, budgetUsd: 2 },
    expect: { idea: "A bell" },
  },
  landShow: {
    type: "landShow",
    ...run,
    answer: {
      title: "New",
      logline: "",
      cast: newCast,
      places: [{ name: "Pier", look: "" }],
      plan: [{ n: 1, title: "One", summary: "" }],
    },
  },
  landEpisode: {
    type: "landEpisode",
    ...run,
    answer: { n: 2, title: "Two", logline: "", newCast, shots },
  },
  landRewrite: { type: "landRewrite", ...run, ...one, shots },
  landWatch: {
    type: "landWatch",
    ...run,
    ...one,
    at: "2026-01-02",
    shots: [{ shotId: "shot_a", route: "default", n: 1, mouth: "none", drift: "" }],
  },
  landOriginality: { type: "landOriginality", ...run, at: "2026-01-02", of: "0", findings: [] },
  landRecap: { type: "landRecap", ...run, storySoFar: "It rained." },
  cutRendered: { type: "cutRendered", ...one, path: "media/cuts/prod_one-cut.mp4" },
  landOwnPicture: {
    type: "landOwnPicture",
    ...shotA,
    use: "picture",
    take: { id: "gen_new", path: "media/own/x.png", mediaType: "image/png", name: "x.png" },
  },
};

/** The folder in which a change is made. */
export function folderFor(type: IntentType): Folder {
  // The three scene changes name `prod_film`, so they get the film. `resetShowCrew` must meet the
  // crew that its stamp was taken from, so it gets the silent series: `editCast` gives the plain
  // series, `joinShowScene` the film. A type not named here falls through to the plain series,
  // `restoreShowRecords` included.
  const ofScenes = ["splitShowScene", "joinShowScene", "editShowScene"].includes(type);
  return ofScenes ? film() : type === "resetShowCrew" ? silent() : series();
}
