import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from "react";
import type { ProjectView } from "../../shared/folder.ts";
import type { WindowIntent } from "../../shared/intents.ts";
import { begunText, keepText, placeNow, settleText, type TextPlace } from "../app/begunTexts.ts";
import { type Apply, holdForRefused, inLine } from "../app/changeLine.ts";
import {
  currentFolderSnapshot,
  currentRev,
  folderGeneration,
  isStaleRefusal,
  onFolderBack,
  subscribeFolder,
} from "../app/folder.ts";
import { createModuleStore } from "../app/moduleStore.ts";
import { useToast } from "../app/store.tsx";
import { translate } from "../app/words.ts";
import { bridgeErrorText } from "./wording/refusals.ts";

/** A text of the open show while the creator writes it: none of their words is lost, and none of anybody else's. */

/** Where a text stands in the records. */
export interface ShowText {
  at: TextPlace;
  /** Nothing where its record is gone. */
  read(view: ProjectView): string | undefined;
  /** The change that puts another text there, over the one that the creator saw. */
  write(view: ProjectView, text: string, seen: string | undefined): WindowIntent;
  /** Tells of a text that somebody else's kept out, once its field and so its notice are gone. */
  unsaved?(text: string, view: ProjectView): string | undefined;
}

/** What the creator saw when they began to write over it. */
interface Base {
  place: ShowText;
  text: string | undefined;
  /** The same, until they have decided about a notice: that tells of a newer text, which is not theirs to lose yet. */
  began: string | undefined;
  rev: number;
  kept: ReturnType<typeof placeNow>;
  folder: number;
  /** Nothing more is saved over it: the creator has a notice to decide about. */
  refused?: true;
}

interface Draft {
  /** None while the record's own text stands in the field. */
  text?: string;
  /** Why it is not in the record, in the creator's words. */
  refusal?: string;
}

/** A text as it is to stand in the record; none where that keeps its own. */
type Tidy = (text: string) => string | undefined;

export const onOneLine = (text: string): string => text.replace(/(?<!\s)\s*\n\s*/g, " ").trim();

interface DraftDeps {
  tidy: Tidy;
  /** Leads to the field, and so to its notice. */
  show(): void;
  /** Told what no notice tells, or not well enough. */
  failed(words: string): void;
}

export const textNow = (place: ShowText): string | undefined => {
  const view = currentFolderSnapshot();
  return view ? place.read(view) : undefined;
};

/**
 * Puts the text into its record and answers the revision that holds it. While only other parts of the record change, as
 * by a picture that lands in it, main is asked anew: the creator's text conflicts with nothing.
 */
async function put({ place, text: seen, rev }: Base, text: string, apply: Apply): Promise<number> {
  for (;;) {
    const now = textNow(place);
    const newest = currentRev();
    if (now === text) return newest;
    const isUntouched = now === seen;
    try {
      const change = (view: ProjectView) => place.write(view, text, seen);
      return (await apply(change, { rev: isUntouched ? newest : rev })).rev;
    } catch (error) {
      if (!isUntouched || !isStaleRefusal(error) || currentRev() === newest) throw error;
    }
  }
}

/** The only place that still has the creator's words once their field is gone. */
const lostText = (why: string, text: string): string =>
  text ? translate("common:stale.lost", { why, text }) : why;

export function createDraft({ tidy, show, failed }: DraftDeps) {
  const draft = createModuleStore<Draft>({});
  let base: Base | undefined;
  let saves = 0;
  let release = (): void => {};
  let isGone = false;

  const baseOf = (place: ShowText, began = textNow(place)): Base => ({
    place,
    text: textNow(place),
    began,
    rev: currentRev(),
    folder: folderGeneration(),
    kept: placeNow(place.at),
  });

  /** The record's own text stands there again. */
  function clear(): void {
    release();
    // What is written while a save is under way goes on from that one.
    if (saves === 0) base = undefined;
    draft.set({});
  }

  function drop(): void {
    if (base) settleText(base.kept);
    clear();
  }

  function refuse(error: unknown, from: Base, refused: string, line: typeof inLine): void {
    from.refused = true;
    const words = bridgeErrorText(error);
    const isStale = isStaleRefusal(error);
    if (isGone) {
      const view = isStale && currentFolderSnapshot();
      failed((view && from.place.unsaved?.(refused, view)) || lostText(words, refused));
      // Otherwise it waits for its field, as long as there can be one.
      if (textNow(from.place) === undefined) settleText(from.kept);
      return;
    }
    if (!isStale) failed(words);
    base = baseOf(from.place, from.began);
    release();
    const settled = holdForRefused(show);
    // The folder may have been away. There is nothing to decide then: it takes the text once it is back.
    const stop = isStale ? () => {} : onFolderBack(() => leave(line));
    release = () => {
      settled();
      stop();
    };
    draft.set({ text: draft.get().text ?? refused, refusal: words });
  }

  async function save(from: Base, text: string, line: typeof inLine): Promise<void> {
    const left = draft.get().text;
    let isSaved = false;
    saves += 1;
    await line(async (apply) => {
      if (from.refused) return;
      try {
        from.rev = await put(from, text, apply);
        from.text = text;
        from.began = text;
        isSaved = true;
      } catch (error) {
        if (from.folder === folderGeneration()) refuse(error, from, text, line);
      }
    }, from.folder);
    saves -= 1;
    if (from.refused) return;
    // Its folder was left before its turn: there it waits.
    if (!isSaved) return clear();
    const { text: written = left } = draft.get();
    settleText(from.kept, text);
    clear();
    // A field that is gone has saved this too, and the next one may hold newer words.
    if (!isGone && written !== undefined && written !== left) write(from.place, written);
  }

  function write(place: ShowText, text: string): void {
    base ??= baseOf(place);
    const { kept, began: seen } = base;
    const tidied = tidy(text);
    if (tidied === undefined) settleText(kept);
    else keepText({ ...kept, text: tidied, seen });
    draft.set({ ...draft.get(), text });
  }

  /**
   * Saves what was written, `tidy` as it is to stand in the record; where that answers nothing, the record keeps its
   * own text. A text with a notice is saved over what the notice told of.
   */
  function leave(line = inLine): void {
    const { text } = draft.get();
    if (!base || text === undefined) return;
    const tidied = text === base.text ? text : tidy(text);
    if (tidied === undefined || (tidied === base.text && saves === 0)) drop();
    else void save(base, tidied, line);
  }

  return {
    get: draft.get,
    use: draft.use,
    write,
    leave,
    /** Goes on from what was written there before the field, the page or the desk ended in the middle of it. */
    takeUp(place: ShowText, line?: typeof inLine): void {
      const begun = begunText(placeNow(place.at));
      if (!begun) return;
      const { seen, text } = begun;
      // Main takes it for a change from before everything else: over another text it has its notice.
      base = { ...baseOf(place), text: seen, began: seen, rev: 0 };
      draft.set({ text });
      leave(line);
    },
    drop,
    /** The field left the page: from here on nobody sees its notice. */
    go(): void {
      isGone = true;
      release();
    },
  };
}

/** What stands in the record. Only another text draws its field again. */
export const useShowText = (place: ShowText): string =>
  useSyncExternalStore(subscribeFolder, () => textNow(place) ?? "");

export function useDraftField(place: ShowText, tidy: Tidy, line?: typeof inLine) {
  const toast = useToast();
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const [draft] = useState(() =>
    createDraft({
      tidy,
      show: () => field.current?.focus(),
      failed: (words) => toast(words, "error"),
    }),
  );
  const { text, refusal } = draft.use();
  const now = useShowText(place);
  const takeUp = useEffectEvent(() => draft.takeUp(place, line));
  const leave = useEffectEvent(() => draft.leave(line));

  useEffect(() => {
    takeUp();
    // Whoever leaves the page by a key does not leave the field before.
    return () => {
      draft.go();
      leave();
    };
  }, [draft]);
  return {
    field,
    /** What stands in the field. */
    draft: text ?? now,
    setDraft: (written: string) => draft.write(place, written),
    /** Why the text was not saved, until the creator decides. */
    refusal,
    /** What stands in the record. */
    now,
    blur: () => draft.leave(line),
    /** Gives up what was written. */
    drop: draft.drop,
  };
}
