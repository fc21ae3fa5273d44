/*
 * Builds an in-memory bridge that answers the window's calls without a main process. `fakeBridge`
 * lays the caller's boot values over `BOOT`, derives default answers from the result through
 * `goodDay`, and lets scripted answers replace them one by one. Each method in `CHANNELS` records
 * its call before it looks up the answer, and each event in `EVENTS` has a set of listeners that
 * `tell` calls. The answers keep no state between calls, so a change that was accepted does not
 * show in a later read unless the answers are changed too.
 */
import {
  type AppInfo,
  type BootSnapshot,
  type Bridge,
  CHANNELS,
  EVENTS,
} from "../../shared/bridge.ts";
import { modelRef } from "../../shared/catalog/names.ts";
import { PROVIDERS, providerSpec } from "../../shared/catalog/providers.ts";
import type { Catalog } from "../../shared/catalog/types.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import type { StatsView } from "../../shared/counts.ts";
import { newShowCrew } from "../../shared/crews/copies.ts";
import type { OwnCrewFile } from "../../shared/crews/ownFile.ts";
import { cutFilePath } from "../../shared/cut/movieFile.ts";
import type { FeedbackDraft, FeedbackNote, FeedbackState } from "../../shared/feedback.ts";
import type { ProviderId } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { take } from "../../shared/takes/takes.fixture.ts";
import type { UpdateState } from "../../shared/updates.ts";
import { freeze } from "../../shared/values.ts";
import { folderView } from "./folder.fixture.ts";

/**
 * A desk for the window that answers as it is told. Whatever it gives is frozen: the window shares main's records, and
 * writes into none.
 */

type Desk = Bridge<File>;
type Method = keyof typeof CHANNELS;
type Event = keyof typeof EVENTS;
/**
 * Read from the bridge's own type: the first parameter of the listener that the event's
 * subscribing method takes.
 */
type PayloadOf<E extends Event> = Parameters<Parameters<Desk[E]>[0]>[0];

type Listener = (payload: unknown) => void;

/** An answer that throws is a call that main refuses. */
export type Answers = {
  /**
   * A plain value and a promise both fit, because the bridge awaits whatever comes back.
   */
  [M in Method]: (
    ...args: Parameters<Desk[M]>
  ) => Awaited<ReturnType<Desk[M]>> | ReturnType<Desk[M]>;
};

export interface FakeBridge {
  /** Stands in for `mivo`. */
  mivo: Desk;
  /** May be changed at any time. */
  answers: Answers;
  /** What the window asked on a channel, call by call. */
  asked(method: Method): unknown[][];
  tell<E extends Event>(event: E, payload: PayloadOf<E>): void;
}

const info: AppInfo = {
  version: "1.4.0",
  name: "Mivo",
  platform: "darwin",
  language: "en",
  languagePreference: "system",
  hideAccount: false,
  previews: false,
  vaultAvailable: true,
  dataDir: "/Users/ana/Library/Application Support/Mivo",
  home: "/Users/ana",
  mode: "packaged",
};

const nothingListed: Catalog = {
  image: [],
  video: [],
  voice: [],
  music: [],
  text: [],
  fetchedAt: "2026-03-14T08:00:00.000Z",
};

const BOOT: BootSnapshot = {
  language: "en",
  project: null,
  undos: [],
  providers: PROVIDERS.map(({ id, name, capabilities, access }) => ({
    id,
    name,
    capabilities,
    access,
    connected: false,
  })),
  info,
  catalog: nothingListed,
  words: {},
};

const counts: StatsView = {
  ready: true,
  to: "posthog-eu",
  on: false,
  mode: "ask",
  answered: false,
  ask: false,
  days: 3,
  installId: null,
  retiredIds: [],
  waiting: null,
  receipts: [],
  erasure: "privacy@mivo.example",
  numbers: "https://mivo.example/numbers",
};

/**
 * Takes its version from the `info` above, so another `info` given at boot does not reach it.
 */
const updates: UpdateState = {
  current: info.version,
  ring: "latest",
  mode: "on",
  auto: true,
  outcome: "up-to-date",
  available: null,
  downloaded: null,
  checkedAt: "2026-03-14T08:00:00.000Z",
  installing: false,
  error: null,
};

const feedback: FeedbackState = {
  notes: [],
  mac: { macos: "15.3", chip: "arm64" },
  version: info.version,
  language: "en",
  unseen: 0,
  fixedHere: [],
};

const message = { month: "2026-03", body: '{ "event": "mivo_month" }' };

/**
 * Only the kind and the text follow the draft. Id, reference and time are fixed, so two notes made
 * here cannot be told apart by their id.
 */
const note = (draft: Partial<FeedbackDraft> = {}): FeedbackNote => ({
  id: "7Q2M0000000000000000000000",
  reference: "7Q2M0-00000",
  kind: draft.kind ?? "other",
  text: draft.text ?? "",
  at: "2026-03-14T09:30:00.000Z",
  delivery: "sent",
  unseen: false,
});

const ownCrew: OwnCrewFile = {
  kind: "mivo-crew",
  format: "vertical",
  crew: { ...newShowCrew("vertical"), id: "crew_000000000001", name: "Night crew" },
  savedAt: "2026-03-14T09:30:00.000Z",
  rev: 1,
};

const edited = { ok: true, file: ownCrew } as const;
const quote = { usd: 0.06, model: "maker/writer", modelLabel: "Writer" };
const landed = { ok: true, runId: "run_1", inverse: null } as const;

/**
 * `made` is spread after the request, so the provider and model read from the key win over fields
 * of the same name.
 */
function sent({ modelKey, ...request }: TakeRequest, place: number) {
  const { provider, model } = modelRef(modelKey);
  const made = { provider: providerSpec(provider).id, model, modelLabel: model };
  return {
    modelKey,
    take: take({ ...request, ...made, id: `gen_${place}`, status: "submitting" }),
  };
}

/** What a desk answers on a good day. */
function goodDay({ info, providers, catalog, project }: BootSnapshot): Answers {
  // Made once for the bridge when no project was given, so `openSample` and `createShow` hand back
  // the same view.
  const view = project ?? folderView();
  // Serves `setKey`: the provider comes back as connected, while `providers` goes on giving the
  // boot list.
  const provider = (id: ProviderId): ProviderInfo => {
    const { name, capabilities, access } = providerSpec(id);
    return { id, name, capabilities, access, connected: true };
  };
  return {
    appInfo: () => info,
    // Only "system" has to be resolved; any other preference is itself the language.
    setLanguage: (preference) => (preference === "system" ? "en" : preference),
    setHideAccount: (on) => on,
    setPreviews: (on) => on,

    recentProjects: () => [],
    samples: () => [],
    openProject: () => null,
    openSample: () => view,
    createShow: () => view,
    closeProject() {},
    reveal() {},
    exportWork: () => null,

    // Accepts any revision and adds one to it: rev 4 is answered with 5. No count is kept, so
    // sending 4 again gives 5 again.
    apply: ({ rev }) => ({ ok: true, rev: rev + 1, inverse: null }),
    keepWords() {},
    adjustCrew: ({ rev }) => ({
      ok: true,
      rev: rev + 1,
      inverse: null,
      saved: { id: ownCrew.crew.id, rev: 1 },
    }),
    ownCrews: () => [],
    saveCrew: () => edited,
    renameOwnCrew: () => edited,
    editOwnCrew: () => edited,
    updateOwnCrew: () => edited,
    declineOwnCrew: () => edited,
    createOwnCrew: () => edited,
    removeOwnCrew: () => ({ ok: true }),
    exportOwnCrew: () => ({ ok: true, saved: true }),
    importOwnCrews: () => ({ canceled: true, files: [] }),

    providers: () => providers,
    openCredits() {},
    openKeysPage() {},
    setKey: provider,
    removeKey: () => providers,
    signInOpenRouter: () => ({ ok: true }),
    cancelSignIn() {},
    catalog: () => catalog ?? nothingListed,

    // `map` passes the index as `place`, so two requests become gen_0 and gen_1. The numbering
    // starts over with each call, and ids repeat across calls.
    generateMany: (requests) => ({ slots: requests.map(sent) }),
    quoteWrite: () => ({ ...quote, basis: "basis" }),
    write: () => landed,
    quoteWatch: () => quote,
    watchEpisode: () => landed,
    quoteOriginality: () => quote,
    checkOriginality: () => landed,
    rereadDraft: () => landed,

    mediaTiming: () => null,
    measure: () => ({}),
    renderCut: (productionId, which) => ({
      path: cutFilePath(productionId, which),
      durationSec: 60,
    }),
    renderCurrent: () => false,
    exportEpisode: () => null,
    importMusic: () => null,
    ownPicture: () => null,

    stats: () => counts,
    statsPreview: () => ({ id: null, ...message }),
    // Without a mode the one in `counts` stays: `{ on: true }` is answered with the mode "ask".
    // `stats` still gives the unchanged `counts` afterwards.
    statsChoose: ({ on, mode = counts.mode }) => ({ ...counts, answered: true, on, mode }),
    statsMode: (mode) => ({ ...counts, mode }),
    statsNewId: () => counts,
    statsReview: () => counts,
    statsBytes: (id) => ({ id, ...message }),

    feedback: () => feedback,
    sendFeedback: (draft) => ({ state: { ...feedback, notes: [note(draft)] }, note: note(draft) }),
    resendFeedback: () => ({ state: feedback, note: note() }),
    deleteFeedback: () => ({ state: feedback, note: null }),
    seenFeedback: () => feedback,
    toldFeedbackFixed: () => feedback,

    updateState: () => updates,
    checkForUpdates: () => updates,
    setAutoUpdates: (auto) => ({ ...updates, auto }),
    installUpdate: () => ({ ok: false, reason: "nothing-ready" }),
  };
}

export function fakeBridge(
  boot: Partial<BootSnapshot> = {},
  scripted: Partial<Answers> = {},
): FakeBridge {
  // The merge is shallow: a key given in `boot` replaces the whole default value under it.
  const snapshot = freeze({ ...BOOT, ...boot });
  const answers = { ...goodDay(snapshot), ...scripted };
  const calls: { method: string; args: unknown[] }[] = [];
  const listeners = new Map<string, Set<Listener>>();

  const methods = Object.keys(CHANNELS).map((method) => [
    method,
    async (...args: unknown[]) => {
      // Recorded before the answer is sought, so `asked` also lists calls whose answer throws. As
      // the function is async, such a throw reaches the window as a rejected promise.
      calls.push({ method, args });
      // Looked up at each call and not captured beforehand; that is what lets a changed answer
      // count from the next call on.
      const answer: (...args: unknown[]) => unknown = Reflect.get(answers, method);
      return freeze(await answer(...args));
    },
  ]);
  const subscriptions = Object.keys(EVENTS).map((event) => {
    const told = new Set<Listener>();
    listeners.set(event, told);
    return [
      event,
      (listener: Listener) => {
        // A Set holds the same function only once. With a wrapper for each subscription, a
        // listener that subscribes twice is called twice, and ending one subscription leaves the
        // other.
        const own: Listener = (payload) => listener(payload);
        told.add(own);
        return () => void told.delete(own);
      },
    ];
  });
  return {
    mivo: {
      ...Object.fromEntries([...methods, ...subscriptions]),
      boot: snapshot,
      // Stands outside `answers` and `calls`: it cannot be scripted, and `asked` does not list it.
      pathForFile: async (file) => `/Users/ana/Movies/${file.name}`,
    },
    answers,
    // `flatMap` takes away one layer of arrays, so the arguments are wrapped once to stay
    // together. Two calls give two lists, and a call without arguments gives an empty one.
    asked: (method) => calls.flatMap((call) => (call.method === method ? [call.args] : [])),
    tell(event, payload) {
      freeze(payload);
      // Listeners run synchronously, in the order they subscribed. One that throws stops the rest,
      // and its error reaches whoever called `tell`.
      for (const listener of listeners.get(event) ?? []) listener(payload);
    },
  };
}
