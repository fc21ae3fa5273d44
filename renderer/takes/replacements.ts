import type { WindowIntent } from "../../shared/intents.ts";
import type { ProjectFile, Take } from "../../shared/records.ts";
import { saysMore } from "../../shared/shots/reads.ts";
import { takeOf } from "../../shared/takes/landed.ts";
import { isOwnPicture } from "../../shared/takes/ownPictures.ts";
import { isRecord } from "../../shared/values.ts";
import { shotIn } from "./requests/pieces.ts";
import {
  episodeSlots,
  finishedTakes,
  holdsTake,
  isDesignSlot,
  pickIntentFor,
  productionIn,
  type SlotKey,
  type SlotRecords,
  slotChoice,
  slotKeyOf,
  type TakeSlot,
} from "./slots.ts";

/**
 * Which landed takes are chosen by themselves: the first of an empty slot, and the one that the creator asked for in
 * place of the slot's own. What they asked for is marked, and outlives the window.
 */

const STORAGE_KEY = "mivo.replacements";
const KEPT_MS = 30 * 24 * 60 * 60_000;

interface Marks {
  /** What they are stored under. */
  key: string;
  /** When each slot's replacement was asked for. */
  askedAt: Map<string, string>;
  /** Those of an earlier window whose take may have been chosen by then. */
  earlier: Set<string>;
}

/** The marks of each production that was looked at since the window opened, and those of each show's design. */
const loaded = new Map<string, Marks>();

export const replacementsKey = (folderId: string, productionId: string): string =>
  `${folderId}/${productionId}`;

function stored(): Record<string, unknown> {
  try {
    const kept: unknown = JSON.parse(localStorage.getItem(STORAGE_KEY) ?? "");
    return isRecord(kept) ? kept : {};
  } catch {
    return {};
  }
}

function isKept(at: unknown): at is string {
  return typeof at === "string" && Date.now() - Date.parse(at) <= KEPT_MS;
}

/** The replacement of a design is chosen in whichever episode is open by then. */
function marksOf(production: string, slot: SlotKey): Marks {
  const key = isDesignSlot(slot) ? production.replace(/[^/]*$/, "") : production;
  const known = loaded.get(key);
  if (known) return known;
  const kept = stored()[key];
  const askedAt = new Map<string, string>();
  for (const [name, at] of Object.entries(isRecord(kept) ? kept : {})) {
    if (isKept(at)) askedAt.set(name, at);
  }
  const marks = { key, askedAt, earlier: new Set(askedAt.keys()) };
  loaded.set(key, marks);
  return marks;
}

/** Where the page's storage takes nothing, the marks last as long as the window. */
function save({ key, askedAt }: Marks): void {
  const { [key]: _, ...others } = stored();
  const marked = askedAt.size > 0 ? { [key]: Object.fromEntries(askedAt) } : {};
  try {
    localStorage.setItem(STORAGE_KEY, JSON.stringify({ ...others, ...marked }));
  } catch {}
}

export function markReplacements(key: string, slots: readonly SlotKey[], askedAt: string): void {
  const marked = slots.map((slot) => {
    const marks = marksOf(key, slot);
    marks.askedAt.set(slot, askedAt);
    marks.earlier.delete(slot);
    return marks;
  });
  for (const marks of new Set(marked)) save(marks);
}

/** Whether there was a mark. */
export function clearReplacement(key: string, slot: SlotKey): boolean {
  const marks = marksOf(key, slot);
  marks.earlier.delete(slot);
  const wasMarked = marks.askedAt.delete(slot);
  if (wasMarked) save(marks);
  return wasMarked;
}

/** The slot's take is being chosen now: once it is held, its mark is no leftover of an earlier window. */
export function pickUnderWay(key: string, slot: SlotKey): void {
  marksOf(key, slot).earlier.delete(slot);
}

/* What waits to be chosen */

export interface AwaitedPick {
  key: SlotKey;
  intent: WindowIntent;
}

interface PickRecords extends SlotRecords {
  file: Pick<ProjectFile, "id" | "show">;
}

const isSince = ({ createdAt }: Take, askedAt: string): boolean =>
  Date.parse(createdAt) >= Date.parse(askedAt);

/** The creator has put a picture of their own there since they asked. */
function isOverruled(slot: TakeSlot, records: SlotRecords, askedAt: string): boolean {
  const chosen = takeOf(records.generations, slotChoice(slot, records));
  return chosen !== undefined && isOwnPicture(chosen) && isSince(chosen, askedAt);
}

/** Drops the marks of what has been settled otherwise. */
function settleMarks(key: string, slots: readonly TakeSlot[], records: SlotRecords): void {
  const settled = slots.filter((slot) => {
    const slotKey = slotKeyOf(slot);
    const marks = marksOf(key, slotKey);
    const askedAt = marks.askedAt.get(slotKey);
    if (askedAt === undefined) return false;
    if (isOverruled(slot, records, askedAt)) return true;
    const [newest] = marks.earlier.has(slotKey) ? finishedTakes(slot, records.generations) : [];
    return newest && isSince(newest, askedAt) && holdsTake(slot, records, newest);
  });
  for (const slot of settled) clearReplacement(key, slotKeyOf(slot));
}

/** The newest read of a line that was cut since says too much, and one from before it other words still. */
function isOfLongerLine(slot: TakeSlot, records: SlotRecords, newest: Take): boolean {
  if (slot.kind !== "read") return false;
  const production = productionIn(records, slot.productionId);
  const shot = production && shotIn(production, slot.shotId);
  return shot !== undefined && saysMore(newest, shot);
}

/** The choices to make now. It also forgets settled marks, so it is never asked while drawing. */
export function awaitedPicks(records: PickRecords, productionId: string): AwaitedPick[] {
  const key = replacementsKey(records.file.id, productionId);
  const slots = episodeSlots(records, productionId);
  settleMarks(key, slots, records);
  return slots.flatMap((slot) => {
    const slotKey = slotKeyOf(slot);
    const newest = finishedTakes(slot, records.generations).find((take) => !isOwnPicture(take));
    if (!newest || isOfLongerLine(slot, records, newest)) return [];
    const asked = marksOf(key, slotKey).askedAt.get(slotKey);
    const isReplacement =
      asked !== undefined && isSince(newest, asked) && !holdsTake(slot, records, newest);
    const isAwaited = slotChoice(slot, records) === undefined || isReplacement;
    return isAwaited ? [{ key: slotKey, intent: pickIntentFor(slot, newest) }] : [];
  });
}
