/*
 * Checks how the master key is fetched or first stored, against a fake bus that answers from a
 * table by member name and records each call. A test replaces single answers to reach another
 * path. The returned bytes tell whether the kept or the drawn key was used.
 */
import { expect, test } from "vitest";
import type { Bus } from "./bus/bus.ts";
import { type BusValue, Variant } from "./bus/marshal.ts";
import { readKey } from "./secretService.ts";

const KEPT = Uint8Array.of(1, 2, 3);
const DRAWN = Uint8Array.of(9);

/** A key ring that answers each call by its name, and notes the calls. */
function ring(answers: Record<string, BusValue[]>) {
  const calls: [string, readonly BusValue[]][] = [];
  const bus: Bus = {
    async call({ member }, _signature, args = []) {
      calls.push([member, args]);
      // Members without an entry, such as AddMatch, get an empty reply.
      return answers[member] ?? [];
    },
    signal: async () => answers.Completed ?? [],
    close() {},
  };
  return { bus, calls, called: () => calls.map(([member]) => member) };
}

/**
 * An open ring with one item: the "/" that Unlock returns means that no prompt is needed.
 */
const OPEN = {
  OpenSession: [new Variant("s", ""), "/session"],
  SearchItems: [["/item"], []],
  Unlock: [["/item"], "/"],
  GetSecret: [["/session", new Uint8Array(), KEPT, "application/octet-stream"]],
  ReadAlias: ["/login"],
  CreateItem: ["/new", "/"],
};

test("the key that is kept is read, and none is drawn", async () => {
  const { bus, called } = ring(OPEN);
  expect(await readKey(bus, () => DRAWN)).toEqual(KEPT);
  expect(called()).not.toContain("CreateItem");
});

test("a first key is kept before it is used", async () => {
  const { bus, calls } = ring({ ...OPEN, SearchItems: [[], []] });
  expect(await readKey(bus, () => DRAWN)).toEqual(DRAWN);
  // The first index takes the arguments from the recorded pair, the second takes the secret, which
  // follows the item's properties.
  const kept = calls.find(([member]) => member === "CreateItem")?.[1][1];
  expect(kept).toEqual(["/session", new Uint8Array(), DRAWN, "application/octet-stream"]);
});

test("a locked ring asks the person, and one left locked gives no key and takes none", async () => {
  // The item now stands in the second list, that of locked items, and Unlock names a prompt to
  // wait for.
  const locked = { ...OPEN, SearchItems: [[], ["/item"]], Unlock: [[], "/prompt"] };
  const opened = ring({ ...locked, Completed: [false, new Variant("ao", ["/item"])] });
  expect(await readKey(opened.bus, () => DRAWN)).toEqual(KEPT);
  expect(opened.called()).toContain("Prompt");
  // The leading true means dismissed, which must stop the reading before any key is drawn.
  const dismissed = ring({ ...locked, Completed: [true, new Variant("s", "")] });
  await expect(readKey(dismissed.bus, () => DRAWN)).rejects.toThrow("locked");
  expect(dismissed.called()).not.toContain("CreateItem");
});
