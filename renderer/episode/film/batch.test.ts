/*
 * Tests sendFilmBatch on an episode opened from fixtures, by what reaches generateMany, which
 * intents go out and whether the send answers true. Each call reads the episode anew through
 * dataNow, so it sees what earlier pushes changed. The apply answer below writes the ceiling into
 * the productions and pushes them, which lets a test read back the ceiling that the send has set.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { ApplyAnswer, IntentEnvelope } from "../../../shared/intents.ts";
import type { Shot } from "../../../shared/records.ts";
import { withinCeiling } from "../../../shared/takes/ceiling.ts";
import type { Answers } from "../../app/bridge.fixture.ts";
import { change } from "../../app/changeLine.ts";
import { requestsUsd } from "../../takes/prices.ts";
import { catalog, landed } from "../../takes/takes.fixture.ts";
import {
  dataNow,
  episodeView,
  ID,
  now,
  openEpisode,
  pictureFor,
  push,
  shot,
} from "../state/episode.fixture.ts";
import type { SendOptions } from "../state/sender.ts";
import { sendFilmBatch } from "./batch.ts";

const toast = vi.fn();
/**
 * Without items it sends all that the episode has to film at the moment of the call.
 */
const film = (items = dataNow().work.film, options: SendOptions = {}) =>
  sendFilmBatch(dataNow(), items, options, {
    toast,
    catalog,
    info: mivo.boot.info,
    providers: [],
  });

const drawn = (n: number, members: Partial<Shot> = {}) =>
  shot(`shot_${n}`, { picture: `gen_picture${n}`, ...members });
/**
 * The ids match those that drawn gives: shot_2 points at gen_picture2, for example.
 */
const pictures = [1, 2, 3, 4].map((n) => pictureFor(`shot_${n}`, `gen_picture${n}`));

/** Main keeps the ceiling that it is given. */
const apply = ({ intent }: IntentEnvelope): ApplyAnswer => {
  // Only editBrief carries a ceiling. For another intent, or a ceiling of null, the productions
  // are pushed as they were.
  const budgetUsd = intent.type === "editBrief" ? intent.patch.budgetUsd : null;
  const productions = now().productions.map((one) =>
    budgetUsd ? { ...one, brief: { ...one.brief, budgetUsd } } : one,
  );
  push({ productions });
  return { ok: true, rev: now().rev, inverse: null };
};

const open = (shots: Shot[], generations = pictures, answers: Partial<Answers> = {}) =>
  openEpisode(episodeView(shots, { generations }), { apply, ...answers });

beforeEach(() => {
  toast.mockClear();
});

test("an episode has a ceiling before its first clip is paid, and is sent once", async () => {
  const { asked, intents } = open([drawn(1), drawn(2), drawn(3)]);
  const [first] = dataNow().work.film;
  const press = () => film(first && [first]);
  // Both presses start before either is awaited. The first holds the episode's key, so the second
  // finds it taken and answers false without sending.
  expect(await Promise.all([press(), press()])).toEqual([true, false]);
  expect(asked("generateMany")).toHaveLength(1);
  expect(intents()).toMatchObject([
    { type: "editBrief", productionId: ID, expect: { budgetUsd: null } },
  ]);
});

test("clips that are filmed again fit under the ceiling that their press sets", async () => {
  // Each clip names an earlier file as its first frame, not the picture that its shot has now. The
  // check on outOfDate makes sure that the four really are to be filmed again.
  const clips = [1, 2, 3, 4].map((n) =>
    landed(`gen_clip${n}`, {
      kind: "video",
      costUsd: 1,
      costSource: "provider",
      estimateUsd: 1,
      references: [{ path: "media/earlier.jpg", role: "first_frame" }],
      links: { productionId: ID, shotId: `shot_${n}`, role: "clip" },
    }),
  );
  const shots = [1, 2, 3, 4].map((n) => drawn(n, { selectedTake: `gen_clip${n}` }));
  open(shots, [...clips, ...pictures]);
  const { film: items } = dataNow().work;
  expect(items.map(({ outOfDate }) => outOfDate)).toEqual([true, true, true, true]);
  // Priced before the send, so that the ceiling is held against what this very press asks for.
  const { usd } = requestsUsd(
    items.map(({ request }) => request),
    catalog,
  );
  expect(await film(items, { replace: true })).toBe(true);
  // The 4 is what has been spent already: four clips at a cost of 1 each. The ceiling must hold
  // that and the new price together. Had no ceiling been set, the 0 would fail here.
  expect(withinCeiling(now().productions[0]?.brief.budgetUsd ?? 0, 4, usd)).toBe(true);
});

test("a ceiling that is refused stops the send, and the press can be pressed again", async () => {
  const answers: Partial<Answers> = {
    apply() {
      throw new Error("Someone else set a ceiling.");
    },
  };
  const desk = open([drawn(1)], pictures, answers);
  expect(await film()).toBe(false);
  expect(desk.asked("generateMany")).toEqual([]);
  expect(toast).toHaveBeenCalledWith(expect.any(String), "error");
  // The same desk now accepts the ceiling. The second press gets through only because the refused
  // one let go of the episode's key.
  desk.answers.apply = apply;
  expect(await film()).toBe(true);
});

test("a shot that has lost its picture or waits for its read is not filmed", async () => {
  const line = { characterId: "char_ines", text: "Who rang?" };
  const said = drawn(3, { line, lips: true, read: "gen_read" });
  // The prompt is the line's text, so this read fits shot 3 until the line is reworded below.
  const read = landed("gen_read", { kind: "voice", prompt: line.text });
  const driven = drawn(4, { line, lips: true, model: "openrouter:alibaba/wan-3.0" });
  const { asked } = open([drawn(1), drawn(2), said, driven], [read, ...pictures]);
  // Taken before the change, so the send is handed items that no longer match their shots.
  const shown = dataNow().work.film;
  void change(() => {
    const reworded = { ...said, line: { ...line, text: "Who rang the bell at this hour?" } };
    // Shot 1 comes back without its picture, and shot 3 with words that its read does not say.
    // Shot 4 had no read from the start. That leaves shot 2 as the one to film.
    const { productions } = episodeView([shot("shot_1"), drawn(2), reworded, driven]);
    push({ productions });
    return { type: "acceptPlan" };
  });
  expect(await film(shown)).toBe(true);
  expect(asked("generateMany")).toMatchObject([
    [[{ links: { shotId: "shot_2" } }], [expect.any(Number)]],
  ]);
});
