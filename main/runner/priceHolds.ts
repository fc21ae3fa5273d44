import { isRecord } from "../../shared/values.ts";
import { now, PRIVATE, readRecord, writeWhole } from "../store/recordFiles.ts";

/**
 * The models that were billed above the price that the desk cites for them. They are offered no more: nothing ever
 * releases one.
 */

interface PriceHold {
  key: string;
  /** What the provider billed, and the price that was shown. */
  billedUsd: number;
  priceUsd: number;
  at: string;
}

export interface PriceHolds {
  /** The models to keep out of the catalog. */
  keys(): ReadonlySet<string>;
  add(key: string, billedUsd: number, priceUsd: number): void;
}

type Held = Pick<PriceHold, "key">;

const isHeld = (value: unknown): value is Held =>
  isRecord(value) && typeof value.key === "string" && value.key !== "";

/** Null for a file that is there and doesn't read. */
function holdsIn(file: string): Held[] | null {
  const reading = readRecord(file);
  if (!reading) return [];
  const holds = "value" in reading ? reading.value : null;
  return Array.isArray(holds) && holds.every(isHeld) ? holds : null;
}

export function createPriceHolds(fileOf: () => string, cited: () => readonly string[]): PriceHolds {
  const added = new Map<string, PriceHold>();

  function keep(): void {
    const file = fileOf();
    const holds = holdsIn(file);
    if (!holds) return;
    const kept = new Set(holds.map(({ key }) => key));
    const all = [...holds, ...[...added.values()].filter(({ key }) => !kept.has(key))];
    writeWhole(file, JSON.stringify(all, null, 2), PRIVATE);
  }

  return {
    keys() {
      // Any of the models with a cited price may be one that the file names.
      const holds = holdsIn(fileOf())?.map(({ key }) => key) ?? cited();
      return new Set([...holds, ...added.keys()]);
    },
    add(key, billedUsd, priceUsd) {
      if (!added.has(key)) added.set(key, { key, billedUsd, priceUsd, at: now() });
      try {
        keep();
      } catch {
        // The model is held for as long as the desk runs, and a later bill writes it again.
      }
    },
  };
}
