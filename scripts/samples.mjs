// Makes the sample shows that ship with Mivo, from what scripts/samples/ draws and composes.
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { chromium } from "playwright-core";
import { buildIfChanged, buildProgram } from "./build.mjs";
import { ROOT } from "./setup.mjs";

export async function makeSamples() {
  await buildIfChanged();
  const folder = mkdtempSync(join(tmpdir(), "mivo-samples-"));
  const browser = await chromium.launch({ executablePath: process.env.MIVO_CHROMIUM ?? "" });
  try {
    const page = await browser.newPage({ deviceScaleFactor: 2 });
    const entry = join(ROOT, "scripts", "samples", "index.ts");
    const program = await buildProgram(entry, folder, "samples.mjs");
    /** @type {typeof import("./samples/index.ts")} */
    const samples = await import(pathToFileURL(program).href);
    await samples.makeSamples(ROOT, async (svg, size) => {
      await page.setViewportSize(size);
      await page.setContent(`<style>body { margin: 0 }</style>${svg}`);
      return page.screenshot({ type: "jpeg", quality: 82 });
    });
  } finally {
    await browser.close();
    rmSync(folder, { recursive: true, force: true });
  }
}
