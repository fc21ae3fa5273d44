/** Keeps the page an application's window: no navigation, no second window, no browser keys. */
import type { Transport } from "./transport.ts";

type Note = Transport["note"];

const LOOK_MS = 250;
/** How long the window keeps its size before it counts as resized. */
const RESIZED_MS = 200;

export function guardPage(note: Note): void {
  let reloading = false;

  // Asks before the page goes, so that main can keep the window open.
  addEventListener("beforeunload", (event) => {
    if (!reloading) event.preventDefault();
  });
  navigation.addEventListener("navigate", (event) => {
    if (event.destination.sameDocument) return;
    if (event.navigationType === "reload") reloading = true;
    else event.preventDefault();
  });

  Object.defineProperty(globalThis, "open", {
    value: (url = "") => openOutside(String(url), note),
  });
  for (const type of ["click", "auxclick"] as const) {
    addEventListener(type, (event) => followLink(event, note), true);
  }

  addEventListener("contextmenu", (event) => event.preventDefault());
  addEventListener("keydown", (event) => {
    if (isBrowserKey(event)) event.preventDefault();
  });
  // The wheel zooms a browser's page. Listening to it slows every scroll, so only while Control is down.
  addEventListener("keydown", ({ key }) => {
    if (key === "Control") addEventListener("wheel", keepSize, { passive: false });
  });
  addEventListener("keyup", ({ key }) => {
    if (key === "Control") removeEventListener("wheel", keepSize);
  });
  // A file dropped beside the places that take one would replace the page.
  for (const type of ["dragover", "drop"] as const) {
    addEventListener(type, (event) => event.preventDefault());
  }

  tellState(note);
}

function keepSize(event: WheelEvent): void {
  if (event.ctrlKey) event.preventDefault();
}

function openOutside(url: string, note: Note): null {
  if (URL.canParse(url, location.href)) {
    note("shell:newWindow", new URL(url, location.href).href);
  }
  return null;
}

/** A link that would open a window of its own, by its target or by the way it was clicked. */
function followLink(event: MouseEvent, note: Note): void {
  const link = event.composedPath().find((part) => part instanceof HTMLAnchorElement);
  if (!link?.href || event.button === 2) return;
  const aside = event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey;
  if (!aside && link.target !== "_blank") return;
  event.preventDefault();
  openOutside(link.href, note);
}

function tellState(note: Note): void {
  const tellFocus = () => note("shell:focus", document.hasFocus());
  const tellVisibility = () => note("shell:visibility");
  let looking = 0;
  addEventListener("focus", () => {
    clearInterval(looking);
    tellFocus();
  });
  addEventListener("blur", () => {
    tellFocus();
    // The focus went into a panel's frame: what becomes of it there is told by no event here.
    if (document.hasFocus()) looking = window.setInterval(tellFocus, LOOK_MS);
  });
  document.addEventListener("visibilitychange", tellVisibility);
  // A page that is still loading has no focus yet, whatever the window has.
  addEventListener("load", tellFocus);
  addEventListener("load", tellVisibility);

  let timer = 0;
  addEventListener("resize", () => {
    clearTimeout(timer);
    timer = window.setTimeout(() => note("shell:resized"), RESIZED_MS);
  });
}

/** On a Mac the other one moves through text. */
const COMMAND = /^Mac/.test(navigator.platform) ? "metaKey" : "ctrlKey";
/** Keys that mean something to a browser and nothing to this application. */
const WITH_COMMAND = new Set([..."bdefghijklmnoprstu", ..."123456789", "enter", "tab"]);
const WITH_COMMAND_AND_SHIFT = new Set([..."abcdghijmnoprtuw", "delete", "tab"]);
const WITH_ALT = new Set(["arrowleft", "arrowright", "home", "d", "e", "f"]);
const ALONE = new Set(["f1", "f3", "f5", "f6", "f7", "f12"]);

function isBrowserKey(event: KeyboardEvent): boolean {
  const key = event.key.toLowerCase();
  if (event[COMMAND]) {
    return (event.shiftKey ? WITH_COMMAND_AND_SHIFT : WITH_COMMAND).has(key) || ALONE.has(key);
  }
  if (event.altKey) return WITH_ALT.has(key);
  // A keyboard's own keys for going back, for reloading and the like.
  const ownKey = key.startsWith("browser");
  return ownKey || ALONE.has(key) || (event.shiftKey && key === "escape");
}
