/** The windows of this host, and what its features may do with them. */
import { readFileSync } from "node:fs";
import { html } from "../html.ts";
import { type AnswerPage, emptyPage, pageAnswers } from "../pageFiles.ts";
import type { ShellWindow, WebRequest, Windows } from "../types.ts";
import { setBounds } from "./bounds.ts";
import type { BridgeHost } from "./bridge.ts";
import type { Browser, Target } from "./browser.ts";
import type { Media } from "./media.ts";
import type { Page, Pages, PanelOptions } from "./page.ts";
import type { Session } from "./pipe.ts";
import { type Allow, guardRequests } from "./requests.ts";
import { drawSecret, ORIGIN, pass, refuse, type Server } from "./server.ts";
import { evaluate, openWindow } from "./window.ts";

export interface WindowsDeps {
  readonly browser: Browser;
  readonly server: Server;
  readonly bridge: BridgeHost;
  readonly media: Media;
  /** The built bridge script. */
  readonly bridgeScript: string;
  allClosed(): void;
}

export interface WindowsHost extends Windows {
  readonly pages: Pages;
  blockRequests(allow: Allow): void;
}

/** What a window of the desk shows. */
const INDEX = `${ORIGIN}/`;

export function createWindows(deps: WindowsDeps): WindowsHost {
  const { browser, server, bridge, media } = deps;
  const pages = new Map<ShellWindow, Page>();
  const listeners: Parameters<Pages["onPage"]>[0][] = [];
  // Bytes that a work page may fetch, by a drawn name; an entry lasts as long as one `run`.
  const lent = new Map<string, { readonly bytes: Uint8Array; readonly mediaType: string }>();
  // Read when a page is guarded, so a later `blockRequests` doesn't reach the pages that are
  // guarded already.
  let allow: Allow | null = null;
  /** The window that `open` takes next; null where it has to open one. */
  let early: Promise<Target> | null = null;
  let tellOpened = () => {};
  const opened = new Promise<void>((resolve) => {
    tellOpened = resolve;
  });
  /** An early window asks for its page before it is opened. */
  let answerPage: AnswerPage = async (path, accept) => {
    // By the time this goes on, `open` has put its own function into `answerPage`, so the next
    // line calls that one and not itself.
    await opened;
    return answerPage(path, accept);
  };

  server.route("empty", (_request, response) => void pass(emptyPage(), response));
  server.route("", (request, response, path) => {
    if (request.method !== "GET") return refuse(response, 405);
    answerPage(path, request.headers.accept ?? "*/*")
      .then((given) => pass(given, response))
      .catch(() => response.destroy());
  });
  server.route("lent", (_request, response, name) => {
    const loan = lent.get(name);
    if (!loan) return refuse(response, 404);
    response.writeHead(200, { "Content-Type": loan.mediaType, "Cache-Control": "no-store" });
    response.end(loan.bytes);
  });

  const guard = (session: Session, index: string, kind: WebRequest["session"]) =>
    guardRequests(session, { index, media, session: kind, allow });

  return {
    blockRequests(asked) {
      allow = asked;
    },

    // Resolves also when the window fails to open, so that the caller isn't left waiting; `early`
    // itself still rejects for the `open` that takes it.
    prepareWindow: (ground) =>
      new Promise((resolve) => {
        const window = { ...ground, address: INDEX };
        early = server.listen().then(() => browser.openWindow(window, resolve));
        // The window that takes it tells why it could not open.
        early.catch(() => resolve());
      }),

    open(options) {
      const answer = pageAnswers(options.page, media.schemes());
      const { width, height, background } = options;
      const opening = early ?? browser.openWindow({ width, height, background, address: INDEX });
      // A target belongs to one window: the next `open` has to ask the browser for its own.
      early = null;
      const { page, prepared } = openWindow(options, {
        opening,
        closeTarget: browser.closeTarget,
        bridge,
        index: INDEX,
        bridgeScript: (secret) =>
          scriptFor({ secret, schemes: media.schemes() }, deps.bridgeScript),
        prepare: (page) =>
          Promise.all([
            guard(page.session, INDEX, "window"),
            ...listeners.map((listener) => listener(page)),
          ]),
        closed(window) {
          // Removed before the count: of two windows, the first to close leaves 1, and the second
          // leaves 0 and tells `allClosed`.
          pages.delete(window);
          if (pages.size === 0) deps.allClosed();
        },
      });
      // Answered once the bridge and the guards are in place: an empty page first, and then the index,
      // would be two pages to load.
      answerPage = (path, accept) => prepared.then(() => answer(path, accept));
      // Must follow the new `answerPage`, or the waiting request would find the old one again. At
      // later windows it does nothing, since a promise resolves once.
      tellOpened();
      // `openWindow` waits for its target before it calls `prepare`, so the page is in the map by
      // the time the listeners hear of it.
      pages.set(page.window, page);
      return page.window;
    },

    // While its `closed` listeners run, a window is destroyed but still in the map.
    windows: () => [...pages.keys()].filter((window) => !window.isDestroyed()),

    pages: {
      // Hears only of windows whose preparation starts later. The index waits for the promise that
      // a listener returns, and one that rejects closes the window.
      onPage: (listener) => void listeners.push(listener),

      pageOf: (window) => pages.get(window) ?? null,

      async openPanel(options) {
        const { width, height } = options;
        const target = await browser.openWindow({ ...options, address: groundOf(options) });
        const { session } = target;
        // Only the page knows its screen. The shift halves and drops the fraction: 1441 available
        // and a width of 400 give 1041 >> 1, a left edge of 520.
        const middle = await session.send("Runtime.evaluate", {
          expression: `({ left: (screen.availWidth - ${width}) >> 1, top: (screen.availHeight - ${height}) >> 1 })`,
          returnByValue: true,
        });
        await setBounds(session, { ...middle.result.value, width, height });
        return {
          session,
          close: () => browser.closeTarget(target),
          onClosed: (listener) => void session.ended.then(listener),
        };
      },

      async openWorkPage() {
        const { session, close } = await browser.openIsolated();
        const index = `${ORIGIN}/empty/`;
        // The guard stands before the first navigation, so that no request of the page goes out
        // ahead of it.
        await guard(session, index, "other");
        await session.send("Page.navigate", { url: index });
        return {
          close,
          async run(expression, bytes, mediaType) {
            const name = drawSecret();
            lent.set(name, { bytes, mediaType });
            try {
              // `evaluate` awaits the promise of the expression, so the loan stays for as long as
              // the page works on it.
              return await evaluate(session, expression(`${ORIGIN}/lent/${name}`));
            } finally {
              // Also after a throw: the bytes are let go, and the address answers 404 from here
              // on.
              lent.delete(name);
            }
          },
        };
      },
    },
  };
}

/** An address that shows a ground and nothing else. */
function groundOf({ title, background }: PanelOptions): string {
  // Encoded as a whole below, since a bare "#" in a colour would end the address and start its
  // fragment: "#123456" becomes "%23123456".
  const { text } = html`<title>${title}</title><body style="background:${background}">`;
  return `data:text/html;charset=utf-8,${encodeURIComponent(text)}`;
}

/** What the host tells stands in a scope that only the bridge script shares, on our page alone. */
function scriptFor(host: object, file: string): string {
  // The script is set to run in each new document of the window, hence the check of the origin.
  // The braces keep `mivoHost`, with the secret in it, out of reach of the page's other scripts.
  return `if (location.origin === "${ORIGIN}") {
    history.replaceState(null, "", "/"); // without the mark that the window was found by
    const mivoHost = ${JSON.stringify(host)};
    ${readFileSync(file, "utf8")}
  }`;
}
