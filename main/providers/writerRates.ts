import type { TextModel, TextRates } from "../../shared/catalog/types.ts";
import {
  amount,
  anyText,
  fits,
  listOf,
  maybe,
  open,
  orNull,
  type RulesOf,
} from "../../shared/rules.ts";
import { isRecord } from "../../shared/values.ts";
import { now, PRIVATE, readJson, writeWhole } from "../store/recordFiles.ts";
import { readTextProviders } from "./openrouter/textCatalog.ts";

/** What the providers of OpenRouter's writers charge at most, read model by model and kept for half a day. */

/** As far as it is known: a model that is in no list is asked for by its own name. */
export type Writer = Pick<TextModel, "key" | "id" | "aliasOf">;

interface Reading {
  /** Null when the providers give no price that reads. */
  rates: TextRates | null;
  readAt: string;
  /** The model that was priced: an alias may route to another one since. */
  of?: string;
}

const FRESH_MS = 12 * 60 * 60_000;
const READ_AT_ONCE = 8;

/** A time that does not read, or is still to come, tells nothing of the age. */
export function isFresh(at: string): boolean {
  const age = Date.now() - Date.parse(at);
  return age >= 0 && age <= FRESH_MS;
}

const rates = open({
  priceIn: amount,
  priceOut: amount,
  priceCached: maybe(amount),
  priceRequest: maybe(amount),
  priceTiers: maybe(listOf(open({ fromTokens: amount, priceIn: amount, priceOut: amount }))),
} satisfies RulesOf<TextRates>);
const reading = open({ rates: orNull(rates), readAt: anyText, of: maybe(anyText) });
const isReading = (value: unknown): value is Reading => fits(reading, value);

function readingsIn(file: string): Map<string, Reading> {
  const readings = new Map<string, Reading>();
  const kept = readJson(file);
  for (const [key, value] of Object.entries(isRecord(kept) ? kept : {})) {
    if (isReading(value)) readings.set(key, value);
  }
  return readings;
}

const pricedId = ({ id, aliasOf }: Writer): string => aliasOf ?? id;

const isOfNow = ({ of }: Reading, writer: Writer): boolean =>
  of === undefined || of === pricedId(writer);

export interface WriterRates {
  /** Nothing when they were not read for the model that a run would go to now. */
  of(writer: Writer): TextRates | null | undefined;
  /** Reads those that are missing or old, and tells whether any rates are new. A failed reading changes nothing. */
  read(writers: readonly Writer[]): Promise<boolean>;
}

export function createWriterRates(file: string, api: string): WriterRates {
  const readings = readingsIn(file);
  const running = new Map<string, Promise<void>>();
  let unsaved = false;

  function isDue(writer: Writer): boolean {
    // Nobody says where such an alias leads.
    if (writer.id.startsWith("~") && writer.aliasOf === undefined) return false;
    const known = readings.get(writer.key);
    return !known || !isFresh(known.readAt) || !isOfNow(known, writer);
  }

  async function readNow(writer: Writer): Promise<void> {
    try {
      const charged = await readTextProviders(writer, api);
      readings.set(writer.key, { rates: charged, readAt: now(), of: pricedId(writer) });
      unsaved = true;
    } catch {
      // The next quote asks again.
    } finally {
      running.delete(writer.key);
    }
  }

  function readOnce(writer: Writer): Promise<void> | undefined {
    // Another call may have read it while this one was at the writers before it.
    if (!isDue(writer)) return undefined;
    const read = running.get(writer.key) ?? readNow(writer);
    running.set(writer.key, read);
    return read;
  }

  function save(): void {
    try {
      writeWhole(file, JSON.stringify(Object.fromEntries(readings)), PRIVATE);
    } catch {
      // They hold for as long as the desk runs.
    }
  }

  return {
    of(writer) {
      const known = readings.get(writer.key);
      return known && isOfNow(known, writer) ? known.rates : undefined;
    },
    async read(writers) {
      const due = writers.filter(isDue);
      for (let from = 0; from < due.length; from += READ_AT_ONCE) {
        await Promise.all(due.slice(from, from + READ_AT_ONCE).map(readOnce));
      }
      if (!unsaved) return false;
      unsaved = false;
      save();
      return true;
    },
  };
}
