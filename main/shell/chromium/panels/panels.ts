/**
 * The host's own panels over a window: message boxes, file panels and the menu. What a panel shows is
 * decided here in main, so it can be drawn again wherever it has to move: over the page after a
 * reload, or in a small window of its own when there is no page to draw it over.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { CANVAS } from "../../../../shared/canvas.ts";
import type { Html } from "../../html.ts";
import type { ShellWindow } from "../../types.ts";
import type { Pages } from "../page.ts";
import type { PanelEvent } from "./frameProgram.ts";
import { type Listener, type Place, placeAlone, placeOver } from "./placing.ts";

/** A page that can't show a panel in this time does not answer at all. */
const PATIENCE_MS = 10_000;
const TRY_AGAIN_MS = 50;

export interface Look {
  /** Markup by the id of the element that holds it, outer parts first; the first is "panel". */
  readonly parts: Readonly<Record<string, Html>>;
  /** What the text fields hold, by id: apart from the markup, so that typing draws nothing anew. */
  readonly values?: Readonly<Record<string, string>>;
  readonly chosen?: readonly string[];
  readonly at?: string | null;
}

interface PanelOptions {
  readonly title: string;
  /** The size of a window of its own; over a page the panel is as large as what it shows. */
  readonly width: number;
  readonly height: number;
  /** The element that has the focus at first. */
  readonly focus: string;
  look(): Look;
  hear(event: PanelEvent): void;
  /** The window that carried the panel has closed. */
  dismissed(): void;
}

interface OpenPanel {
  /** Draws what changed, and moves the focus to an element when one is named. */
  update(focus?: string): void;
  /** Resolves when the focus is back where it was. */
  close(): Promise<void>;
}

export interface Panels {
  open(window: ShellWindow | null, options: PanelOptions): OpenPanel;
}

export function createPanels(pages: Pages): Panels {
  function open(window: ShellWindow | null, options: PanelOptions): OpenPanel {
    let place: Place | null = null;
    const shown = new Map<string, string>();
    /** What the frame's text fields hold: what was typed must not come back and undo the next letter. */
    const held = new Map<string, string>();
    let over = false;

    async function close(): Promise<void> {
      over = true;
      stopListening?.();
      const left = place;
      place = null;
      await left?.leave();
    }
    function dismiss(): void {
      if (over) return;
      void close();
      options.dismissed();
    }
    const stopListening = window?.on("closed", dismiss);
    const listener: Listener = {
      hear(event) {
        if (over) return;
        if (event.type === "input") held.set(event.id, event.value);
        options.hear(event);
      },
      lost() {
        // While a place is still being looked for, the search itself notices.
        if (!place) return;
        place = null;
        void settle().catch(dismiss);
      },
      closed: dismiss,
    };

    async function findPlace(): Promise<Place | null> {
      const page = window && pages.pageOf(window);
      const giveUp = Date.now() + PATIENCE_MS;
      while (page && !page.isGone() && !over && Date.now() < giveUp) {
        const trial = placeOver(page, listener);
        const drawn = await Promise.race([trial.catch(() => null), sleep(PATIENCE_MS, null)]);
        if (drawn) return drawn;
        // Late after all: the panel stands elsewhere by then.
        trial.then((late) => late.leave()).catch(() => {});
        // Between two documents there is nothing to draw over yet.
        await sleep(TRY_AGAIN_MS);
      }
      if (over) return null;
      const { title, width, height } = options;
      return placeAlone(pages, { title, width, height, background: CANVAS }, listener);
    }

    async function settle(): Promise<void> {
      const found = await findPlace();
      if (over) return found?.leave();
      place = found;
      shown.clear();
      held.clear();
      update(options.focus);
    }

    function update(focus?: string): void {
      if (!place) return;
      const look = options.look();
      const parts: [string, string][] = [];
      for (const [id, { text }] of Object.entries(look.parts)) {
        if (shown.get(id) === text) continue;
        // Every other part stands inside this one.
        if (id === "panel") shown.clear();
        shown.set(id, text);
        parts.push([id, text]);
      }
      const values = Object.entries(look.values ?? {}).filter(
        ([id, value]) => held.get(id) !== value,
      );
      for (const [id, value] of values) held.set(id, value);
      place
        .draw({
          parts,
          values,
          chosen: look.chosen ?? [],
          at: look.at ?? null,
          focus: focus ?? null,
        })
        .catch(() => {
          // The page went while it was told; `lost` finds another place.
        });
    }

    void settle().catch(dismiss);
    return { update, close };
  }

  return { open };
}
