import { useCallback, useMemo } from "react";
import type { ProviderInfo } from "../../../shared/connections.ts";
import type { Take } from "../../../shared/records.ts";
import type { TakeRequest } from "../../../shared/takeRequest.ts";
import { dateAfter } from "../../../shared/takes/dates.ts";
import { finishChanges } from "../../app/changeLine.ts";
import { type HeldTake, heldTakeReason } from "../../app/connection.ts";
import { currentFolderSnapshot } from "../../app/folder.ts";
import { createModuleStore } from "../../app/moduleStore.ts";
import { openSettings } from "../../app/sheets.ts";
import { type StoreValue, useStore } from "../../app/store.tsx";
import { translate } from "../../app/words.ts";
import type { WorkItem, WorkPlan } from "../../takes/plan.ts";
import { requestsUsd } from "../../takes/prices.ts";
import { clearReplacement, markReplacements, replacementsKey } from "../../takes/replacements.ts";
import {
  episodeSlots,
  isDesignSlot,
  productionIn,
  type SlotKey,
  slotKeyOf,
  takesOfSlot,
} from "../../takes/slots.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";
import { awaitedSlots } from "./autoPick.ts";
import { type EpisodeData, episodeData, isWritable } from "./data.ts";
import { episodeMediaPaths, knownLengths } from "./lengths.ts";
import { type NoteAnswered, sendNote } from "./notes.ts";
import { episodeRecords } from "./records.ts";

/** Sends the takes that a press pays for. What is under way is known here, also when its screen was left. */

/** A take that was sent and is not told yet keeps its item from being sent again, for no longer than this. */
const UNTOLD_MS = 8000;

/** Until its call is answered, then what it sent and when: by a clock that nobody sets back. */
type Sent = "under way" | { takeId: string; at: number };

/** By the item's slot. */
const sent = createModuleStore<ReadonlyMap<string, Sent>>(new Map());

const slotOf = ({ key: episode, state }: EpisodeData, { key }: WorkItem): string =>
  `${isDesignSlot(key) ? state.root : episode}\n${key}`;

function mark(
  data: EpisodeData,
  items: readonly WorkItem[],
  as: (item: WorkItem) => Sent | undefined,
): void {
  const marks = new Map(sent.get());
  for (const item of items) {
    const made = as(item);
    if (made === undefined) marks.delete(slotOf(data, item));
    else marks.set(slotOf(data, item), made);
  }
  sent.set(marks);
}

/** From when the episode shows the take, the take itself tells whether it is on its way. */
function isSent(data: EpisodeData, item: WorkItem): boolean {
  const as = sent.get().get(slotOf(data, item));
  if (as === undefined || as === "under way") return as !== undefined;
  const isTold = data.state.generations.some(({ id }) => id === as.takeId);
  return !isTold && performance.now() - as.at < UNTOLD_MS;
}

const allItems = ({ prep, board, reads, film, music }: WorkPlan): WorkItem[] => [
  ...prep,
  ...board,
  ...reads,
  ...film,
  ...(music ? [music] : []),
];

export interface SendOptions {
  /** The new takes take the place of what their slots hold. */
  replace?: boolean;
  /** Adds what the records don't hold, such as the creator's note: each request is made anew from the newest ones. */
  ask?: (request: TakeRequest) => TakeRequest;
  /** Whether an item can be made, as the records are by then. */
  only?: (item: WorkItem) => boolean;
  /** What the press does before it pays. False stops it. */
  before?: () => Promise<boolean>;
}

export interface TakeSender {
  /** Whether anything was sent. The items are as the press showed them. */
  send(items: readonly WorkItem[], options?: SendOptions): Promise<boolean>;
  busy: boolean;
}

export type SenderDesk = Pick<StoreValue, "toast" | "catalog" | "providers" | "info">;

export async function sendTakes(
  data: EpisodeData,
  items: readonly WorkItem[],
  { replace = false, ask: withNote, only = () => true, before = async () => true }: SendOptions,
  desk: SenderDesk,
): Promise<boolean> {
  const { production, state } = data;
  const { catalog, toast } = desk;
  const ask = withNote ?? ((request: TakeRequest) => request);
  const asked = items.map((item) => ({ ...item, request: ask(item.request) }));
  if (!catalog || items.length === 0 || !checkReach(asked, desk)) return false;
  if (items.some((item) => item.running || isSent(data, item))) return false;

  const { each, usd } = requestsUsd(
    asked.map(({ request }) => request),
    catalog,
  );
  if (usd === null) {
    toast(translate("episode:money.unpriced"), "error");
    return false;
  }
  const marks = replacementsKey(state.file.id, production.id);
  let replaced: SlotKey[] = [];
  const made = new Map<SlotKey, Take>();
  const notes = notesFor(data, items, withNote !== undefined);
  mark(data, items, () => "under way");
  try {
    if (!(await before()) || !(await finishChanges())) return false;
    const batch = newestOf(data, items, each, catalog).filter(({ item }) => only(item));
    if (batch.length === 0) return false;
    const keys = batch.map(({ item }) => item.key);
    if (replace) {
      replaced = keys;
      markReplacements(marks, keys, dateAfter(state.generations, Date.now()));
    }
    const { slots } = await mivo.generateMany(
      batch.map(({ item }) => ask(item.request)),
      batch.map((one) => one.usd),
    );
    const refusals = slots.flatMap((slot) => ("refused" in slot ? slot.refused : []));
    if (refusals.length > 0) toast([...new Set(refusals)].join(" "), "error");
    slots.forEach((slot, place) => {
      const key = keys[place];
      if (key !== undefined && "take" in slot) made.set(key, slot.take);
    });
  } catch (error) {
    toast(bridgeErrorText(error), "error");
  } finally {
    // What was refused can be pressed again at once, and nothing comes to replace what its slot holds.
    const at = performance.now();
    mark(data, items, ({ key }) => {
      const take = made.get(key);
      return take && { takeId: take.id, at };
    });
    for (const [key, answered] of notes) answered(made.get(key));
    for (const key of replaced) if (!made.has(key)) clearReplacement(marks, key);
  }
  return made.size > 0;
}

/** The creator's notes for the items. */
function notesFor(
  { state, production: { id: productionId } }: EpisodeData,
  items: readonly WorkItem[],
  withNote: boolean,
): Map<SlotKey, NoteAnswered> {
  const keys = new Set(items.map(({ key }) => key));
  return new Map(
    episodeSlots(state, productionId).flatMap((slot) => {
      const of = slotKeyOf(slot);
      if (!keys.has(of)) return [];
      const [newest] = takesOfSlot(slot, state.generations);
      return [[of, sendNote({ productionId, of, newest }, withNote)]];
    }),
  );
}

/** The items made of the records as they are once all changes are saved, each with the price that its press showed. */
function newestOf(
  { key, state: { root }, production: { id } }: EpisodeData,
  items: readonly WorkItem[],
  shown: readonly (number | null)[],
  catalog: SenderDesk["catalog"],
): { item: WorkItem; usd: number }[] {
  const view = currentFolderSnapshot();
  if (view?.root !== root) return [];
  const records = episodeRecords(view, id);
  const production = productionIn(records, id);
  const paths = production ? episodeMediaPaths(records.generations, production) : [];
  const now = episodeData(records, id, {
    catalog,
    writable: isWritable(view),
    awaited: awaitedSlots(key),
    lengths: knownLengths(root, paths),
  });
  const byKey = new Map((now?.work ? allItems(now.work) : []).map((item) => [item.key, item]));
  return items.flatMap(({ key: slot, done }, place) => {
    const [item, usd] = [byKey.get(slot), shown[place]];
    // What landed or was sent meanwhile is not paid for again.
    return item && usd != null && !item.running && item.done === done ? { item, usd } : [];
  });
}

export function useTakeSender(data: EpisodeData): TakeSender {
  const { toast, catalog, providers, info } = useStore();
  const marks = sent.use();
  const busy = [...marks.values()].includes("under way");
  const send = useCallback<TakeSender["send"]>(
    (items, options = {}) => sendTakes(data, items, options, { toast, catalog, providers, info }),
    [data, toast, catalog, providers, info],
  );
  return useMemo(() => ({ send, busy }), [send, busy]);
}

/* Whether the accounts can be used */

/** False where an item's account can't be used now. The creator is told, with the way to the settings. */
function checkReach(
  items: readonly WorkItem[],
  {
    toast,
    providers,
    info,
  }: { providers: readonly ProviderInfo[] } & Pick<SenderDesk, "toast" | "info">,
): boolean {
  const [held] = items.flatMap(
    ({ request }) => heldTakeReason(request.modelKey, providers, info.previews) ?? [],
  );
  if (!held) return true;
  toast(heldWords(held), "caution", {
    label: translate("episode:film.openSettings"),
    run: () => openSettings(held.provider),
  });
  return false;
}

export function heldWords({ code, provider, account }: HeldTake): string {
  if (code === "preview") return translate("episode:film.heldPreview", { account });
  return provider === "openrouter"
    ? translate("episode:film.heldOpenRouter")
    : translate("episode:film.heldConnect", { account });
}
