import type { PageElement, PageEvent, PageWindow } from "./dom.ts";

/** What the person did in a panel. Ids are those of the panel's markup. */
export type PanelEvent =
  | {
      readonly type: "press";
      readonly id: string;
      readonly twice: boolean;
      readonly shift: boolean;
      readonly command: boolean;
    }
  | {
      readonly type: "key";
      readonly key: string;
      /** The element that has the focus, or "". */
      readonly on: string;
      readonly shift: boolean;
      readonly command: boolean;
    }
  | { readonly type: "input"; readonly id: string; readonly value: string }
  | { readonly type: "over"; readonly id: string };

/** New markup for some parts of a panel, and the rows that are chosen now. */
export interface Drawing {
  /** Markup by the id of the element that holds it, outer parts first. */
  readonly parts: readonly (readonly [id: string, markup: string])[];
  /** The text of each text field, by id. */
  readonly values: readonly (readonly [id: string, value: string])[];
  readonly chosen: readonly string[];
  /** The row that the arrow keys start from. */
  readonly at: string | null;
  readonly focus: string | null;
}

export interface Frame {
  draw(drawing: Drawing): void;
}

export interface FrameSetUp {
  readonly css: string;
  readonly fonts: readonly { readonly family: string; readonly base64: string }[];
  /** The panel has its window to itself. */
  readonly alone: boolean;
}

/**
 * Draws a panel in a frame of its own and tells what the person does there. Everything it decides is
 * decided by the listener in main: the frame holds nothing but what it shows.
 *
 * It is sent to the frame as text, so it refers to nothing outside itself.
 */
export async function frameProgram(
  page: PageWindow,
  setUp: FrameSetUp,
  tell: (event: PanelEvent) => void,
): Promise<Frame> {
  const { document } = page;
  const sheet = new page.CSSStyleSheet();
  sheet.replaceSync(setUp.css);
  document.adoptedStyleSheets = [sheet];
  document.body.innerHTML = '<div id="panel"></div>';
  document.body.toggleAttribute("data-alone", setUp.alone);
  await Promise.all(
    setUp.fonts.map(async ({ family, base64 }) => {
      const bytes = Uint8Array.from(page.atob(base64), (sign) => sign.charCodeAt(0));
      const font = new page.FontFace(family, bytes, { weight: "200 800" });
      await font.load();
      document.fonts.add(font);
    }),
  );

  const commandOf = (event: PageEvent) => event.ctrlKey || event.metaKey;

  function keepFocusInside(event: PageEvent): void {
    const stops = [...document.querySelectorAll("button:not(:disabled), input, [tabindex='0']")];
    const first = stops[0];
    const last = stops.at(-1);
    const leaving = event.shiftKey ? first : last;
    if (document.activeElement !== leaving && document.activeElement !== document.body) return;
    event.preventDefault();
    (event.shiftKey ? last : first)?.focus();
  }

  /** Keys that edit text; the browser's own shortcuts are not among them. */
  function edits(event: PageEvent): boolean {
    if (event.key === "Enter" || event.key === "Escape" || /^F\d/.test(event.key)) return false;
    if (event.altKey && event.key.startsWith("Arrow")) return false;
    return !commandOf(event) || /^([acvxyzVZ]|Arrow.*|Home|End|Backspace|Delete)$/.test(event.key);
  }

  page.addEventListener(
    "keydown",
    (event) => {
      const on = event.target;
      // These keys still choose what is written, as in Japanese.
      if (event.isComposing) return;
      if (event.key === "Tab") return keepFocusInside(event);
      if (on.matches("input") && edits(event)) return;
      if (on.matches("button") && (event.key === "Enter" || event.key === " ")) {
        // A key still held down from before must not answer a question that just came up.
        if (event.repeat) event.preventDefault();
        return;
      }
      if (on.matches("footer button") && /^Arrow(Left|Right)$/.test(event.key)) {
        // The first button stands rightmost.
        const next = event.key === "ArrowLeft" ? on.nextElementSibling : on.previousElementSibling;
        next?.focus();
        return;
      }
      if (commandOf(event) && event.key === "c") return;
      event.preventDefault();
      if (event.repeat && event.key === "Enter") return;
      tell({
        type: "key",
        key: event.key,
        on: on.id,
        shift: event.shiftKey,
        command: commandOf(event) || event.altKey,
      });
    },
    true,
  );
  // A file dropped here would be opened in place of the page.
  for (const type of ["contextmenu", "dragover", "drop"]) {
    page.addEventListener(type, (event) => event.preventDefault(), true);
  }
  function press(event: PageEvent): void {
    const pressed = event.target.closest("[data-press]");
    if (!pressed || pressed.matches(":disabled, [aria-disabled='true']")) return;
    tell({
      type: "press",
      id: pressed.id,
      twice: event.detail === 2,
      shift: event.shiftKey,
      command: commandOf(event),
    });
  }
  page.addEventListener("click", press, true);
  let down: PageElement | null = null;
  page.addEventListener(
    "mousedown",
    (event) => {
      down = event.button === 0 ? event.target.closest("[data-press]") : null;
    },
    true,
  );
  page.addEventListener(
    "mouseup",
    (event) => {
      // What was drawn anew since the button went down gets no click.
      const isNew = down !== null && !down.isConnected;
      if (isNew && event.target.closest("[data-press]")?.id === down?.id) press(event);
      down = null;
    },
    true,
  );
  page.addEventListener(
    "input",
    ({ target }) => tell({ type: "input", id: target.id, value: target.value }),
    true,
  );
  // Under another panel this one is inert, and an inert page forgets where its focus was.
  let focused = "";
  page.addEventListener(
    "focusin",
    ({ target }) => {
      focused = target.id;
    },
    true,
  );
  page.addEventListener(
    "focus",
    () => {
      if (document.activeElement === document.body) document.getElementById(focused)?.focus();
    },
    true,
  );
  let over = "";
  page.addEventListener(
    "mousemove",
    (event) => {
      const id = event.target.closest("[data-over]")?.id ?? "";
      if (id && id !== over) tell({ type: "over", id });
      over = id;
    },
    true,
  );

  return {
    draw({ parts, values, chosen, at, focus }) {
      for (const [id, markup] of parts) {
        const part = document.getElementById(id);
        if (part) part.innerHTML = markup;
      }
      for (const [id, value] of values) {
        const field = document.getElementById(id);
        if (field && field.value !== value) field.value = value;
      }
      for (const row of document.querySelectorAll("[aria-selected='true']")) {
        row.setAttribute("aria-selected", "false");
      }
      for (const id of chosen) document.getElementById(id)?.setAttribute("aria-selected", "true");
      const row = at === null ? null : document.getElementById(at);
      if (row) {
        row.scrollIntoView({ block: "nearest" });
        row.closest("[tabindex='0']")?.setAttribute("aria-activedescendant", row.id);
      }
      const next = focus ?? (document.activeElement === document.body ? focused : null);
      if (!next) return;
      const target = document.getElementById(next);
      target?.focus({ preventScroll: true });
      if (focus && target?.matches("input")) {
        // The name without its ending, which seldom changes.
        const end = target.value.lastIndexOf(".");
        target.setSelectionRange(0, end > 0 ? end : target.value.length);
      }
    },
  };
}
