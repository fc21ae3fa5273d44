import { join } from "node:path";
import type { StatsOutcome } from "../../../shared/counts.ts";
import { writeJson } from "../writeJson.ts";
import type { StatsConsent } from "./consent.ts";
import { type Destination, sendMessage } from "./destination.ts";
import { MonthQueue, type MonthRow } from "./queue.ts";
import { RECEIPTS_KEPT, readReceipts, type StatsReceipt } from "./state.ts";

/** The months that wait to leave, how they leave, and the receipts of those that did or were tried. */

type WhyNot = "no_destination" | "off" | "unsaved" | "waiting";

export interface OutboxDeps {
  /** The profile's folder of the counts. */
  dir: string;
  destination: Destination | null;
  /** Milliseconds on the counts' clock. */
  now(): number;
  consent(): StatsConsent;
  /** The creator's last word could not be saved: until one is, nothing leaves. */
  isUnsaved(): boolean;
  /** Told whenever a flush ends. */
  ended(): void;
  /** Told when to try again. */
  tryAgain(inMs: number): void;
}

export interface Outbox {
  queue: MonthQueue;
  receipts(): readonly StatsReceipt[];
  /** Drops the months that the test does not keep, and those that the present consent does not cover. */
  purge(keeps?: (row: MonthRow) => boolean): void;
  /** Sends what may leave. */
  flush(): Promise<{ sent: number; why?: WhyNot }>;
}

const MINUTE = 60_000;

/** Each desk at another moment: a service that comes back is not met by all of them at once. */
const nextDelay = (attempt: number, random = Math.random()): number =>
  Math.round(Math.min(2 ** Math.min(attempt - 1, 6), 60) * MINUTE * (0.75 + random / 2));

export function createOutbox(deps: OutboxDeps): Outbox {
  const { dir, destination, now, consent, isUnsaved, ended, tryAgain } = deps;
  const receiptsFile = join(dir, "receipts.json");
  let receipts = readReceipts(receiptsFile);
  const queue = new MonthQueue(join(dir, "queue.json"), { now });
  queue.load();

  let attempts = 0;
  let notBefore = 0;
  let flushing: Promise<{ sent: number }> | undefined;
  /** The month that is on its way. */
  let leaving: { uuid: string; ending: AbortController } | undefined;

  function whyNot(): WhyNot | undefined {
    if (!destination) return "no_destination";
    if (!consent().on) return "off";
    if (isUnsaved()) return "unsaved";
    return Date.now() < notBefore ? "waiting" : undefined;
  }

  /** The consent, its generation and the approval are looked at anew before each month leaves. */
  const next = (): MonthRow | undefined =>
    whyNot() ? undefined : queue.ready(consent().generation)[0];

  async function sendAll(url: string): Promise<{ sent: number }> {
    let sent = 0;
    try {
      for (let row = next(); row; row = next()) if (await send(url, row)) sent += 1;
      return { sent };
    } finally {
      flushing = undefined;
      ended();
    }
  }

  /** Answers whether the service has it now. */
  async function send(url: string, row: MonthRow): Promise<boolean> {
    record(row, "sending");
    const ending = new AbortController();
    leaving = { uuid: row.uuid, ending };
    const outcome = await sendMessage(url, row.body, ending);
    leaving = undefined;
    if (outcome !== "unanswered") {
      record(row, outcome);
      queue.remove(row.uuid);
    } else if (queue.get(row.uuid)) {
      record(row, outcome);
      waitLonger();
    }
    if (outcome === "accepted") attempts = 0;
    return outcome === "accepted";
  }

  function waitLonger(): void {
    attempts += 1;
    const delay = nextDelay(attempts);
    notBefore = Date.now() + delay;
    tryAgain(delay);
  }

  function record({ uuid, month, body }: MonthRow, outcome: StatsOutcome): void {
    const lastAt = new Date(now()).toISOString();
    if (receipts.some((receipt) => receipt.uuid === uuid)) {
      save(receipts.map((one) => (one.uuid === uuid ? { ...one, lastAt, outcome } : one)));
    } else {
      const installId = consent().installId ?? "";
      save([...receipts, { uuid, month, installId, body, firstAt: lastAt, lastAt, outcome }]);
    }
  }

  function save(all: readonly StatsReceipt[]): void {
    receipts = all.slice(-RECEIPTS_KEPT);
    writeJson(receiptsFile, receipts);
  }

  function purge(keeps: (row: MonthRow) => boolean = () => true): void {
    const { on, generation } = consent();
    queue.purge((row) => on && row.consent === generation && keeps(row));
    if (leaving && !queue.get(leaving.uuid)) leaving.ending.abort();
    // What nobody confirmed, and is not queued any more, is not tried again.
    const isDropped = ({ uuid, outcome }: StatsReceipt): boolean =>
      (outcome === "sending" || outcome === "unanswered") && !queue.get(uuid);
    if (!receipts.some(isDropped)) return;
    save(receipts.map((one) => (isDropped(one) ? { ...one, outcome: "dropped" } : one)));
  }

  purge();

  return {
    queue,
    receipts: () => receipts,
    purge,
    async flush() {
      const why = whyNot();
      if (why || !destination) return { sent: 0, why: why ?? "no_destination" };
      purge();
      // One that has nothing to send would end before it is known to run.
      if (!flushing && !next()) return { sent: 0 };
      flushing ??= sendAll(destination.url);
      return flushing;
    },
  };
}
