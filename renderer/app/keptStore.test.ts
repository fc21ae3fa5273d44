/*
 * Plays a creator's page loads and desk starts against a kept store, with a map as the page's
 * session storage and a record as main's disk. openPage loads the store's module anew over
 * whatever both still hold, and openWindow empties the map first, so that only main's words are
 * left. The clock is fake: a text reaches the disk only when a test moves the time on or calls
 * keepNow.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fakeBridge } from "./bridge.fixture.ts";

/** What one window keeps from page to page. */
const page = new Map<string, string>();
/** What main has on the disk. */
let disk: Record<string, string>;
let isFull: boolean;

function keepWords(name: string, words: string): void {
  if (isFull) throw new Error("The disk is full.");
  // A new record, so that the one handed to an open page as its boot words is not written into.
  disk = { ...disk, [name]: words };
}

beforeEach(() => {
  vi.useFakeTimers();
  page.clear();
  disk = {};
  isFull = false;
  vi.stubGlobal("sessionStorage", {
    getItem: (key: string) => page.get(key) ?? null,
    setItem: (key: string, text: string) => page.set(key, text),
    removeItem: (key: string) => page.delete(key),
  });
});
afterEach(() => void vi.useRealTimers());

async function openPage() {
  // Without this the import would answer the same module, with the last page's timer and lists.
  vi.resetModules();
  vi.stubGlobal("mivo", fakeBridge({ words: disk }, { keepWords }).mivo);
  const { createKeptStore, keepNow } = await import("./keptStore.ts");
  return { idea: createKeptStore("idea", ""), keepNow };
}

/** Also its window, as with its desk. */
async function openWindow() {
  page.clear();
  return openPage();
}

test("the next page has every letter, and the next desk all but the last second", async () => {
  const { idea } = await openPage();
  idea.set("A ferry");
  await vi.advanceTimersByTimeAsync(1000);
  // The map has this at once, but its timer never fires, so the disk stays at "A ferry".
  idea.set("A ferry at night");
  expect((await openPage()).idea.get()).toBe("A ferry at night");
  expect((await openWindow()).idea.get()).toBe("A ferry");
});

test("what a page could not tell main any more, the next one does", async () => {
  (await openPage()).idea.set("A ferry");
  // Drops the timer that the first page set, as if that page had ended within its second.
  vi.clearAllTimers();
  await openPage();
  await vi.advanceTimersByTimeAsync(1000);
  expect((await openWindow()).idea.get()).toBe("A ferry");
});

test("an orderly end waits for the last letter, and a full disk gets it again", async () => {
  const { idea, keepNow } = await openPage();
  isFull = true;
  idea.set("A ferry");
  // keepNow answers the failure instead of throwing it, and puts the words back for the next call.
  expect(await keepNow()).toEqual(new Error("The disk is full."));
  isFull = false;
  expect(await keepNow()).toBeUndefined();
  expect((await openWindow()).idea.get()).toBe("A ferry");
});
