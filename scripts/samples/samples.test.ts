/*
 * Checks the sample shows as they lie in the resources folder, not the descriptions that they are
 * made from. One test looks at the whole bundle, the others open each show of the manifest as a
 * project and compare its movie with its records.
 */
import { readdirSync, statSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { createMeasure } from "../../main/cut/measure.ts";
import { cutCurrent } from "../../main/cut/print.ts";
import { createReadInput, specOf } from "../../main/handlers/renderInput.ts";
import { readManifest, sampleProblems } from "../../main/store/samples.ts";
import { ProjectStore } from "../../main/store/store.ts";
import { shownSec } from "../../shared/renderSpec.ts";
import { noModels } from "./folder.ts";

const bundle = join(import.meta.dirname, "..", "..", "resources", "samples");
/**
 * Read while the tests are being collected, since `test.each` needs the list to make one test for
 * each show.
 */
const shows = readManifest(bundle);

test("what ships is whole and light", () => {
  expect(sampleProblems(bundle)).toEqual([]);
  const files = readdirSync(bundle, { recursive: true, encoding: "utf8" });
  const bytes = files.map((file) => statSync(join(bundle, file)).size);
  // The sum has no starting value, so an empty bundle throws here instead of passing as light.
  expect(bytes.reduce((sum, size) => sum + size)).toBeLessThan(4_000_000);
});

// Nobody can render a sample anew on their desk: where this fails, `npm run samples` does it before the sample ships.
test.each(shows)(
  "$title reads, cost nothing, and its movie is the one of its records",
  async ({ id, episodes, totalUsd }) => {
    const store = new ProjectStore(join(bundle, id));
    const { problems, productions, spend } = store.state();
    expect([problems, spend.totalUsd, totalUsd]).toEqual([[], 0, 0]);
    // A probe that always fails proves that the lengths come from the records alone.
    const measure = createMeasure({ probe: () => Promise.reject(new Error("no file needs it")) });
    const readInput = createReadInput({ catalog: noModels }, measure);
    for (const { id: productionId } of productions) {
      const spec = specOf(await readInput(store, productionId, "cut"), "cut");
      expect(cutCurrent(store.root, productionId, spec)).toBe(true);
      expect(spec.picture.map(shownSec).reduce((sum, sec) => sum + sec)).toBe(episodes[0]?.seconds);
    }
  },
);
