import { expect, test } from "vitest";
import type { Shot, Take } from "../../../shared/records.ts";
import { folderView } from "../../app/folder.fixture.ts";
import { workPlan } from "../../takes/plan.ts";
import { shotsOf } from "../../takes/slots.ts";
import { context, landed, production, shot } from "../../takes/takes.fixture.ts";
import { type FilmShotState, filmFacts, filmShotToShow, nextInCycle } from "./filmState.ts";

const picture = landed("picture", {
  links: { role: "picture", productionId: "prod_1", shotId: "a" },
});
const clip = (id: string, members: Partial<Take> = {}): Take =>
  landed(id, {
    kind: "video",
    links: { role: "clip", productionId: "prod_1", shotId: "a" },
    references: [{ path: "media/lab/picture", role: "first_frame" }],
    createdAt: `2026-01-01T00:00:0${id}.000Z`,
    ...members,
  });
const ended = (id: string, status: Take["status"]): Take => {
  const { output: _, ...take } = clip(id, { status });
  return take;
};

function factsOf(members: Partial<Shot>, takes: Take[], isAwaited = false) {
  const film = production([shot("a", { picture: "picture", ...members })]);
  const state = folderView({ generations: takes, productions: [film] });
  const plan = workPlan(context(), film, takes);
  const work = isAwaited
    ? { ...plan, film: plan.film.map((item) => ({ ...item, running: true })) }
    : plan;
  const [facts] = filmFacts({ state, production: film, shots: shotsOf(film), work });
  if (!facts) throw new Error("the shot has no facts");
  return facts;
}

/** Filmed by a model that follows a recorded voice. */
const inSync: Partial<Shot> = {
  model: "openrouter:alibaba/wan-3.0",
  lips: true,
  line: { characterId: "char_ines", text: "Nobody waits." },
};

test.each<[FilmShotState, string, Partial<Shot>, Take[]]>([
  ["held", "a still, whatever its takes", { still: true }, [picture, ended("1", "running")]],
  ["running", "also without a picture", { picture: "gone" }, [ended("1", "running")]],
  ["noPicture", "its picture has not landed", { picture: "gone" }, [clip("1")]],
  [
    "chosen",
    "a retake that failed",
    { selectedTake: "1" },
    [picture, clip("1"), ended("2", "failed")],
  ],
  [
    "outOfDate",
    "filmed from another picture",
    { selectedTake: "1" },
    [picture, clip("1", { references: [{ path: "media/old", role: "first_frame" }] })],
  ],
  ["failed", "the last take failed", {}, [picture, ended("1", "uncertain"), ended("2", "failed")]],
  [
    "uncertain",
    "the last take was lost",
    {},
    [picture, ended("1", "failed"), ended("2", "uncertain")],
  ],
  ["voiceFirst", "its read moves the mouth", inSync, [picture]],
  [
    "chosen",
    "a clip that the creator attached",
    { attached: { kind: "video", path: "media/own.mp4" } },
    [picture],
  ],
  ["notFilmed", "nothing yet", {}, [picture]],
])("%s: %s", (state, _, members, takes) => {
  expect(factsOf(members, takes).state).toBe(state);
});

test("a landed clip that is about to be chosen is not filmed again", () => {
  const { state, running } = factsOf({}, [picture, clip("1")], true);
  expect({ state, running }).toEqual({ state: "running", running: undefined });
  const voice = clip("2", { links: { role: "revoice", productionId: "prod_1", shotId: "a" } });
  const revoicing = [picture, clip("1"), { ...voice, status: "running" as const }];
  expect(factsOf({ selectedTake: "1" }, revoicing).state).toBe("chosen");
});

test("the first clip is shown before the rest are filmed, then whatever wants the creator", () => {
  const shown = (...states: FilmShotState[]) =>
    filmShotToShow(states.map((state, at) => ({ id: `${at + 1}`, state })));
  expect(shown("notFilmed", "chosen", "notFilmed")).toBe("2");
  expect(shown("chosen", "running", "notFilmed")).toBe("3");
  expect(shown("chosen", "held", "failed")).toBe("3");
  expect(shown("chosen", "held")).toBe("1");
  expect(shown()).toBeUndefined();
});

test("the next one that passes, round the list", () => {
  const list = ["a", "b", "c"];
  const next = (current: string | undefined, ...passing: string[]) =>
    nextInCycle(list, current, (item) => passing.includes(item));
  expect([next("c", "a"), next("a", "a"), next("b", "a", "b"), next(undefined, "a", "c")]).toEqual([
    "a",
    undefined,
    "a",
    "a",
  ]);
  expect(next("gone", "b")).toBe("b");
});
