/** Which rows of a list are chosen, and what the keys and presses of a person make of it. */
export interface Choice {
  readonly chosen: readonly number[];
  /** Where the arrow keys go on from; -1 before anything was chosen. */
  readonly at: number;
  /** The other end of a range. */
  readonly anchor: number;
}

export const NO_CHOICE: Choice = { chosen: [], at: -1, anchor: -1 };

export const chooseOne = (row: number): Choice => ({ chosen: [row], at: row, anchor: row });

export function chooseUpTo(choice: Choice, row: number): Choice {
  const anchor = Math.max(choice.anchor, 0);
  const first = Math.min(anchor, row);
  const chosen = Array.from({ length: Math.abs(row - anchor) + 1 }, (_, i) => first + i);
  return { chosen, at: row, anchor };
}

export function toggle(choice: Choice, row: number): Choice {
  const others = choice.chosen.filter((chosen) => chosen !== row);
  const chosen = others.length < choice.chosen.length ? others : [...others, row];
  return { chosen, at: row, anchor: row };
}

/** The row that a key leads to, or null for a key that leads nowhere. */
export function rowAfter(key: string, at: number, count: number): number | null {
  const steps: Readonly<Record<string, number>> = {
    ArrowUp: -1,
    ArrowDown: 1,
    PageUp: -10,
    PageDown: 10,
    Home: -count,
    End: count,
  };
  const step = Object.hasOwn(steps, key) ? steps[key] : undefined;
  if (step === undefined || count === 0) return null;
  return Math.min(Math.max(at + step, 0), count - 1);
}

/** Letters typed soon after one another make one beginning. */
export interface Typed {
  readonly text: string;
  readonly atMs: number;
}

const PAUSE_MS = 900;

export const typeOn = (typed: Typed, key: string, atMs: number): Typed => ({
  text: atMs - typed.atMs < PAUSE_MS ? typed.text + key : key,
  atMs,
});

/** The first row from `at` on whose name begins as typed, whatever the case and accents. */
export function rowTyped(names: readonly string[], typed: Typed, at: number): number | null {
  const compare = new Intl.Collator(undefined, { sensitivity: "base" }).compare;
  const begins = (name: string) => compare(name.slice(0, typed.text.length), typed.text) === 0;
  // A single letter pressed again goes on to the next such name.
  const from = typed.text.length > 1 ? Math.max(at, 0) : at + 1;
  for (let i = 0; i < names.length; i++) {
    const row = (from + i) % names.length;
    if (begins(names[row] ?? "")) return row;
  }
  return null;
}
