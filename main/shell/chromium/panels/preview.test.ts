/*
 * Drives a preview by hand: each read stays pending until the test answers it, and every change
 * notice records the picture offered at that moment.
 */
import { expect, test } from "vitest";
import { createPreview } from "./preview.ts";

test("a fast choice is caught up with at its end, and never shows an earlier file", async () => {
  const reads: { file: string; answer: (jpeg: Uint8Array | null) => void }[] = [];
  const seen: (string | null)[] = [];
  const preview = createPreview(
    (file) => new Promise((answer) => reads.push({ file, answer })),
    () => seen.push(preview.picture()),
  );
  for (const file of ["a", "b", "c"]) preview.show(file);
  expect(reads.map(({ file }) => file)).toEqual(["a"]);
  reads[0]?.answer(Buffer.from("A"));
  await expect.poll(() => reads.map(({ file }) => file)).toEqual(["a", "c"]);
  reads[1]?.answer(Buffer.from("C"));
  // The null is the notice for "a", whose read ended while "c" was wanted.
  await expect.poll(() => seen).toEqual([null, Buffer.from("C").toString("base64")]);
  preview.show(null);
  expect(preview.picture()).toBeNull();
});
