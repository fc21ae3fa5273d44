/*
 * Bundles the module of example takes with the settings of main and with those of the window, then
 * loads each bundle in the test's own process. Its EXAMPLES must equal those imported straight
 * from the sources. A value that bundling changes would show up here.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { build } from "vite";
import { expect, test } from "vitest";
import { EXAMPLES } from "../shared/catalog/examples.fixture.ts";
import { buildProgram, windowConfig } from "./build.mjs";

const source = fileURLToPath(new URL("../shared/catalog/examples.fixture.ts", import.meta.url));

const forMain = (outDir: string): Promise<string> => buildProgram(source, outDir, "main.mjs");

/** As the window's page is built, but for what it starts with and that its exports stay. */
async function forWindow(outDir: string): Promise<string> {
  // Strict keeps the entry's exports. Without it the bundler may drop them, and built.EXAMPLES
  // would be undefined.
  const rolldownOptions = {
    input: source,
    preserveEntrySignatures: "strict",
    output: { entryFileNames: "window.mjs" },
  } as const;
  await build({
    ...(await windowConfig()),
    build: { outDir, emptyOutDir: false, rolldownOptions },
  });
  return join(outDir, "window.mjs");
}

test.each([
  ["main", forMain],
  ["the window", forWindow],
])("built for %s, every take costs what it costs in the sources", async (_, bundled) => {
  const outDir = mkdtempSync(join(tmpdir(), "mivo-prices-"));
  try {
    const built = await import(pathToFileURL(await bundled(outDir)).href);
    expect(built.EXAMPLES).toEqual(EXAMPLES);
  } finally {
    rmSync(outDir, { recursive: true });
  }
});
