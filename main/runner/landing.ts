import { isUtf8 } from "node:buffer";
import { DIRECT_PRICES } from "../../shared/catalog/prices.ts";
import { readablePrice } from "../../shared/price.ts";
import type { Take, TakeOutput } from "../../shared/records.ts";
import { pastItsPrice } from "../../shared/takes/money.ts";
import { BeforeSend, KnownUncertain } from "../providers/failures.ts";
import { sniff } from "../providers/sniff.ts";
import { reasonOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { asError, costIn, ended, isUnsent, landed, withCost } from "./endings.ts";
import { tryToFile } from "./filing.ts";
import { misfit } from "./misfit.ts";
import { LAB, type Look, outputOf, replacesAnothers } from "./outputs.ts";
import type { TakeRecords } from "./records.ts";

/** The end of a take: its output in the folder, or the reason why there is none, and what it cost. */

export interface EndDeps {
  records: TakeRecords;
  newer(root: string): boolean;
  /** The prices of the takes that this desk sent, by their ids. */
  sent: ReadonlyMap<string, number>;
  /** Told when a model whose price the desk cites billed more than that. */
  priceBroken(key: string, billedUsd: number, priceUsd: number): void;
  now(): number;
}

export interface Ends {
  /** Fails with an uncertain ending when the output can't be kept or recorded. */
  land(store: ProjectStore, take: Take, data: Uint8Array, cost: number | undefined): void;
  /**
   * Lands an output that is in the folder already, where its record alone was refused, or the desk ended before that.
   * Answers whether there was one, or may be one that is left to the next look.
   */
  landFromFolder(store: ProjectStore, take: Take, look: Look): boolean;
  /** The takes whose outputs are left to the next look, by their ids. */
  unread: ReadonlySet<string>;
  /** A take whose file came damaged, or found another's in its place, time after time. */
  isSpoilt(id: string): boolean;
  /** Whether a take waits for room in the folder, and there still is none for it: nor is there for the next one then. */
  lacksRoom(store: ProjectStore): boolean;
  /** Whether the folder has no room yet for any clip among the takes that it did not take before. */
  isFull(store: ProjectStore, takes: readonly Take[]): boolean;
  /** Lands an output that its folder did not take before. Answers whether it did now. */
  landAgain(take: Take, isFull: boolean): boolean;
  /** The takes that were made and whose output or record was refused. */
  unsaved: ReadonlyMap<string, unknown>;
  /** Those among them that this desk alone has, by their ids. */
  onlyHere(): string[];
  /** Never fails: an ending that can't be written is told as uncertain. */
  fail(store: ProjectStore, take: Take, failure: Error): void;
  /** Whether it is known how a take ended, and only its record lacks that: nobody has to be asked. */
  isKnown(id: string): boolean;
  /** Writes the ending that the take's folder did not take before. Answers whether there was one. */
  failAgain(store: ProjectStore, take: Take): boolean;
  /**
   * Holds a model back from then on when its provider has just told this desk of a bill past the cited price, for a take that
   * it sent. A record may be anybody's: its own word for a bill or a price counts for nothing.
   */
  checkBill(take: Take, told: number | undefined): void;
}

/** What services send in place of media. A page opens as plain words: it is a stranger's. */
const TEXT = { ext: "txt", mediaType: "text/plain" };
const UNKNOWN = { ext: "bin", mediaType: "application/octet-stream" };

/**
 * How to land an output that its folder did not take. For a clip, which its provider still has, how many bytes its file
 * needs: none where that is there and its record alone was refused.
 */
type Again = (() => void) | number;

const needsRoom = (again: Again | undefined): again is number =>
  typeof again === "number" && again > 0;

/** What another fetch may mend: a service may have the rest of a file later, and the creator move the one in its place. */
const OF_FILE: readonly unknown[] = ["not_media", "name_taken"];
const MISFITS = 3;

export function createEnds({ records, newer, sent, priceBroken, now }: EndDeps): Ends {
  const finishedAt = (): string => new Date(now()).toISOString();
  /** The endings that could not be written, by take. */
  const unwritten = new Map<string, Take>();
  const unsaved = new Map<string, Again>();
  const unread = new Set<string>();
  /** How often such a file came for a take. */
  const misfits = new Map<string, number>();

  function checkBill(take: Take, told: number | undefined): void {
    const estimateUsd = sent.get(take.id);
    if (readablePrice(told) === undefined || estimateUsd === undefined) return;
    const key = `${take.provider}:${take.model}`;
    const past = Object.hasOwn(DIRECT_PRICES, key)
      ? pastItsPrice(withCost({ ...take, estimateUsd }, told))
      : null;
    if (past) priceBroken(key, past.billedUsd, past.priceUsd);
  }

  function keep(store: ProjectStore, take: Take, data: Uint8Array, cost?: number): TakeOutput {
    const { ext, mediaType } = sniff(data) ?? (isUtf8(data) ? TEXT : UNKNOWN);
    const name = `${take.id}.${ext}`;
    try {
      if (replacesAnothers(store, `media/${LAB}/${name}`, data)) {
        const message = `The take was made (and billed) but not saved: this show's media/${LAB} leads to another folder, which has a file called ${name} already. Move that file away, then open the show again.`;
        throw new KnownUncertain("name_taken", message, cost);
      }
      return { path: store.writeMedia(LAB, name, data), mediaType };
    } catch (cause) {
      if (cause instanceof KnownUncertain) throw cause;
      records.refusedBy(take, cause, data.byteLength);
      const message = `The take was made (and billed) but could not be saved on this Mac: ${reasonOf(cause)}`;
      throw new KnownUncertain("not_saved", message, cost, { cause });
    }
  }

  /** Has the take's record name its output. */
  function record(store: ProjectStore, take: Take, output: TakeOutput, cost?: number): void {
    const home = records.home(store, take);
    if (home) tryToFile(home, take, newer);
    const whole = landed(take, output, cost, finishedAt());
    checkBill(whole, cost);
    try {
      records.save(store, whole);
    } catch (cause) {
      const path = home ? output.path : store.p(output.path);
      const message = `The take was made and saved as ${path}, but its record could not be written: ${reasonOf(cause)}`;
      throw new KnownUncertain("record_not_written", message, cost, { cause });
    }
  }

  const bringIn: Ends["land"] = (store, take, data, cost) => {
    const home = records.home(store, take);
    const output = keep(home ?? store, take, data, cost);
    const path = home ? output.path : store.p(output.path);
    const trouble = misfit(take.kind, data);
    if (trouble) {
      const message = `${trouble} It is kept as ${path}. Check your account before trying again.`;
      throw new KnownUncertain("not_media", message, cost, { cameInstead: path });
    }
    record(store, take, output, cost);
  };

  const land: Ends["land"] = (store, take, data, cost) => {
    try {
      bringIn(store, take, data, cost);
    } catch (failure) {
      const code = failure instanceof KnownUncertain ? failure.code : undefined;
      const bytes = code === "record_not_written" ? 0 : data.byteLength;
      const again = take.remote ? bytes : () => landLater(store, take, data, cost);
      if (OF_FILE.includes(code)) misfits.set(take.id, (misfits.get(take.id) ?? 0) + 1);
      else unsaved.set(take.id, again);
      throw failure;
    }
  };

  /** The take's record says by then that its output found no room. */
  const landLater: Ends["land"] = (store, take, data, cost) => {
    try {
      land(store, take, data, cost);
    } catch (failure) {
      if (unsaved.has(take.id)) throw failure;
      fail(store, take, asError(failure));
    }
  };

  const fail: Ends["fail"] = (store, take, failure) => {
    const end = ended(take, failure, finishedAt());
    checkBill(end, costIn(failure));
    try {
      records.save(store, end);
    } catch {
      // On disk the take is still on its way: unless nothing of it left, it will be uncertain at the next opening.
      const neverLeft = failure instanceof BeforeSend || isUnsent(take);
      unwritten.set(take.id, end);
      records.tell(store, neverLeft ? end : { ...end, status: "uncertain" });
    }
  };

  return {
    checkBill,
    land,
    unread,
    landFromFolder(store, take, look) {
      unread.delete(take.id);
      const output = outputOf(store, take, look);
      if (!output) return false;
      if (output === "unread") {
        unread.add(take.id);
        return true;
      }
      try {
        record(store, take, output);
      } catch (failure) {
        unsaved.set(take.id, 0);
        fail(store, take, asError(failure));
      }
      return true;
    },
    isSpoilt: (id) => (misfits.get(id) ?? 0) >= MISFITS,
    unsaved,
    onlyHere: () => [...unsaved].flatMap(([id, again]) => (typeof again === "function" ? id : [])),
    lacksRoom(store) {
      const waiting = [...records.withoutRoom].filter(([id]) => store.hasGeneration(id));
      const sizes = waiting.map(([, bytes]) => bytes);
      return sizes.length > 0 && !store.hasRoom(LAB, Math.max(...sizes));
    },
    isFull(store, takes) {
      const sizes = takes.map(({ id }) => unsaved.get(id)).filter(needsRoom);
      return sizes.length > 0 && !store.hasRoom(LAB, Math.min(...sizes));
    },
    landAgain({ id }, isFull) {
      const again = unsaved.get(id);
      if (needsRoom(again) && isFull) return false;
      unsaved.delete(id);
      if (typeof again !== "function") return false;
      try {
        again();
        return true;
      } catch {
        return false;
      }
    },
    fail,
    isKnown(id) {
      const end = unwritten.get(id);
      return end?.status === "failed" || end?.errorCode !== undefined;
    },
    failAgain(store, { id }) {
      const end = unwritten.get(id);
      if (end && records.persist(store, end) !== "refused") unwritten.delete(id);
      return end !== undefined;
    },
  };
}
