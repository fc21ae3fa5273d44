import type { PageWindow } from "../panels/dom.ts";
import type { KeyPress } from "./accelerators.ts";

/** What the menu's part in the page tells main. */
export type BarEvent = "open" | KeyPress;

/**
 * The menu's part in the page: its small button, and the keys that may be shortcuts.
 *
 * It is sent to the page as text, so it refers to nothing outside itself.
 */
export function barProgram(
  page: PageWindow,
  look: { readonly label: string; readonly icon: string },
  tell: (event: BarEvent) => void,
): void {
  if (page.parent !== page) return;
  const { document } = page;

  page.addEventListener(
    "keydown",
    (event) => {
      const { key, code, ctrlKey, metaKey, altKey, shiftKey } = event;
      if (!event.isTrusted || !(ctrlKey || metaKey || /^F\d/.test(key))) return;
      // The browser would do these by itself, and the menu a second time.
      if (/^([wq0=+_-]|F1[01])$/i.test(key)) event.preventDefault();
      if (key === "F10" && !shiftKey) tell("open");
      else tell({ key, code, ctrlKey, metaKey, altKey, shiftKey });
    },
    true,
  );

  function addButton(): void {
    const host = document.createElement("div");
    const root = host.attachShadow({ mode: "closed" });
    const sheet = new page.CSSStyleSheet();
    sheet.replaceSync(`
      :host { all: initial !important; }
      button { position: fixed; left: 12px; top: var(--menu-top, 16px); z-index: 2147483647;
        width: 28px; height: 28px; padding: 5px; background: none; border: 0; border-radius: 7px; color: #b8ad9a; }
      button:hover { background: rgb(243 237 225 / 0.12); color: #f3ede1; }
      button:focus-visible { outline: 2px solid #ff8a3c; }
      svg { display: block; fill: none; stroke: currentColor; stroke-width: 1.8;
        stroke-linecap: round; }
    `);
    root.adoptedStyleSheets = [sheet];
    const button = document.createElement("button");
    button.setAttribute("aria-label", look.label);
    button.innerHTML = look.icon;
    // What the person works in keeps the focus, for the menu's editing items.
    button.addEventListener("mousedown", (event) => event.preventDefault());
    button.addEventListener("click", (event) => {
      if (event.isTrusted) tell("open");
    });
    root.append(button);
    document.documentElement.append(host);
  }
  if (document.readyState === "loading") {
    page.addEventListener("DOMContentLoaded", addButton, true);
  } else {
    addButton();
  }
}
