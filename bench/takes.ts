/*
 * Started without arguments, the program goes through its measures one by one and forks itself
 * twice for each: first as the mock services, which send back their origin, then as the measure,
 * which takes that origin as an argument. A measure gets a desk in a fresh temporary folder, sends
 * takes through the runner, waits for them with `landed` and gives its figure and limit to `hold`.
 * An exit code other than 0 marks the whole run as failed, but the measures after it still run.
 */
import { type ChildProcess, fork } from "node:child_process";
import { randomFillSync } from "node:crypto";
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { createWriter } from "../main/agent/writer.ts";
import { createBatch } from "../main/desk/batch.ts";
import { createComponents } from "../main/desk/components.ts";
import { mockEndpoints } from "../main/providers/hosts.ts";
import { mediaAdapters } from "../main/providers/registry.ts";
import { createRunner, type Runner } from "../main/runner/runner.ts";
import { createFacts } from "../main/shell/facts.ts";
import { series, take } from "../main/store/commands/commands.fixture.ts";
import { writeFolder } from "../main/store/desk.fixture.ts";
import { generationFile } from "../main/store/paths.ts";
import { recordText } from "../main/store/recordFiles.ts";
import { ProjectStore } from "../main/store/store.ts";
import { clipListings, pictureListings } from "../mock/openrouterListings.ts";
import { startMock } from "../mock/server.ts";
import { CHANNELS } from "../shared/bridge.ts";
import { mediaModel } from "../shared/catalog/fixtures.ts";
import type { TakeReference } from "../shared/records.ts";
import type { TakeRequest } from "../shared/takeRequest.ts";
import { hold, median, millis } from "./limits.ts";

/**
 * A large batch of pictures with references, many presses in a large folder, one press of as many takes, and one very
 * long clip. Each runs in a process of its own, since the memory of a process is measured at its highest, and so do
 * the services.
 */

const MB = 1_000_000;
/**
 * The labels given to `hold` and the count of 12 first readings are written out for 120, so they
 * have to change along with this.
 */
const BATCH = 120;

/** What a medium is known by at its start and its end, around as many other bytes as it is to have. */
const media = (head: string, size: number, end: string): Buffer => {
  const bytes = randomFillSync(Buffer.alloc(size));
  // Latin-1 keeps each character in one byte, where UTF-8 would make two of "\x89". The head and
  // the end come on top of `size`: `png(2 * MB)` has 8 + 2,000,000 + 4 = 2,000,012 bytes.
  return Buffer.concat([Buffer.from(head, "latin1"), bytes, Buffer.from(end, "latin1")]);
};
const png = (size: number): Buffer => media("\x89PNG\r\n\x1a\n", size, "IEND");
const film = (size: number): Buffer =>
  media("\0\0\0\x18ftypmp42", size, "hdlr\0\0\0\0\0\0\0\0vide");

const picture = mediaModel(
  "image",
  pictureListings[0]?.id ?? "",
  { kind: "image", perImage: 0.03 },
  { maxReferences: 6 },
);
const clip = mediaModel("video", clipListings[0]?.id ?? "", {
  kind: "per-second",
  byResolution: { "720p": 0.1 },
});

const request: TakeRequest = {
  kind: "image",
  modelKey: picture.key,
  prompt: "A harbour at night",
  presets: {},
  params: {},
  references: [],
};

async function services(): Promise<void> {
  const mock = await startMock();
  mock.script("openrouter", "picture", { media: png(2 * MB), delayMs: 50 }, BATCH);
  // The 300 MB are made in this process, so they don't count in the peak that the clip's measure
  // reads of its own.
  mock.script("openrouter", "clip", { media: film(300 * MB) });
  // Sent last: the parent starts the measure on this message, and by then the answers must be
  // scripted.
  process.send?.(mock.origin);
}

interface Desk {
  store: ProjectStore;
  runner: Runner;
  /** Waits until nothing is under way, and fails unless that many takes landed. */
  landed(count: number): Promise<void>;
}

/**
 * The folder is written before the store opens it. `before` is what it holds at that point, so
 * takes that a measure writes by itself count as landed too.
 */
function openDesk(origin: string, root: string): Desk {
  writeFolder(root, series());
  const store = new ProjectStore(root);
  // Leaves ample room: the measure `press` sends 7 rounds of 240 pictures, which at 0.03 come to
  // 50.40.
  store.saveFile({ budgetUsd: 1000 });
  const before = store.state().generations.length;
  const runner = createRunner({
    store: () => store,
    vault: { get: () => "key" },
    catalog: () => ({
      image: [picture],
      video: [clip],
      voice: [],
      music: [],
      text: [],
      fetchedAt: new Date().toISOString(),
    }),
    adapters: mediaAdapters(),
    endpoints: mockEndpoints(origin),
    emit: () => {},
    changed: () => {},
    newer: () => false,
    priceBroken: () => {},
    now: Date.now,
    // Caps the waits that the runner asks for: 5,000 ms become 100, while 50 stay 50.
    sleep: (ms) => sleep(Math.min(ms, 100)),
  });
  return {
    store,
    runner,
    // `count` runs from the opening of the desk, not from the last call: the second round of
    // `presses` passes 240 + 3,000.
    async landed(count) {
      while (runner.active().length > 0) await sleep(20);
      const takes = store.state().generations;
      const missing = takes.filter(({ status }) => status !== "succeeded");
      if (missing.length > 0 || takes.length !== before + count) {
        throw new Error(`Not every take landed: ${missing[0]?.error}`);
      }
    },
  };
}

/** The desk with all that judges a press of the window, on the same folder. */
async function wholeDesk(root: string) {
  // Inside the measured folder, so that `measure` removes it along with the rest.
  const profile = join(root, "profile");
  const appPath = process.cwd();
  const program = { appPath, resourcesPath: appPath, packaged: false };
  // Stands in for the window: what the desk registers on a channel is kept here, and `press` calls
  // it directly.
  const calls = new Map<string, (...args: unknown[]) => unknown>();
  const { desk, folder, gate } = createComponents({
    shell: {
      ...createFacts(program, profile),
      handle: (channel, answer) => void calls.set(channel, answer),
      canEncrypt: () => true,
      encrypt: Buffer.from,
      decrypt: String,
      updater: () => null,
      quit() {},
    },
    overrides: { mockProviders: origin },
    release: false,
    smoke: false,
    send() {},
    inFront: () => true,
    postNotice() {},
    feedbackRound() {},
    channelOf: () => "",
    // The writer needs the desk and the desk needs this callback, so `writer` is looked up only
    // when news comes. A call before `createWriter` has returned would throw.
    takeNews: (take, root) => writer.emit(take, root),
    posterOf: async () => null,
  });
  const writer = createWriter(desk);
  desk.vault.set("openrouter", "key", "pasted");
  await Promise.all([desk.catalog().load(), desk.connections.test("openrouter")]);
  desk.locks.acquire(root);
  folder.enter(root, { writer: true });
  gate.handle(CHANNELS.generateMany, createBatch({ folder, desk, writer }));
  const requests = Array.from({ length: BATCH }, () => request);
  const prices = requests.map(() => 1);
  return {
    desk,
    leave: folder.leave,
    press() {
      const answer = calls.get(CHANNELS.generateMany)?.(requests, prices);
      // A channel without a handler fails as well: `JSON.stringify(undefined)` gives undefined,
      // which has no `includes`.
      if (JSON.stringify(answer).includes('"refused"')) throw new Error("Not every take was sent.");
    },
  };
}

/**
 * Node gives the peak in kilobytes, so 1,500,000 becomes 1,500. It can't fall again within a
 * process, which is why measures don't share one.
 */
const highestMb = (): number => process.resourceUsage().maxRSS / 1000;

/**
 * Goes past the store, straight to the disk, as if another program had written the takes.
 */
function writeOldTakes(store: ProjectStore): void {
  for (let i = 0; i < 3000; i++) {
    const old = take(`gen_old${i}`);
    writeFileSync(store.p(generationFile(old.id)), recordText(old));
  }
}

const MEASURES: Record<string, (desk: Desk) => Promise<void>> = {
  async pictures({ store, runner, landed }) {
    const references: TakeReference[] = Array.from({ length: 6 }, (_, i) => {
      const path = store.writeMedia("lab", `reference${i}.png`, png(6 * MB));
      store.saveGeneration(take(`gen_ref${i}`, { output: { path, mediaType: "image/png" } }));
      return { path, role: "reference" };
    });
    // None of these is awaited, so all 120 are under way together. With a copy of its 36 MB of
    // references for each, they would need 4,320 MB, far above the limit of 1,500.
    for (let i = 0; i < BATCH; i++) runner.generate({ ...request, references });
    // The six references were saved as takes of their own.
    await landed(BATCH + 6);
    hold("120 pictures with six references of 6 MB, at the highest", highestMb(), 1500, " MB");
  },

  /** A press writes a record and goes through all others: plain files and first readings need the same of a machine. */
  async presses({ store, runner, landed }) {
    writeOldTakes(store);
    // Until the running code pauses, the store does not look for what others wrote.
    await sleep(0);
    // A real record's text, so that the plain files are as large as a take's.
    const text = recordText(store.state().generations[0]);
    const ratios: number[] = [];
    for (let round = 1; round <= 5; round++) {
      let [pressed, plain] = [0, 0];
      for (let i = 0; i < BATCH; i++) {
        const start = performance.now();
        // Only the part of a press that runs before `generate` returns is timed; the rest goes on
        // until `landed`.
        runner.generate(request);
        const between = performance.now();
        writeFileSync(store.p(`plain_${round}_${i}.json`), text, { flush: true });
        // At 0, 10 and so on up to 110: twelve readings by a new store, which has nothing in
        // memory yet. They count as plain work.
        if (i % 10 === 0) new ProjectStore(store.root).state();
        pressed += between - start;
        plain += performance.now() - between;
      }
      ratios.push(pressed / plain);
      await landed(BATCH * round + 3000);
    }
    const what =
      "120 presses in a folder of 3,000 takes, over 120 plain files and 12 first readings";
    hold(what, median(ratios), 1.5);
  },

  async press({ store, runner }) {
    writeOldTakes(store);
    const { desk, press, leave } = await wholeDesk(store.root);
    const ended = async (): Promise<void> => {
      // Two runners work on this folder, the plain one and the whole desk's, and both have to be
      // idle before the next timing starts.
      while (runner.active().length + desk.runner.active().length > 0) await sleep(20);
    };
    const ratios: number[] = [];
    for (let round = 0; round < 7; round++) {
      const singly = await millis(() => {
        for (let i = 0; i < BATCH; i++) runner.generate(request);
      });
      await ended();
      // Below 1 the single press is faster: 90 ms over 120 ms gives 0.75.
      ratios.push((await millis(press)) / singly);
      await ended();
    }
    leave();
    hold("one press of 120 takes, over 120 sent by themselves", median(ratios), 1.5);
  },

  async clip({ runner, landed }) {
    // Read before the take is sent, so that what the process needed to start isn't charged to the
    // clip. The limit of 600 is twice the clip's size.
    const before = highestMb();
    runner.generate({ ...request, kind: "video", modelKey: clip.key });
    await landed(1);
    hold("a clip of 300 MB raises memory by", highestMb() - before, 600, " MB");
  },
};

async function measure(name: string, origin: string): Promise<void> {
  const root = mkdtempSync(join(tmpdir(), "mivo-bench-takes-"));
  try {
    // With an unknown name nothing happens, and no desk is opened: the arguments of a skipped call
    // aren't evaluated.
    await MEASURES[name]?.(openDesk(origin, root));
  } finally {
    rmSync(root, { recursive: true, force: true });
  }
}

const program = fileURLToPath(import.meta.url);

async function all(): Promise<void> {
  for (const name of Object.keys(MEASURES)) {
    const mock: ChildProcess = fork(program, ["services"]);
    // `once` listens in the same turn as the fork, so the message can't come too early.
    const [origin] = await once(mock, "message");
    // A child ended by a signal has the code null, which counts as a failure too.
    const [code] = await once(fork(program, [name, String(origin)]), "exit");
    if (code !== 0) process.exitCode = 1;
    // The services would go on listening otherwise; the next measure gets fresh ones.
    mock.kill();
  }
}

/**
 * `wholeDesk` reads this `origin` too, so it must be set before a measure starts.
 */
const [, , part, origin = ""] = process.argv;
if (part === undefined) await all();
else if (part === "services") await services();
else await measure(part, origin);
