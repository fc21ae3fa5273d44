import { type ChildProcess, execFile, fork } from "node:child_process";
import { once } from "node:events";
import { rmSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { promisify } from "node:util";
import { afterAll, beforeAll, expect, test } from "vitest";
import { series, shot } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { ProjectStore } from "../main/store/store.ts";
import type { Operation } from "../mock/exchange.ts";
import { type Mock, startMock } from "../mock/server.ts";
import { buildProgram } from "../scripts/build.mjs";
import type { Take, TakeKind } from "../shared/records.ts";
import { knownCost } from "../shared/takes/money.ts";
import { temporaryFolder } from "./home.ts";

/** An episode's board, made by requests to every service, on desks that are killed in the middle of it. */

const SHOTS = 20;
const folder = temporaryFolder();
const root = join(folder, "Harbour");
let mock: Mock;
let program: string;
let desk: ChildProcess | undefined;

beforeAll(async () => {
  mock = await startMock({ workMs: 1500 });
  program = await buildProgram(join(import.meta.dirname, "board", "desk.ts"), folder, "desk.mjs");
  writeFolder(root, series());
  rmSync(join(root, "generations"), { recursive: true });
  const store = new ProjectStore(root);
  const episode = store.production("prod_one");
  if (!episode) throw new Error("no episode");
  const shots = Array.from({ length: SHOTS }, (_, i) =>
    shot(`shot_${i + 1}`, {
      description: `Shot ${i + 1}: the ferry comes in.`,
      line: { text: `Line ${i + 1}: who is there?` },
    }),
  );
  const scenes = episode.sequences.slice(0, 1).map((scene) => ({ ...scene, shots }));
  store.saveProduction({ ...episode, sequences: scenes });
});
afterAll(async () => {
  desk?.kill("SIGKILL");
  await mock?.close();
});

const made = (operation: Operation): number =>
  mock.work.filter((work) => work.operation === operation).length;

/** Runs a desk until it ends by itself, or is killed at that moment. */
async function run(dies: () => boolean = () => false): Promise<unknown[]> {
  const running = fork(program, [root, folder, mock.origin]);
  desk = running;
  const ended = once(running, "exit");
  while (running.exitCode === null && !dies()) await sleep(5);
  running.kill("SIGKILL");
  return ended;
}

const takesNow = (): readonly Take[] => new ProjectStore(root).state().generations;
const has = (status: Take["status"]) => takesNow().some((take) => take.status === status);

const KINDS: Partial<Record<Operation, TakeKind>> = {
  picture: "image",
  clip: "video",
  speech: "voice",
  music: "music",
};
const HOLDS: Record<TakeKind, string> = {
  image: "mjpeg",
  video: "h264 aac",
  voice: "mp3",
  music: "mp3",
};

/** The codecs of a file's streams. */
async function streamsOf(path: string): Promise<string> {
  const asked = ["-v", "error", "-show_entries", "stream=codec_name", "-of", "csv=p=0"];
  const { stdout } = await promisify(execFile)("ffprobe", [...asked, join(root, path)]);
  return stdout.trim().replaceAll("\n", " ");
}

test("a board is whole although its desk died twice, and nothing was made or asked twice", async () => {
  const half = (operation: Operation) => made(operation) >= SHOTS / 2;
  expect(await run(() => half("picture") && has("submitting"))).toEqual([null, "SIGKILL"]);
  expect(await run(() => half("clip") && has("running"))).toEqual([null, "SIGKILL"]);
  expect(await run()).toEqual([0, null]);

  const { generations: takes, productions, spend } = new ProjectStore(root).state();
  const landed = takes.filter(({ status }) => status === "succeeded");
  const lost = takes.filter(({ status }) => status === "uncertain");
  // They still waited for their turn when their desk died.
  const unsent = takes.filter(({ status }) => status === "failed");
  expect(landed.length + lost.length + unsent.length).toBe(takes.length);

  // Each take's words are its own: they tell what a service made for which.
  const asked = mock.requests.filter(({ operation }) => KINDS[operation]);
  expect(new Set(asked.map(({ body }) => JSON.stringify(body))).size).toBe(asked.length);
  const bills = new Map(
    mock.work.map((work) => [`${KINDS[work.operation]} ${work.prompt}`, work.costUsd]),
  );
  expect(bills.size).toBe(mock.work.length);
  expect(unsent.filter(({ kind, prompt }) => bills.has(`${kind} ${prompt}`))).toEqual([]);
  for (const take of landed) {
    const bill = bills.get(`${take.kind} ${take.prompt}`);
    expect(bill).toEqual(knownCost(take) ?? expect.any(Number));
  }
  for (const [service, { used }] of Object.entries(mock.accounts)) {
    expect(spend.byProvider[service] ?? 0).toBeGreaterThanOrEqual(used - 1e-9);
  }

  const streams = landed.map(async ({ id, kind, output }) => [
    id,
    (await streamsOf(output?.path ?? "")) === HOLDS[kind],
  ]);
  expect(await Promise.all(streams)).toEqual(landed.map(({ id }) => [id, true]));
  const shots = productions.flatMap(({ sequences }) => sequences.flatMap((scene) => scene.shots));
  const kindsOf = (ids: readonly string[]) =>
    landed.filter(({ id }) => ids.includes(id)).map(({ kind }) => kind);
  expect(shots.map((each) => [each.status, ...kindsOf(each.takes).sort()])).toEqual(
    Array.from({ length: SHOTS }, () => ["review", "image", "video", "voice"]),
  );
  expect(landed.filter(({ kind }) => kind === "music")).toHaveLength(1);
});
