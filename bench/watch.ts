/*
 * Builds a folder of filmed shots with mock media, then times two ways to the same frames.
 * `prepare` runs first, on a renderer that notes each still it asks for; then the same stills are
 * taken one by one. The median ratio goes to `hold` with 0.5 as its limit, so preparing is to take
 * about half the time or less.
 */
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createCutRenderer } from "../main/cut/client.ts";
import { createMeasure } from "../main/cut/measure.ts";
import { createPickers } from "../main/desk/pickers.ts";
import { SPOKEN, writeFilmed } from "../main/handlers/filmedFolder.fixture.ts";
import { createPrepareWatch } from "../main/handlers/prepareWatch.ts";
import { createReadInput } from "../main/handlers/renderInput.ts";
import { ProjectStore } from "../main/store/store.ts";
import { drawPicture, filmClip, speakLine } from "../mock/media.ts";
import { hold, median, millis } from "./limits.ts";
import { openPictures } from "./pictures.fixture.ts";

/** Making ready all that a model is shown of a filmed episode, over its frames taken one after the other. */

const SHOTS = 8;
const ROUNDS = 3;

const folder = mkdtempSync(join(tmpdir(), "mivo-bench-watch-"));
const root = join(folder, "Harbour");
const frame = { prompt: "A pier", note: "", width: 720, height: 1280 };
writeFilmed(
  root,
  Array.from({ length: SHOTS }, () => SPOKEN),
  {},
  {
    ".png": await drawPicture(frame),
    ".mp4": await filmClip({ ...frame, seconds: 5, sound: true }),
    ".mp3": await speakLine("Somebody was here before us.", "low"),
  },
);
const store = new ProjectStore(root);

const temp = join(folder, "temp");
mkdirSync(temp);
const paths = { appPath: process.cwd(), resourcesPath: "", temp };
const cut = createCutRenderer({ facts: { packaged: false }, paths });
const pictures = await openPictures(folder);
const { watchImage } = createPickers({
  shell: {
    ...pictures,
    paths: { documents: folder, videos: folder },
    openFiles: async () => null,
    saveFile: async () => null,
  },
  window: () => null,
});
const catalog = () => ({ image: [], video: [], voice: [], music: [], text: [], fetchedAt: "" });

/** The frames that the preparing asked for. */
const asked: [file: string, atSec: number][] = [];
/**
 * Everything but `still` is passed on unchanged, and `still` does its work as before once it has
 * noted the request.
 */
const noted = {
  ...cut,
  still: (file: string, atSec: number, out: string) => {
    asked.push([file, atSec]);
    return cut.still(file, atSec, out);
  },
};
const prepare = createPrepareWatch(
  { cut: noted, temp, watchImage },
  createReadInput({ catalog }, createMeasure(cut)),
);

const ratios: number[] = [];
for (let round = 0; round < ROUNDS; round++) {
  // Emptied in place, since `noted` pushes into this same array. Otherwise a round would also
  // repeat the frames of the rounds before.
  asked.length = 0;
  const prepared = await millis(() => prepare(store, "prod_one", true));
  const alone = await millis(async () => {
    // Uses `cut` and not `noted`: that one would lengthen the list while it is being walked, and
    // the loop would never end.
    for (const [file, atSec] of asked) await cut.still(file, atSec, join(temp, "alone.jpg"));
  });
  ratios.push(prepared / alone);
}
hold(`preparing the watch of ${SHOTS} shots, over taking its frames in turn`, median(ratios), 0.5);

await pictures.end();
rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
// Ends the process even if something still keeps it alive; an exit code set before is kept.
process.exit();
