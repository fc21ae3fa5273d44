/**
 * The little of the DOM that the panels' own programs use. Main is compiled without DOM types, since
 * nothing else of it may touch a page.
 */
export interface PageElement {
  readonly id: string;
  /**
   * Turns false once the element is taken out of the document, which a kept reference doesn't show
   * otherwise.
   */
  readonly isConnected: boolean;
  readonly nextElementSibling: PageElement | null;
  readonly previousElementSibling: PageElement | null;
  /**
   * Setting it parses the text as markup and replaces all children, so references to the old ones
   * point to detached elements.
   */
  innerHTML: string;
  value: string;
  append(...children: PageElement[]): void;
  /**
   * With "closed" the host element's shadowRoot stays null: the returned root is the only way in
   * and has to be kept.
   */
  attachShadow(options: { mode: "closed" }): PageRoot;
  close(): void;
  closest(selector: string): PageElement | null;
  focus(options?: { preventScroll: boolean }): void;
  matches(selector: string): boolean;
  remove(): void;
  scrollIntoView(options: { block: "nearest" }): void;
  setAttribute(name: string, value: string): void;
  setSelectionRange(start: number, end: number): void;
  showModal(): void;
  toggleAttribute(name: string, on: boolean): void;
  addEventListener(type: string, listener: (event: PageEvent) => void): void;
}

interface PageRoot {
  adoptedStyleSheets: unknown[];
  append(...children: PageElement[]): void;
}

export interface PageEvent {
  readonly target: PageElement;
  /** Made by the person, not by a script. */
  readonly isTrusted: boolean;
  /**
   * True while an input method is still composing text; such a key belongs to it, Enter included.
   */
  readonly isComposing: boolean;
  readonly key: string;
  /**
   * The place on the keyboard, whatever the layout; `key` is what the press means there.
   */
  readonly code: string;
  readonly repeat: boolean;
  /** Of the mouse; 0 is the main one. */
  readonly button: number;
  /**
   * For a click, how many came in quick succession: 2 at the second press of a double click.
   */
  readonly detail: number;
  readonly shiftKey: boolean;
  readonly ctrlKey: boolean;
  readonly metaKey: boolean;
  readonly altKey: boolean;
  preventDefault(): void;
}

export interface PageWindow {
  /**
   * In a top window this is the window itself, not null.
   */
  readonly parent: PageWindow;
  readonly document: PageRoot & {
    readonly readyState: "loading" | "interactive" | "complete";
    readonly activeElement: PageElement | null;
    readonly body: PageElement;
    readonly documentElement: PageElement;
    readonly fonts: { add(font: unknown): void };
    createElement(tag: string): PageElement;
    hasFocus(): boolean;
    getElementById(id: string): PageElement | null;
    querySelectorAll(selector: string): Iterable<PageElement>;
  };
  readonly CSSStyleSheet: new () => { replaceSync(css: string): void };
  readonly FontFace: new (
    family: string,
    bytes: Uint8Array,
    options: { weight: string },
  ) => { load(): Promise<unknown> };
  /**
   * Gives a string with one character for each byte, which still has to be turned into a
   * Uint8Array before FontFace can take it.
   */
  atob(text: string): string;
  focus(): void;
  addEventListener(type: string, listener: (event: PageEvent) => void, capture: boolean): void;
}
