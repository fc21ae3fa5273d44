import { setTimeout as sleep } from "node:timers/promises";
import { mockEndpoints } from "../../main/providers/hosts.ts";
import {
  imageCatalog,
  musicCatalog,
  videoCatalog,
} from "../../main/providers/openrouter/mediaCatalog.ts";
import { mediaAdapters } from "../../main/providers/registry.ts";
import { admitBatch } from "../../main/runner/admission.ts";
import { createJobs } from "../../main/runner/jobs.ts";
import { findModel } from "../../main/runner/models.ts";
import { createPriceHolds } from "../../main/runner/priceHolds.ts";
import { createPrepaidLedger } from "../../main/runner/purses.ts";
import { createRunner } from "../../main/runner/runner.ts";
import { processAlive } from "../../main/store/lockFile.ts";
import { createFolderLocks } from "../../main/store/locks.ts";
import { now } from "../../main/store/recordFiles.ts";
import { ProjectStore } from "../../main/store/store.ts";
import {
  DIRECT_MODELS,
  RUNWARE_SEEDANCE,
  RUNWARE_SEEDREAM,
  SEEDANCE_DIRECT,
  SEEDREAM_DIRECT,
} from "../../shared/catalog/entries.ts";
import { DIRECT_PRICES } from "../../shared/catalog/prices.ts";
import { providerName } from "../../shared/catalog/providers.ts";
import type { Catalog, MediaModel } from "../../shared/catalog/types.ts";
import type { Take } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { heldOn } from "../../shared/takes/held.ts";
import { isOnItsWay } from "../../shared/takes/money.ts";
import { PREPAID } from "../../shared/takes/purse.ts";

/**
 * A desk in a process of its own, and a creator who wants each shot of the first episode drawn, filmed and spoken,
 * and one piece of music. They go on wherever the last desk died, and ask anew for what was lost with it.
 */

const [, , root = "", profile = "", origin = ""] = process.argv;

/* The desk */

const endpoints = mockEndpoints(origin);
const listed = await Promise.all(
  [imageCatalog, videoCatalog, musicCatalog].map((read) => read(endpoints.openrouter)),
);
const models = [...listed.flat(), ...DIRECT_MODELS];
const holds = createPriceHolds(
  () => `${profile}/broken-prices.json`,
  () => Object.keys(DIRECT_PRICES),
);
function catalog(): Catalog {
  const ofKind = (kind: MediaModel["kind"]) =>
    models.filter((model) => model.kind === kind && !holds.keys().has(model.key));
  return {
    image: ofKind("image"),
    video: ofKind("video"),
    voice: ofKind("voice"),
    music: ofKind("music"),
    text: [],
    fetchedAt: now(),
  };
}

const locks = createFolderLocks({
  userData: profile,
  version: "1.0.0",
  pid: process.pid,
  boot: "this boot",
  now: Date.now,
  alive: processAlive,
});
if (!locks.acquire(root).ok) throw new Error("another desk holds the folder");
const store = new ProjectStore(root);
const place = { root, folderId: store.file().id };
const ledger = createPrepaidLedger(PREPAID);
const runner = createRunner({
  store: () => store,
  vault: { get: () => "key" },
  catalog,
  adapters: mediaAdapters(),
  endpoints,
  newer: () => false,
  changed: () => {},
  priceBroken: holds.add,
  emit(take) {
    jobs.changed(take);
    ledger.note(take);
  },
  now: Date.now,
  sleep: (ms) => sleep(Math.min(ms, 100)),
});
const jobs = createJobs({ runner, locks });

runner.resume(store);
for (const take of store.state().generations.filter(isOnItsWay)) ledger.note(take);
jobs.resumed(place, (id) => store.hasGeneration(id));

const purse = { usd: 100, complete: true, readAt: now() };

function press(requests: readonly TakeRequest[]): void {
  const { spend, file, generations } = store.state();
  const takes = requests.map((request) => {
    const model = findModel(catalog(), request.modelKey);
    if (!model) throw new Error(`no model ${request.modelKey}`);
    const { label, provider } = model;
    const quote = runner.estimate(request);
    const shown = quote.usd ?? undefined;
    return { model: label, provider, providerName: providerName(provider), quote, shown };
  });
  const refusal = admitBatch({
    takes,
    spent: spend.totalUsd,
    budget: file.budgetUsd,
    purse: () => purse,
    held: (provider, since) =>
      heldOn(provider, [...ledger.on(provider, since), ...jobs.takes(), ...generations], since),
  });
  if (refusal) throw new Error(JSON.stringify(refusal));
  for (const request of requests) jobs.sent(runner.generate(request), place);
}

/* The creator */

const WANTED = {
  picture: {
    kind: "image",
    models: [
      "openrouter:google/gemini-3-pro-image",
      `byteplus:${SEEDREAM_DIRECT}`,
      `runware:${RUNWARE_SEEDREAM}`,
    ],
  },
  clip: {
    kind: "video",
    models: [
      "openrouter:google/veo-3.1-lite",
      `byteplus:${SEEDANCE_DIRECT}`,
      `runware:${RUNWARE_SEEDANCE}`,
    ],
  },
  read: { kind: "voice", models: ["elevenlabs:eleven_v3"] },
  music: { kind: "music", models: ["openrouter:google/lyria-3-clip-preview"] },
} as const;

const PARAMS = { ratio: "9:16", durationSec: 4, audio: true, voiceId: "MockVoice00000000001" };

interface Wish {
  role: keyof typeof WANTED;
  words: string;
  n?: number;
  shotId?: string;
}

/** Nothing for what is there or on its way, and for a clip whose picture is still to come. */
function missing(takes: readonly Take[], { role, words, n = 0, shotId }: Wish): TakeRequest[] {
  const takesOf = (made: string) =>
    takes.filter(({ links }) => links?.role === made && links.shotId === shotId);
  const tried = takesOf(role);
  if (tried.some((take) => isOnItsWay(take) || take.output)) return [];
  const picture = takesOf("picture").find(({ output }) => output)?.output;
  if (role === "clip" && !picture) return [];
  if (tried.length > 2) throw new Error(`${words} ${tried[0]?.error}`);

  const { kind, models } = WANTED[role];
  return [
    {
      kind,
      modelKey: models[n % models.length] ?? "",
      prompt: tried.length > 0 ? `${words} Take ${tried.length + 1}.` : words,
      presets: {},
      params: PARAMS,
      references: role === "clip" && picture ? [{ path: picture.path, role: "first_frame" }] : [],
      links: { productionId, role, ...(shotId !== undefined && { shotId }) },
    },
  ];
}

const productionId = "prod_one";
const shots = store.production(productionId)?.sequences.flatMap((scene) => scene.shots) ?? [];

const wishes: Wish[] = shots.flatMap(({ id: shotId, description, line }, n) => [
  { role: "picture", words: description, n, shotId },
  { role: "read", words: line?.text ?? "", n, shotId },
  { role: "clip", words: description, n, shotId },
]);
wishes.push({ role: "music", words: "Low strings under a harbour at night." });

for (let isWhole = false; !isWhole; await sleep(100)) {
  const takes = store.state().generations;
  const wanted = wishes.flatMap((wish) => missing(takes, wish));
  if (wanted.length > 0) press(wanted);
  isWhole = runner.active().length === 0;
}
locks.releaseAll();
