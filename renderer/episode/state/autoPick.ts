import { useLayoutEffect } from "react";
import type { ProjectView } from "../../../shared/folder.ts";
import { isOnItsWay } from "../../../shared/takes/money.ts";
import { heldForCheck } from "../../../shared/writer/originality.ts";
import { inLine } from "../../app/changeLine.ts";
import { currentFolderSnapshot, currentRev, folderGeneration } from "../../app/folder.ts";
import {
  type AwaitedPick,
  awaitedPicks,
  clearReplacement,
  pickUnderWay,
  replacementsKey,
} from "../../takes/replacements.ts";
import type { SlotKey } from "../../takes/slots.ts";
import { createEpisodeStore, type EpisodeKey, episodeKey } from "./episodeStore.ts";
import { episodeRecords } from "./records.ts";
import { pushUndo } from "./undo.ts";

/** Landed takes are chosen by themselves, where the creator waits for them. */

interface Try {
  /** The choice, as a text. */
  pick: string;
  /** A refused one is tried again once the folder has gone on from this revision. */
  came: "under way" | "chosen" | { refusedAt: number };
}

/** The last one of each slot. One that was made is not made again: the creator may have emptied the slot. */
const tries = new Map<EpisodeKey, Map<SlotKey, Try>>();

const awaited = createEpisodeStore<ReadonlySet<SlotKey>>(new Set());

/** The slots whose take is there and about to be chosen: until then nothing is to be made for them. */
export const awaitedSlots = awaited.get;
export const useAwaitedSlots = awaited.use;

/** The choices join the folder's line one at a time: what the creator saves waits for one of them, not for all. */
let picking: Promise<unknown> = Promise.resolve();

export function pickLanded(view: ProjectView, productionId: string): void {
  const episode = episodeKey(view, productionId);
  const marks = replacementsKey(view.file.id, productionId);
  const tried = tries.get(episode) ?? new Map<SlotKey, Try>();
  tries.set(episode, tried);

  const picks = awaitedPicks(episodeRecords(view, productionId), productionId);
  const { show } = view.file;
  const isHeld = show !== undefined && heldForCheck(show, view.characters);
  for (const { key, intent } of picks) {
    const last = tried.get(key);
    const pick = JSON.stringify(intent);
    const isTried = last?.pick === pick && !isToTryAgain(last, view.rev);
    if (isTried || (isHeld && key.startsWith("picture:"))) continue;
    const mine: Try = { pick, came: "under way" };
    tried.set(key, mine);
    pickUnderWay(marks, key);
    const folder = folderGeneration();
    picking = picking.then(() => choose(mine, { key, intent }, folder));
  }
  tellAwaited(picks);

  async function choose(mine: Try, pick: AwaitedPick, folder: number): Promise<void> {
    try {
      const chosen = await inLine(async (apply) => {
        const isAwaited = listedNow(view, productionId).some(
          ({ key, intent }) => key === pick.key && JSON.stringify(intent) === mine.pick,
        );
        return isAwaited ? apply(() => pick.intent) : null;
      }, folder);
      if (!chosen) return forget(mine, pick.key);
      mine.came = "chosen";
      if (clearReplacement(marks, pick.key)) pushUndo(episode, chosen.inverse);
    } catch {
      mine.came = { refusedAt: currentRev() };
      tellAwaited(listedNow(view, productionId));
    }
  }

  function forget(mine: Try, key: SlotKey): void {
    if (tried.get(key) === mine) tried.delete(key);
  }

  function tellAwaited(listed: readonly AwaitedPick[]): void {
    const waiting = listed.filter(({ key, intent }) => {
      const last = tried.get(key);
      return last?.pick !== JSON.stringify(intent) || last.came === "under way";
    });
    const before = awaited.get(episode);
    const isSame = waiting.length === before.size && waiting.every(({ key }) => before.has(key));
    if (!isSame) awaited.set(episode, new Set(waiting.map(({ key }) => key)));
  }
}

const isToTryAgain = ({ came }: Try, rev: number): boolean =>
  typeof came === "object" && rev > came.refusedAt;

function listedNow({ root }: ProjectView, productionId: string): AwaitedPick[] {
  const now = currentFolderSnapshot();
  return now?.root === root ? awaitedPicks(episodeRecords(now, productionId), productionId) : [];
}

/** In each folder, the episodes whose takes were on their way since the window opened. */
const sentIn = new Map<string, Set<string | undefined>>();

function episodesSent({ root, generations }: ProjectView): ReadonlySet<string | undefined> {
  const sent = sentIn.get(root) ?? new Set();
  sentIn.set(root, sent);
  for (const { links } of generations.filter(isOnItsWay)) sent.add(links?.productionId);
  return sent;
}

/** While the folder can be written. */
export function useAutoPick(view: ProjectView, productionId: string, enabled: boolean): void {
  // Before the page is painted: no press shows that would make what is already there.
  useLayoutEffect(() => {
    if (!enabled) return;
    episodesSent(view);
    pickLanded(view, productionId);
  }, [view, productionId, enabled]);
}

/**
 * Where every episode is shown: for those that something was made for, also while another one was open, and for the one
 * that changed last, whose takes may have landed while the folder was closed.
 */
export function useLandings(view: ProjectView, enabled: boolean): void {
  useLayoutEffect(() => {
    if (!enabled) return;
    const sent = episodesSent(view);
    const [latest] = view.productions;
    for (const one of view.productions) {
      if (one === latest || sent.has(one.id)) pickLanded(view, one.id);
    }
  }, [view, enabled]);
}
