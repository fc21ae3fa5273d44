import { randomUUID } from "node:crypto";
import { join } from "node:path";
import type { Language } from "../../../shared/bridge.ts";
import type { MonthMessage, StatsChoice, StatsMode, StatsView } from "../../../shared/counts.ts";
import { STATS } from "../../maker.ts";
import { writeJson } from "../writeJson.ts";
import { choose, offered, rotate, type StatsConsent } from "./consent.ts";
import type { Destination } from "./destination.ts";
import type { CountedFacts } from "./folders.ts";
import { leaks } from "./leaks.ts";
import { type AppFacts, firstKeptMonth, messageOf, monthProps, validate } from "./month.ts";
import { localDay, monthOf, monthsBetween, nextMonth } from "./months.ts";
import { createOutbox, type Outbox } from "./outbox.ts";
import { readState, type StatsState, shouldAsk, withBuilt, withDay } from "./state.ts";

/** The monthly usage counts: kept on this Mac, and sent only with the creator's consent. */

export interface StatsDeps {
  /** The profile's folder of the counts. */
  dir: string;
  /** Milliseconds. */
  clock(): number;
  /** The clock stands: what it says is not remembered. */
  clockFixed: boolean;
  destination: Destination | null;
  app: AppFacts;
  language(): Language;
  /** The keys of the catalog's models. */
  models(): ReadonlySet<string>;
  facts(): CountedFacts;
  publish(view: StatsView): void;
}

export interface Stats {
  destination: Destination | null;
  view(): StatsView;
  /** Notes a day of use. */
  used(): void;
  /** Builds the months that are due, and sends what may leave. */
  tick(): void;
  flush: Outbox["flush"];
  start(): void;
  stop(): void;
  /** The message that this month would send as it stands. */
  preview(): MonthMessage | null;
  choose(choice: StatsChoice): StatsView;
  setMode(mode: StatsMode): StatsView;
  newId(): StatsView;
  /** The creator's answer to a month that waits. */
  review(id: string, send: boolean): StatsView;
  bytes(id: string): MonthMessage | null;
  /** How many months have not left yet. */
  queued(): number;
}

const FIRST_TICK_MS = 3000;
const TICK_MS = 3_600_000;
const MONTHS_AT_ONCE = 3;
/** The day of the next month on which a month is built without the folders that are still missing. */
const WAITED_ENOUGH = "04";

export function createStats(deps: StatsDeps): Stats {
  const { dir, clock, clockFixed, destination, app, language, models, publish } = deps;
  const stateFile = join(dir, "state.json");
  let state = readState(stateFile);
  let lastReading = { time: 0, at: performance.now() };
  let unsaved = false;
  let hourly: NodeJS.Timeout | undefined;
  let soon: NodeJS.Timeout | undefined;

  const { queue, receipts, purge, flush } = createOutbox({
    dir,
    destination,
    now,
    consent: () => state.consent,
    isUnsaved: () => unsaved,
    ended: () => void tell(),
    tryAgain: tickIn,
  });

  /** Never goes back: a clock that is turned back makes no month twice. */
  function now(): number {
    const seen = Math.max(clock(), Date.parse(state.lastSeenAt ?? "") || 0);
    if (clockFixed) return seen;
    const at = performance.now();
    lastReading = { time: Math.max(seen, lastReading.time + at - lastReading.at), at };
    return lastReading.time;
  }

  const today = (): string => localDay(now());
  const thisMonth = (): string => monthOf(today());

  /** Nothing takes effect that is not on the disk. */
  function save(next: StatsState): boolean {
    if (!writeJson(stateFile, next)) return false;
    state = next;
    return true;
  }

  function saveConsent(consent: StatsConsent, built = state.built): void {
    const newMode = consent.mode === state.consent.mode ? undefined : consent.mode;
    // Months wait again before the consent says so: a desk that ends in between sends none unseen.
    const isHeld = newMode !== "ask" || queue.approve(() => true, false);
    unsaved = !isHeld || !save({ ...state, consent, built });
    if (unsaved) throw new Error("stats_not_saved");
    if (newMode === "auto") queue.approve(() => true);
    purge();
  }

  function used(sessions = state.sessions): void {
    const time = now();
    const days = withDay(state.days, localDay(time));
    const isNewDay = days !== state.days;
    // The creator comes back to the window all day long.
    if (!isNewDay && sessions === state.sessions) return;
    const seen = clockFixed ? {} : { lastSeenAt: new Date(time).toISOString() };
    if (save({ ...state, sessions, days, ...seen }) && isNewDay) tell();
  }

  function view(): StatsView {
    const { consent, days } = state;
    const [waiting] = queue.waiting(consent.generation);
    return {
      ready: destination !== null,
      to: destination?.to ?? null,
      on: consent.on,
      mode: consent.mode,
      answered: consent.answered,
      ask: shouldAsk(state, destination !== null),
      days: days.length,
      installId: consent.installId,
      retiredIds: consent.retiredIds.toReversed(),
      waiting: consent.on && waiting ? { id: waiting.uuid, month: waiting.month } : null,
      receipts: receipts()
        .toReversed()
        .map(({ uuid, month, firstAt, outcome, installId }) => ({
          id: uuid,
          month,
          at: firstAt,
          outcome,
          installId,
        })),
      erasure: STATS.erasure,
      numbers: STATS.numbers,
    };
  }

  function tell(): StatsView {
    const current = view();
    publish(current);
    return current;
  }

  /** Of folders that are gone the next time, the first kept take is remembered. */
  function readFacts(): CountedFacts {
    try {
      const facts = deps.facts();
      const firstKept = firstKeptMonth(state.firstKept, facts.folders);
      if (firstKept !== undefined && firstKept !== state.firstKept) save({ ...state, firstKept });
      return facts;
    } catch {
      return { folders: [], known: { paths: [], secrets: [] }, missing: [] };
    }
  }

  /** Null where anything in it is not what the counts may hold. */
  function build(month: string, installId: string, { folders, known }: CountedFacts) {
    if (!destination) return null;
    const props = monthProps({
      month,
      folders,
      days: state.days,
      firstKept: state.firstKept,
      models: models(),
      app: { ...app, language: language() },
    });
    if (!validate(props).ok) return null;
    const uuid = randomUUID();
    const body = messageOf({ key: destination.key, uuid, installId, props });
    return leaks(body, known).length > 0 ? null : { uuid, month, body };
  }

  /** The last months in which the desk was used, where they are not built yet. */
  function due(): string[] {
    const { consent, days, built } = state;
    if (!destination || !consent.on || consent.since === null) return [];
    return monthsBetween(consent.since, thisMonth())
      .filter((month) => days.some((day) => monthOf(day) === month))
      .slice(-MONTHS_AT_ONCE)
      .filter((month) => !built.includes(month));
  }

  function buildDue(): void {
    const { installId, generation, mode } = state.consent;
    const open = due();
    if (open.length === 0 || installId === null) return;
    const facts = readFacts();
    // A folder may lie on a disk that is connected tomorrow.
    const months = open.filter(
      (month) => facts.missing.length === 0 || today() >= `${nextMonth(month)}-${WAITED_ENOUGH}`,
    );
    if (months.length === 0) return;
    const messages = months.flatMap((month) => build(month, installId, facts) ?? []);
    if (!save({ ...state, built: withBuilt(state.built, months) })) return;
    const row = { consent: generation, approved: mode === "auto" };
    for (const message of messages) {
      queue.push({ ...message, ...row, builtAt: new Date(now()).toISOString() });
    }
    tell();
  }

  /** Nobody waits for it: what fails is tried again the next time. */
  function tick(): void {
    try {
      buildDue();
    } catch (error) {
      console.error("The usage counts could not be built:", error);
    }
    void flush();
  }

  function tickIn(ms: number): void {
    clearTimeout(soon);
    soon = setTimeout(tick, ms).unref();
  }

  return {
    destination,
    view,
    used: () => used(),
    tick,
    flush,
    start() {
      used(state.sessions + 1);
      tickIn(FIRST_TICK_MS);
      hourly = setInterval(tick, TICK_MS).unref();
    },
    stop() {
      clearTimeout(soon);
      clearInterval(hourly);
    },
    preview() {
      if (!destination) return null;
      const consent = offered(state.consent, randomUUID);
      if (consent !== state.consent) saveConsent(consent);
      const id = consent.installId ?? consent.offeredId ?? "";
      const message = build(thisMonth(), id, readFacts());
      return message && { id: null, month: message.month, body: message.body };
    },
    choose(choice) {
      if (choice.on && !destination) throw new Error("stats_not_ready");
      saveConsent(choose(state.consent, choice, thisMonth(), randomUUID));
      if (choice.on) tick();
      return tell();
    },
    setMode(mode) {
      const { consent } = state;
      if (mode === consent.mode) return view();
      saveConsent({ ...consent, mode });
      if (mode === "auto") void flush();
      return tell();
    },
    newId() {
      const { consent, built } = state;
      if (consent.installId === null) return view();
      const tried = new Set(receipts().map(({ uuid }) => uuid));
      const untried = queue.all().filter(({ uuid }) => !tried.has(uuid));
      const again = untried.map(({ month }) => month);
      saveConsent(
        rotate(consent, randomUUID),
        built.filter((month) => !again.includes(month)),
      );
      tick();
      return tell();
    },
    review(id, send) {
      if (send) {
        queue.approve(({ uuid }) => uuid === id);
        void flush();
      } else {
        purge(({ uuid }) => uuid !== id);
      }
      return tell();
    },
    bytes(id) {
      const found = queue.get(id) ?? receipts().find(({ uuid }) => uuid === id);
      return found ? { id, month: found.month, body: found.body } : null;
    },
    queued: () => queue.all().length,
  };
}
