import { readablePrice } from "../../shared/price.ts";
import type { ProviderId, Take, TakeRemote } from "../../shared/records.ts";
import { knownCost } from "../../shared/takes/money.ts";
import { PAUSED, POLLED_MS } from "../../shared/takes/phase.ts";
import { originOf } from "../providers/addresses.ts";
import type { JobState, MediaAdapter } from "../providers/contracts.ts";
import {
  Elsewhere,
  KnownUncertain,
  Refusal,
  refusesKey,
  TaskEnded,
  TaskLost,
  Uncertain,
} from "../providers/failures.ts";
import { baseOf, type Endpoints, HOSTED } from "../providers/hosts.ts";
import type { ProjectStore } from "../store/store.ts";
import { answeredLater, asError, costIn, withCost } from "./endings.ts";
import type { Ends } from "./landing.ts";
import type { Join } from "./line.ts";
import type { Persisted, TakeRecords } from "./records.ts";

/** Follows the jobs that run at a provider until their output is in the folder. */

type Pause = (typeof PAUSED)[keyof typeof PAUSED];

/**
 * What may pass by itself: nobody has to open the folder anew for it. A gateway on the way refuses a good key at times.
 */
const PASSING: readonly Pause[] = [
  PAUSED.offline,
  PAUSED.notDownloaded,
  PAUSED.keyRefused,
  PAUSED.noCredit,
];

const POLL_EVERY_MS = 8000;
const FAILED_POLLS = 30;
const FAILED_KEEPS = 10;
/** A service may not know a new job everywhere yet, or not have the result of one that it calls done. */
const LOST_LOOKS = 12;
/** No service draws for so long: one that still says so has lost the picture. */
const DRAWN_MS = 10 * 60_000;
/** From one provider: a clip is held in memory until it is in the folder. */
const FETCHES_AT_ONCE = 4;

/** What follows from one look at a job. */
type Next =
  | { step: "look again" }
  | { step: "leave" }
  | { step: "pause"; phase: Pause }
  | { step: "fail"; failure: Error };

type Ready = Extract<JobState, { state: "ready" }>;

const AGAIN: Next = { step: "look again" };
const LEAVE: Next = { step: "leave" };
const pause = (phase: Pause): Next => ({ step: "pause", phase });

interface Followed {
  readonly store: ProjectStore;
  readonly remote: TakeRemote;
  readonly wasUncertain: boolean;
  take: Take;
  /** In a row. */
  failedPolls: number;
  lostLooks: number;
  /** Receipts that could not be written, and outputs that could not be fetched. */
  failedKeeps: number;
  /** What the provider reported, for as long as no record of it could be written. */
  unwritten: number | undefined;
}

export interface TrackingDeps {
  adapters: ReadonlyMap<ProviderId, MediaAdapter>;
  endpoints: Endpoints;
  keyOf(provider: ProviderId): string | null;
  records: TakeRecords;
  ends: Ends;
  join: Join;
  now(): number;
  sleep(ms: number): Promise<void>;
}

export interface Tracking {
  /** The followed takes as they are now, by id. */
  takes: ReadonlyMap<string, Take>;
  /** The takes that wait for their provider to be in reach again, by their ids. */
  waiting: ReadonlySet<string>;
  /** The takes that their providers told of, by their ids. */
  found: ReadonlySet<string>;
  /** Whether the job is this take's: it belongs to the first that claims it. */
  claims(take: Take, jobId: string): boolean;
  /** Follows a take's remote job to its end. A take that is followed already is left to that. */
  follow(store: ProjectStore, take: Take): Promise<void>;
}

/** An uncertain take shows no phase, and each change of its record warns the creator anew. */
const inPhase = ({ wasUncertain }: Followed, take: Take, phase: string): Take =>
  wasUncertain ? take : { ...take, phase };

const isUnauthorised = (failure: Refusal): boolean =>
  refusesKey(failure) || /\b40[13]\b/.test(failure.message);

export function createTracking(deps: TrackingDeps): Tracking {
  const { adapters, endpoints, keyOf, records, ends, join, now, sleep } = deps;
  const takes = new Map<string, Take>();
  const waiting = new Set<string>();
  const found = new Set<string>();
  /** The take of each provider's job, by their ids. */
  const owners = new Map<string, string>();

  function claims({ id, provider }: Take, jobId: string): boolean {
    const job = `${provider}\n${jobId}`;
    const owner = owners.get(job) ?? id;
    owners.set(job, owner);
    return owner === id;
  }

  function became(it: Followed, take: Take): void {
    it.take = take;
    takes.set(take.id, take);
  }

  function failedToKeep(it: Followed, phase: Pause): Next {
    it.failedKeeps += 1;
    return it.failedKeeps > FAILED_KEEPS ? pause(phase) : AGAIN;
  }

  async function look(it: Followed): Promise<Next> {
    const { take, remote, store } = it;
    // A folder that was moved took its takes along: they are followed from where it is opened next.
    if (!records.home(store, take)) return LEAVE;
    const adapter = take.provider && adapters.get(take.provider);
    if (!adapter?.clip) return pause(PAUSED.noAdapter);
    const base = baseOf(adapter.id, endpoints);
    const sentTo = remote.origin ?? originOf(remote.poll ?? baseOf(adapter.id, HOSTED));
    if (sentTo !== originOf(base)) return pause(PAUSED.elsewhere);
    const key = keyOf(adapter.id);
    if (!key) return pause(PAUSED.noKey);
    let job: JobState;
    try {
      job = await adapter.clip.poll({ key, base }, remote, take.kind);
    } catch (error) {
      return afterFailedPoll(it, error, keyOf(adapter.id) === key);
    }
    it.failedPolls = 0;
    it.lostLooks = 0;
    if (job.state === "ready" || !job.assumed) found.add(take.id);
    return job.state === "running" ? whileRunning(it, job.phase) : whenReady(it, job);
  }

  function afterFailedPoll(it: Followed, failure: unknown, sameKey: boolean): Next {
    if (failure instanceof Elsewhere) return pause(PAUSED.elsewhere);
    if (failure instanceof Refusal && failure.reason === "noCredit") return pause(PAUSED.noCredit);
    if (failure instanceof Refusal && isUnauthorised(failure)) {
      return sameKey ? pause(PAUSED.keyRefused) : AGAIN;
    }
    if (failure instanceof TaskLost && !it.wasUncertain) {
      it.lostLooks += 1;
      it.unwritten = failure.cost ?? it.unwritten;
      if (it.lostLooks < LOST_LOOKS) return AGAIN;
    }
    const isFinal =
      failure instanceof TaskEnded || failure instanceof Refusal || failure instanceof TaskLost;
    if (isFinal) return { step: "fail", failure };
    it.failedPolls += 1;
    return it.failedPolls > FAILED_POLLS ? pause(PAUSED.offline) : AGAIN;
  }

  function whileRunning(it: Followed, phase: string): Next {
    const take = inPhase(it, it.take, phase);
    if (take.phase !== it.take.phase) {
      became(it, take);
      if (records.persist(it.store, take) === "landed elsewhere") return LEAVE;
    }
    const age = now() - Date.parse(it.remote.submittedAt);
    if (take.kind === "image" && age > DRAWN_MS) {
      const message = "The provider has not told what became of this picture.";
      return { step: "fail", failure: new TaskLost(message, it.unwritten) };
    }
    // A time that does not read counts as long ago: nothing is polled for ever.
    return age <= POLLED_MS ? AGAIN : LEAVE;
  }

  async function whenReady(it: Followed, job: Ready): Promise<Next> {
    const cost = readablePrice(job.costUsd) ?? it.unwritten;
    if (cost !== undefined && cost !== knownCost(it.take)) {
      const receipt = await writeReceipt(it, cost);
      if (receipt === "landed elsewhere") return LEAVE;
      if (receipt === "refused") return failedToKeep(it, PAUSED.notWritten);
    }
    const way = `from ${it.take.provider}`;
    const place = join({ way, atOnce: FETCHES_AT_ONCE, bytes: 0 });
    try {
      await place.turn;
      return await bringIn(it, job, cost);
    } finally {
      place.leave();
    }
  }

  async function bringIn(it: Followed, job: Ready, cost: number | undefined): Promise<Next> {
    let data: Uint8Array;
    try {
      data = await job.fetch();
    } catch (error) {
      if (!(error instanceof Refusal || error instanceof Uncertain)) {
        return failedToKeep(it, PAUSED.notDownloaded);
      }
      if (error instanceof KnownUncertain) return { step: "fail", failure: error };
      const message = `The take was made, but its result could not be fetched: ${error.message}`;
      const known = error instanceof Uncertain ? (error.cost ?? cost) : cost;
      return { step: "fail", failure: new TaskLost(message, known, { cause: error }) };
    }
    try {
      ends.land(it.store, it.take, data, cost);
      return LEAVE;
    } catch (error) {
      return { step: "fail", failure: asError(error) };
    }
  }

  /** The cost is on record before anything else can go wrong with the take. */
  async function writeReceipt(it: Followed, cost: number): Promise<Persisted> {
    const receipt = inPhase(it, withCost(it.take, cost), "downloading");
    ends.checkBill(receipt, cost);
    const saved = await records.persistFirmly(it.store, receipt);
    if (saved === "refused") it.unwritten = cost;
    else became(it, receipt);
    return saved;
  }

  function finish(it: Followed, next: Next): void {
    const { store, take, unwritten, wasUncertain } = it;
    ends.checkBill(take, unwritten);
    const whole = knownCost(take) === undefined ? withCost(take, unwritten) : take;
    if (next.step === "pause") {
      if (PASSING.includes(next.phase)) waiting.add(take.id);
      records.persist(store, inPhase(it, whole, next.phase));
    }
    if (next.step !== "fail") return;
    if (!wasUncertain) {
      ends.fail(store, whole, next.failure);
      return;
    }
    const answered = answeredLater(whole, next.failure);
    ends.checkBill(answered, costIn(next.failure));
    records.persist(store, answered);
  }

  return {
    takes,
    waiting,
    found,
    claims,
    async follow(store, take) {
      const { id, remote, provider } = take;
      if (!remote || takes.has(id)) return;
      const wasUncertain = take.status === "uncertain";
      // One that waited goes on waiting after a single look in vain.
      const waited = waiting.delete(id);
      const counts = {
        failedPolls: waited ? FAILED_POLLS : 0,
        lostLooks: 0,
        failedKeeps: waited ? FAILED_KEEPS : 0,
      };
      const it: Followed = { store, remote, wasUncertain, take, unwritten: undefined, ...counts };
      takes.set(id, take);
      try {
        const pace = (provider && adapters.get(provider)?.pollEveryMs) ?? POLL_EVERY_MS;
        let next = AGAIN;
        while (next.step === "look again") {
          await sleep(pace);
          next = await look(it);
        }
        finish(it, next);
      } finally {
        takes.delete(id);
      }
    },
  };
}
