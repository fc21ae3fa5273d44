/*
 * Checks how keys are split, how providers are named and offered, and how a model's label is put
 * together. The later tests pass through the earlier pieces: a name for a stored take or a bare
 * key ends in the same rules for maker and label.
 */
import { expect, test } from "vitest";
import { seedream } from "./fixtures.ts";
import { makerName, modelRef, modelWords, shortLabel, takeModelName, vendorOf } from "./names.ts";
import { findProvider, providerName, providerOffered, providerSpec } from "./providers.ts";
import type { Catalog } from "./types.ts";

// Later colons stay in the model's id. Without a colon the provider is empty and the whole key is
// the model.
test.each([
  ["runware:bytedance:seedance@2.5", { provider: "runware", model: "bytedance:seedance@2.5" }],
  ["openrouter:google/veo-3.1", { provider: "openrouter", model: "google/veo-3.1" }],
  ["loose", { provider: "", model: "loose" }],
])("the key %s is split at its first colon", (key, ref) => {
  expect(modelRef(key)).toEqual(ref);
});

test("a provider that nobody knows keeps its id, is never offered and is a fault to ask for", () => {
  expect(providerName("runware", "short")).toBe("Runware");
  expect(providerName("byteplus")).toBe("BytePlus ModelArk");
  // "constructor" is a name that plain objects inherit, so a careless lookup would find something
  // for it; the id must come back instead.
  expect([providerName("acme"), providerName("constructor")]).toEqual(["acme", "constructor"]);
  expect(findProvider("acme")).toBeUndefined();
  expect(() => providerSpec("acme")).toThrow("Unknown provider: acme");
  expect(providerOffered("acme", true)).toBe(false);
});

test("a preview is offered only while previews are on", () => {
  expect([false, true].map((previews) => providerOffered("runware", previews))).toEqual([
    false,
    true,
  ]);
  expect(providerOffered("openrouter", false)).toBe(true);
});

// Without a vendor before a colon, the maker is the part of the id before the slash, with a
// capital: "google" gives "Google".
test.each([
  ["google/veo-3.1", "Google: Veo 3.1", "Google", "Veo 3.1"],
  ["google/veo-3.1", "Veo 3.1", "Google", "Veo 3.1"],
])("%s listed as %s is made by %s and called %s", (id, listed, vendor, label) => {
  expect([vendorOf(id, listed), shortLabel(listed)]).toEqual([vendor, label]);
});

test("a label names who serves the model, or on OpenRouter who made it, and never twice", () => {
  const google = { provider: "openrouter", vendor: "Google" } as const;
  const named = makerName(seedream.label, seedream);
  expect(named).toBe("Seedream 5.0 Pro · BytePlus");
  // Naming a label twice must change nothing, as a label may already end with its server.
  expect(makerName(named, seedream)).toBe(named);
  expect(makerName("Veo 3.1", google)).toBe("Google · Veo 3.1");
  // The maker is compared without regard to case, so it is not put in front again.
  expect(makerName("GOOGLE Veo", google)).toBe("GOOGLE Veo");
});

/**
 * An empty catalog, for names that have to come from the key or the record.
 */
const none: Catalog = { image: [], video: [], voice: [], music: [], text: [], fetchedAt: "" };

test.each([
  [seedream.key, "Seedream 5.0 Pro · BytePlus"],
  ["openrouter:acme/model:x", "acme/model:x"],
])("the key %s reads %s, also where it is not listed", (key, name) => {
  expect(modelWords(key, { ...none, image: [seedream] })).toBe(name);
});

test("a take keeps its model's name when the catalog no longer lists the model", () => {
  // The empty catalog leaves the maker unknown. A direct provider can still be named from the
  // take, while on OpenRouter the label stands alone.
  const take = { kind: "video", model: "gone", modelLabel: "Gone 1" } as const;
  expect(takeModelName({ ...take, provider: "byteplus" }, none)).toBe("Gone 1 · BytePlus");
  expect(takeModelName({ ...take, provider: "openrouter" }, none)).toBe("Gone 1");
  expect(takeModelName(take, none)).toBe("Gone 1");
  // As a record edited by hand may have it.
  expect(takeModelName({ provider: "byteplus", model: "gone" }, none)).toBe("gone · BytePlus");
});
