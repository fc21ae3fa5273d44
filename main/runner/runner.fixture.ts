import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setImmediate as nextTurn } from "node:timers/promises";
import { onTestFinished } from "vitest";
import { declaredModel, mediaModel, seedance } from "../../shared/catalog/fixtures.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { Take } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import type { JobState, MediaAdapter } from "../providers/contracts.ts";
import { HOSTED } from "../providers/hosts.ts";
import { NOW, series } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { ProjectStore } from "../store/store.ts";
import { createRunner, type Runner, type RunnerDeps } from "./runner.ts";

/** A desk with a small series open, whose providers do as a test says and whose time passes without waiting. */

/* As much of a file as tells what it is, and that it is whole. */

export const PNG = Buffer.from("\x89PNG\r\n\x1a\nIEND a picture", "latin1");
export const MP4 = Buffer.from("\0\0\0\x18ftypmp42 a cliphdlr\0\0\0\0\0\0\0\0vide", "latin1");

/* Everything is priced at ten cents. */

/** On a service that takes the desk's own id for a task, and four requests together. */
export const askable = declaredModel("runware:bytedance:seedream@5.0-pro");

const picture = mediaModel(
  "image",
  "maker/picture",
  { kind: "image", perImage: 0.1 },
  { maxReferences: 6 },
);
const film = mediaModel("video", "maker/film", {
  kind: "per-second",
  byResolution: { "720p": 0.02 },
});

export const catalog: Catalog = {
  image: [picture, askable],
  video: [film, seedance],
  voice: [],
  music: [],
  text: [],
  fetchedAt: NOW,
};

export const request = (members: Partial<TakeRequest> = {}): TakeRequest => ({
  kind: "image",
  modelKey: picture.key,
  prompt: "A quay at night",
  presets: {},
  params: {},
  references: [],
  ...members,
});

export const clip = (members: Partial<TakeRequest> = {}): TakeRequest =>
  request({ kind: "video", modelKey: film.key, ...members });

export type Operations = Pick<MediaAdapter, "picture" | "clip" | "speech" | "revoice" | "music">;

export type Picture = NonNullable<Operations["picture"]>;
export type Poll = NonNullable<Operations["clip"]>["poll"];

export const fails = (failure: Error) => () => Promise.reject(failure);

export const draws =
  (costUsd?: number, data: Uint8Array = PNG): Picture =>
  async () => ({ data, costUsd });

export const running: JobState = { state: "running", phase: "processing" };

export const ready = (
  costUsd?: number,
  fetch = async (): Promise<Uint8Array> => MP4,
): JobState => ({
  state: "ready",
  costUsd,
  fetch,
});

/** Answers in order; the last answer is given for ever. */
export function inOrder(...answers: (JobState | Error)[]): Poll {
  let i = 0;
  return async () => {
    const answer = answers[Math.min(i++, answers.length - 1)] ?? running;
    if (answer instanceof Error) throw answer;
    return answer;
  };
}

/** Each clip is a job of its own. */
export function films(poll: Poll): Operations {
  let jobs = 0;
  return { clip: { submit: async () => ({ id: `job ${++jobs}` }), poll } };
}

export const times = <T>(count: number, one: T): T[] => Array.from({ length: count }, () => one);

/** How a take ended: its status, what its record says that it cost, and why. */
export function said(take: Take | null): string {
  if (!take) return "no record";
  const { status, phase, costUsd, costSource, errorCode, error } = take;
  const cost = costUsd === undefined ? "no cost" : `${costUsd} by ${costSource}`;
  return [status, cost, phase, errorCode, error].filter(Boolean).join(" · ");
}

/** Goes on to the next who wakes, without waiting for it: those who sleep at once sleep as long as one. */
export function createClock(): Pick<RunnerDeps, "now" | "sleep"> {
  let time = Date.parse(NOW);
  const wakes: number[] = [];
  return {
    now: () => time,
    async sleep(ms) {
      const wake = time + ms;
      wakes.push(wake);
      do await nextTurn();
      while (wake > Math.min(...wakes));
      wakes.splice(wakes.indexOf(wake), 1);
      time = wake;
    },
  };
}

export interface TestDesk {
  runner: Runner;
  store: ProjectStore;
  /** Every take that the desk was told of, in order. */
  told: Take[];
  /** What was asked of the providers, in order. */
  calls: string[];
  /** The record of a take as it lies on disk once nothing is under way any more. */
  end(take: Take): Promise<Take | null>;
}

function openFolder(): ProjectStore {
  const root = mkdtempSync(join(tmpdir(), "mivo-runner-"));
  onTestFinished(() => rmSync(root, { recursive: true, force: true }));
  writeFolder(root, series());
  return new ProjectStore(root);
}

export function desk(
  make: Operations,
  deps: Partial<RunnerDeps> = {},
  store = openFolder(),
): TestDesk {
  const clock = createClock();
  const told: Take[] = [];
  const calls: string[] = [];
  const noted =
    <Asked extends unknown[], Answer>(name: string, ask: (...asked: Asked) => Answer) =>
    (...asked: Asked): Answer => {
      calls.push(name);
      return ask(...asked);
    };
  const { picture, clip, speech } = make;
  const adapter: Omit<MediaAdapter, "id"> = {
    pollEveryMs: 8000,
    refusals: "not-billed",
    ...make,
    ...(picture && { picture: noted("picture", picture) }),
    ...(speech && { speech: noted("speech", speech) }),
    ...(clip && { clip: { submit: noted("submit", clip.submit), poll: noted("poll", clip.poll) } }),
  };
  const runner = createRunner({
    store: () => store,
    vault: { get: () => "key" },
    catalog: () => catalog,
    adapters: new Map<MediaAdapter["id"], MediaAdapter>([
      ["openrouter", { id: "openrouter", ...adapter }],
      ["byteplus", { id: "byteplus", portraits: true, ...adapter }],
      ["runware", { id: "runware", intents: true, sendsAtOnce: 4, ...adapter }],
    ]),
    endpoints: HOSTED,
    emit: (take) => told.push(take),
    changed: () => {},
    newer: () => false,
    priceBroken: () => {},
    ...clock,
    ...deps,
  });
  const end: TestDesk["end"] = async ({ id }) => {
    while (runner.active().length > 0) await nextTurn();
    return store.generation(id);
  };
  return { runner, store, told, calls, end };
}
