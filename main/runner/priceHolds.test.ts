/*
 * Checks on real files that a held model stays held across restarts of the desk, and that a
 * damaged file holds more models, not fewer.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { createPriceHolds } from "./priceHolds.ts";

function profile() {
  const folder = mkdtempSync(join(tmpdir(), "mivo-holds-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const file = join(folder, "profile", "broken-prices.json");
  return {
    file,
    // Each call stands for a new start of the desk: same file, nothing in memory.
    open: () =>
      createPriceHolds(
        () => file,
        () => ["runware:a", "byteplus:b"],
      ),
  };
}

test("a model billed past its price is held for good, by its first bill", () => {
  const { file, open } = profile();
  const holds = open();
  expect(existsSync(file)).toBe(false);
  holds.add("runware:a", 0.9, 0.6);
  holds.add("runware:a", 1.2, 0.6);
  // Readable and writable by the owner alone.
  expect(statSync(file).mode & 0o777).toBe(0o600);

  const later = open();
  later.add("byteplus:b", 2, 1);
  // The file already names this model, so the bill of 3 doesn't replace the 0.9.
  later.add("runware:a", 3, 0.6);
  expect([...open().keys()]).toEqual(["runware:a", "byteplus:b"]);
  expect(JSON.parse(readFileSync(file, "utf8"))).toMatchObject([
    { key: "runware:a", billedUsd: 0.9, priceUsd: 0.6 },
    { key: "byteplus:b", billedUsd: 2, priceUsd: 1 },
  ]);
});

// Broken JSON, no list, and an entry with an empty key: each makes the whole file count as
// unreadable.
test.each(["{", "{}", '[{ "key": "" }]'])(
  "with %s for its file every cited model is held",
  (text) => {
    const { file, open } = profile();
    open().add("runware:a", 0.9, 0.6);
    writeFileSync(file, text);
    const holds = open();
    holds.add("openrouter:c", 2, 1);
    expect([...holds.keys()]).toEqual(["runware:a", "byteplus:b", "openrouter:c"]);
    // Left as it was: writing over it would lose the holds it may still name.
    expect(readFileSync(file, "utf8")).toBe(text);
  },
);
