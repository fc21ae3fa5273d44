import { rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createCutRenderer } from "../../main/cut/client.ts";
import { writeJsonRecord } from "../../main/store/recordFiles.ts";
import { sampleBundle } from "../../main/store/samples.ts";
import { makeFolder, type Photograph } from "./folder.ts";
import { lamplighter } from "./lamplighter/show.ts";
import { openLate } from "./openLate/show.ts";

/** Makes the sample shows that ship, in the order in which the window lists them. */
export async function makeSamples(appPath: string, photograph: Photograph): Promise<void> {
  const resourcesPath = join(appPath, "resources");
  const bundle = sampleBundle({ packaged: false, appPath, resourcesPath });
  const paths = { appPath, resourcesPath, temp: tmpdir() };
  const cut = createCutRenderer({ facts: { packaged: false }, paths });
  rmSync(bundle, { recursive: true, force: true });
  const shows = [];
  for (const sample of [lamplighter, openLate]) {
    console.log(sample.title);
    shows.push(await makeFolder(bundle, sample, { photograph, cut }));
  }
  writeJsonRecord(join(bundle, "samples.json"), shows);
}
