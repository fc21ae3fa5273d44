import { randomUUID } from "node:crypto";
import { statSync } from "node:fs";
import { setImmediate as nextTurn } from "node:timers/promises";
import { providerName } from "../../shared/catalog/providers.ts";
import { takeUsd } from "../../shared/catalog/takePrice.ts";
import { BLOCKS, type TakeEstimate } from "../../shared/catalog/takeSentences.ts";
import type { ProviderId, Take, TakeRemote } from "../../shared/records.ts";
import { isRecordId } from "../../shared/rules.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { dateAfter } from "../../shared/takes/dates.ts";
import { originOf } from "../providers/addresses.ts";
import { createPatience, type Patience } from "../providers/busy.ts";
import { BeforeSend, KnownUncertain, Refusal, Uncertain } from "../providers/failures.ts";
import { baseOf, type Endpoints } from "../providers/hosts.ts";
import { reasonOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { asError, isUnsent, withCost } from "./endings.ts";
import { createEstimate, type EstimateDeps } from "./estimate.ts";
import { createEnds } from "./landing.ts";
import { createLine, type Load, type Place } from "./line.ts";
import { findModel } from "./models.ts";
import { newTake } from "./newTake.ts";
import { type Look, newLook } from "./outputs.ts";
import { createTakeRecords } from "./records.ts";
import { createSender, type Outgoing, type Sent } from "./sending.ts";
import { createTracking } from "./tracking.ts";

/**
 * Turns a priced request into a take and carries it to its end. Each state in which the provider may have billed
 * is on disk before the next step, and nothing is ever sent twice.
 */

export interface RunnerDeps extends EstimateDeps {
  endpoints: Endpoints;
  /** Told every take record that is written, or that should have been. */
  emit(take: Take, root: string): void;
  /** Told after every record that is written, and where one finds no room. */
  changed(): void;
  /** Whether a newer desk claimed the folder. */
  newer(root: string): boolean;
  /** Told when a model billed more than the price that the desk cites for it. */
  priceBroken(key: string, billedUsd: number, priceUsd: number): void;
  now(): number;
  sleep(ms: number): Promise<void>;
}

export interface Runner {
  estimate(request: TakeRequest): TakeEstimate;
  /** Answers the take once its record is written, without waiting for anything: the sending goes on by itself. */
  generate(request: TakeRequest): Take;
  /** Picks up the takes of a folder that were on their way when a desk last left it, or those of them with these ids. */
  resume(store: ProjectStore, ids?: ReadonlySet<string>): void;
  /** The takes of the folder to pick up again soon: their output or record was refused, or their provider away. */
  behind(store: ProjectStore): ReadonlySet<string>;
  /** The takes of the folder that wait for room on its disk, by their ids. They come by themselves once it has some. */
  withoutRoom(store: ProjectStore): string[];
  /** Whether there still is no room for one of these, and so for no other take either. */
  lacksRoom(store: ProjectStore): boolean;
  /** The takes that found no room before the desk stopped, and whose providers are asked for them now, by their ids. */
  fetchedAgain(): string[];
  /** The takes of the folder that may be there by now. One that came damaged each time is fetched when it is opened. */
  worthALook(store: ProjectStore): ReadonlySet<string>;
  /** The takes that are being sent or followed now, in any folder. */
  active(): Take[];
  /** Whether this desk sent the take, or its provider told of it: for any other there is only its record's word. */
  vouchesFor(id: string): boolean;
  /** The paid takes that no folder took yet, nor where they are made, by their ids: a quit would lose them. */
  unsaved(): string[];
  /** The desk quits: what still waits for its turn would be billed, and lost. */
  stopSending(): void;
}

/** How many bytes of reference files the sends under way may hold together. */
const REFERENCES_IN_HAND = 150_000_000;
/** To one provider. */
const SENDS_AT_ONCE = 8;

/** The folder's files that a request takes along. */
const referenceBytes = (store: ProjectStore, { references }: Take): number =>
  references
    .filter(({ path }) => store.hasMedia(path))
    .reduce((bytes, { path }) => bytes + statSync(store.p(path)).size, 0);

/**
 * What is left of the credit may be too little for a clip and enough for a voice: other takes go meanwhile. A service that has
 * too many requests takes on none of them.
 */
const isCreditHeld = (refusal: unknown): boolean =>
  refusal instanceof Refusal && refusal.reason === "creditHeld";

/** What goes wrong in telling the desk says nothing of the take: it must not read as a failure of it. */
const quietly =
  <Told extends unknown[]>(tell: (...told: Told) => void) =>
  (...told: Told): void => {
    try {
      tell(...told);
    } catch (error) {
      console.error("A take's change could not be passed on:", error);
    }
  };

/** For work that nobody waits for. */
function alone(work: Promise<void>): void {
  work.catch((error: unknown) => console.error("A take could not be carried on:", error));
}

export function createRunner(deps: RunnerDeps): Runner {
  const { catalog, adapters, endpoints, newer, audioOf, now, sleep } = deps;
  const keyOf = (provider: ProviderId) => deps.vault.get(provider);
  const iso = () => new Date(now()).toISOString();

  const records = createTakeRecords({
    store: deps.store,
    emit: quietly(deps.emit),
    changed: quietly(deps.changed),
    newer,
    sleep,
  });
  const sent = new Map<string, number>();
  const ends = createEnds({ records, newer, sent, priceBroken: quietly(deps.priceBroken), now });
  const join = createLine(REFERENCES_IN_HAND);
  const tracking = createTracking({ adapters, endpoints, keyOf, records, ends, join, now, sleep });
  const send = createSender({ adapters, endpoints, keyOf, audioOf });
  const estimate = createEstimate(deps);
  const inflight = new Map<string, Take>();
  /**
   * Of all takes that wait until their provider takes them on, by its id. With a patience of its own each, the last of a board
   * would wait for half an hour behind credit that never comes back.
   */
  const patience = new Map<string, Patience>();
  let sends = true;

  const foundNoRoom = ({ errorCode }: Take): boolean => errorCode === "not_saved";
  const follow = (store: ProjectStore, take: Take): void => {
    const end = tracking.follow(store, take);
    // Looked for in vain, it is no longer on its way, though its record stays the same.
    alone(foundNoRoom(take) ? end.finally(quietly(deps.changed)) : end);
  };
  const isActive = ({ id }: Take): boolean => inflight.has(id) || tracking.takes.has(id);

  /* Sending */

  /** A take that had to wait is written as being sent before it goes: until then it reads as unsent. */
  function goes({ store, take: waiting, model, request }: Outgoing): Take | null {
    if (!sends) return null;
    const home = records.home(store, waiting);
    const onDisk = home?.generation(waiting.id);
    // Another desk took the folder over meanwhile, and told the creator that nothing was sent.
    if (onDisk && !isUnsent(onDisk)) return null;
    if (home && ends.lacksRoom(home)) {
      throw new BeforeSend("disk_full", "The show's disk is full, so nothing was sent.");
    }
    // The takes before it may have been billed past the price of the press, or prices have been read anew.
    const offered = findModel(catalog(), model.key);
    const usd = offered && takeUsd(offered, request);
    if (usd == null || usd > waiting.estimateUsd) {
      throw new Error(`${model.label} is no longer offered at this price: nothing was sent.`);
    }
    const { intent } = waiting;
    const take: Take = {
      ...waiting,
      phase: "sending",
      ...(intent && { intent: { ...intent, at: iso() } }),
    };
    try {
      records.save(store, take);
    } catch (cause) {
      const message = `Its record could not be written, so nothing was sent: ${reasonOf(cause)}`;
      throw new Error(message, { cause });
    }
    inflight.set(take.id, take);
    return take;
  }

  async function arrived({ store, take, model }: Outgoing, sent: Sent): Promise<void> {
    patience.delete(model.provider);
    if ("data" in sent) {
      ends.land(store, take, sent.data, sent.costUsd);
      return;
    }
    const { job, base } = sent;
    // Its clip would land as this one, and this one's be lost without a word.
    if (!tracking.claims(take, job.id)) {
      const name = providerName(model.provider);
      throw new Uncertain(
        `${name} answered with the job of another take. This one may have been billed; check your ${name} account before trying again.`,
      );
    }
    const remote = { ...job, origin: originOf(base), submittedAt: iso() };
    const running: Take = { ...take, status: "running", phase: "queued", remote };
    const saved = await records.persistFirmly(store, running);
    if (saved !== "landed elsewhere") follow(store, running);
  }

  /** Also those that wait for their turn, or for credit. */
  const goingTo = (provider: string): number =>
    [...inflight.values()].filter((take) => take.provider === provider).length;

  /** A provider is asked no more often for many takes than for as many as go there at once. */
  function waitAfter(refusal: unknown, { way: provider, atOnce }: Load): number | undefined {
    const wait = patience.get(provider) ?? createPatience(now);
    patience.set(provider, wait);
    const asking = isCreditHeld(refusal) ? goingTo(provider) : atOnce;
    return wait(refusal, Math.ceil(asking / atOnce));
  }

  /** Its service takes it on only later. Until then it stands as unsent, so that a quit leaves it so. */
  async function waitUnsent(store: ProjectStore, refused: Take, refusal: unknown, ms: number) {
    const take: Take = { ...refused, phase: "queued" };
    inflight.set(take.id, take);
    if (records.persist(store, take) !== "written") throw refusal;
    await sleep(ms);
  }

  async function carryOut(outgoing: Outgoing, load: Load, first: Place): Promise<void> {
    const { store } = outgoing;
    const { id } = outgoing.take;
    const current = (): Take => inflight.get(id) ?? outgoing.take;
    let place = first;
    try {
      await place.turn;
      // The other takes of a batch are written before this one reads its pictures.
      await nextTurn();
      await store.newTakesStay();
      for (;;) {
        const take = isUnsent(current()) ? goes({ ...outgoing, take: current() }) : current();
        if (!take) return;
        const sending = { ...outgoing, store: records.home(store, take) ?? store, take };
        try {
          return await arrived(sending, await send(sending));
        } catch (refusal) {
          const ms = waitAfter(refusal, load);
          if (ms === undefined) throw refusal;
          const isHeld = isCreditHeld(refusal);
          if (isHeld) place.leave();
          await waitUnsent(store, take, refusal, ms);
          if (isHeld) place = join(load);
          await place.turn;
        }
      }
    } catch (error) {
      const failure = asError(error);
      const isOpen = failure instanceof Uncertain && !(failure instanceof KnownUncertain);
      const take = current();
      if (!isOpen || !askAbout(store, take, failure.cost)) ends.fail(store, take, failure);
    } finally {
      place.leave();
      inflight.delete(id);
      if (goingTo(load.way) === 0) patience.delete(load.way);
    }
  }

  /** Where the desk's own id went along as the task's, the provider can be asked what became of it. */
  function jobByIntent({ intent, provider }: Take): TakeRemote | undefined {
    if (!intent || !provider || !adapters.get(provider)?.clip) return undefined;
    const { id, origin, at: submittedAt } = intent;
    return { id, ...(origin !== undefined && { origin }), submittedAt };
  }

  function askAbout(store: ProjectStore, take: Take, charged?: number): boolean {
    const remote = jobByIntent(take);
    if (!remote) return false;
    const asked: Take = {
      ...withCost(take, charged),
      status: "running",
      phase: "asking the provider",
      remote,
    };
    ends.checkBill(asked, charged);
    if (records.persist(store, asked) !== "written") return false;
    follow(store, asked);
    return true;
  }

  /* After a stop */

  /** The job of a take is known here alone where its record was refused: before anything else it goes on record. */
  function withJob(store: ProjectStore, take: Take): Take {
    const known = records.refused.get(take.id);
    records.refused.delete(take.id);
    if (!known?.remote || take.remote) return take;
    records.persist(store, known);
    return known;
  }

  async function pickUp(
    store: ProjectStore,
    onDisk: Take,
    isFull: boolean,
    look: Look,
  ): Promise<void> {
    if (isActive(onDisk)) {
      // It goes on by itself. A job that its record doesn't know yet would be lost with the desk.
      const refused = records.refused.get(onDisk.id);
      if (refused) records.persist(store, refused);
      return;
    }
    const take = withJob(store, onDisk);
    if (ends.landAgain(take, isFull)) return;
    if (ends.unsaved.has(take.id)) {
      // What still finds no room is not fetched from its provider.
      ends.failAgain(store, take);
      return;
    }
    const { status, output } = take;
    if (!output && status !== "failed" && ends.landFromFolder(store, take, look)) return;
    if (status === "running") follow(store, take);
    if (status === "uncertain" && !output && take.errorCode !== "not_kept") {
      // A picture that found no room before the desk stopped is with its provider alone.
      const remote = take.remote ?? jobByIntent(take);
      follow(store, { ...take, ...(remote && { remote }) });
    }
    if (status !== "submitting") return;
    if (isUnsent(take)) {
      if (ends.failAgain(store, take)) return;
      const message = "The app stopped before this request was sent. Nothing was billed.";
      ends.fail(store, take, new Error(message));
      return;
    }
    if (!ends.isKnown(take.id) && askAbout(store, take)) return;
    if (ends.failAgain(store, take)) return;
    records.persist(store, {
      ...take,
      status: "uncertain",
      errorCode: "stopped_while_sending",
      error:
        "The app stopped while this request was being sent. It may have reached the provider; check your account before trying again.",
      finishedAt: iso(),
      phase: undefined,
    });
  }

  return {
    estimate,
    generate(request) {
      const store = deps.store();
      if (!store) throw new Error(BLOCKS.openProject.blocked);
      const offered = catalog();
      const model = findModel(offered, request.modelKey);
      if (!model) throw new Error("Unknown model.");
      const { usd, blocked } = estimate(request);
      if (blocked !== undefined) throw new Error(blocked);
      if (usd === null) throw new Error(BLOCKS.noPrice(model.label).blocked);
      const { intents, sendsAtOnce = SENDS_AT_ONCE } = adapters.get(model.provider) ?? {};
      const unsent = newTake(model, request, {
        catalog: offered,
        estimateUsd: usd,
        createdAt: dateAfter(store.state().generations, now()),
        intent: intents && {
          id: randomUUID(),
          at: iso(),
          origin: originOf(baseOf(model.provider, endpoints)),
        },
      });
      const load = {
        way: model.provider,
        atOnce: sendsAtOnce,
        bytes: referenceBytes(store, unsent),
      };
      const place = join(load);
      const take: Take = { ...unsent, phase: place.waits ? "queued" : "sending" };
      try {
        records.save(store, take);
      } catch (error) {
        place.leave();
        throw error;
      }
      sent.set(take.id, usd);
      inflight.set(take.id, take);
      alone(carryOut({ store, take, model, request }, load, place));
      return take;
    },
    resume(store, ids) {
      if (!ids) store.tidy();
      const { generations } = store.state();
      for (const take of generations) if (take.remote) tracking.claims(take, take.remote.id);
      // The ids become files' names, and the folder may come from anybody.
      const takes = generations.filter(({ id }) => isRecordId(id) && (!ids || ids.has(id)));
      // What the creator asks for is tried at once.
      const isFull = ids !== undefined && ends.isFull(store, takes);
      const look = newLook();
      for (const take of takes) alone(pickUp(store, take, isFull, look));
    },
    behind(store) {
      const late = [...ends.unsaved.keys(), ...ends.unread, ...tracking.waiting];
      const ids = [...records.refused.keys(), ...late];
      return new Set(ids.filter((id) => store.hasGeneration(id)));
    },
    withoutRoom: (store) => [...records.withoutRoom.keys()].filter((id) => store.hasGeneration(id)),
    lacksRoom: ends.lacksRoom,
    fetchedAgain: () => [...tracking.takes.values()].filter(foundNoRoom).map(({ id }) => id),
    worthALook(store) {
      const ids = store.state().generations.map(({ id }) => id);
      return new Set(ids.filter((id) => !ends.isSpoilt(id)));
    },
    active: () => [...new Map([...inflight, ...tracking.takes]).values()],
    vouchesFor: (id) => sent.has(id) || tracking.found.has(id),
    unsaved: () => [...new Set([...ends.onlyHere(), ...records.jobsOnlyHere])],
    stopSending() {
      sends = false;
    },
  };
}
