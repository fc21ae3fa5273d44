import type { PageElement, PageWindow } from "./dom.ts";

export interface Overlay {
  readonly frame: PageElement;
  remove(): void;
}

/**
 * Lays an empty frame over the whole window. The page's own scripts can neither reach into it (it
 * stands in a closed tree and has no origin) nor hear its keys, and everything under it is inert.
 *
 * It is sent to the page as text, so it refers to nothing outside itself.
 */
export function overlayProgram(page: PageWindow): Overlay {
  const { document } = page;
  const host = document.createElement("div");
  const root = host.attachShadow({ mode: "closed" });
  const sheet = new page.CSSStyleSheet();
  sheet.replaceSync(`
    :host { all: initial !important; }
    dialog, iframe { position: fixed; inset: 0; width: 100%; height: 100%; border: 0; }
    dialog { max-width: none; max-height: none; margin: 0; padding: 0; overflow: hidden;
      background: none; color-scheme: dark; }
    dialog::backdrop { background: none; }
    iframe { color-scheme: dark; }
  `);
  root.adoptedStyleSheets = [sheet];
  const dialog = document.createElement("dialog");
  const frame = document.createElement("iframe");
  frame.setAttribute("sandbox", "");
  dialog.append(frame);
  root.append(dialog);
  document.documentElement.append(host);
  // Escape is answered inside the frame.
  dialog.setAttribute("closedby", "none");
  dialog.showModal();
  frame.focus();
  return {
    frame,
    remove() {
      // Closed first, which gives the focus back to where it was.
      dialog.close();
      host.remove();
      // With no element to give it to, the page itself would stay deaf to keys.
      if (!document.hasFocus()) page.focus();
    },
  };
}
