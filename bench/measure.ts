/*
 * Writes 25 pictures, 25 clips and 25 lines into a temporary folder and times how long measuring
 * all of them takes, as a multiple of one probe of a single line. Both go through the same cut
 * renderer.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createCutRenderer } from "../main/cut/client.ts";
import { createMeasure } from "../main/cut/measure.ts";
import { drawPicture, filmClip, speakLine } from "../mock/media.ts";
import { hold, timesAsLong } from "./limits.ts";

/** How long an episode's files play, when nothing is known of them yet, over one run of the program that tells it. */

const root = mkdtempSync(join(tmpdir(), "mivo-bench-measure-"));
const places = { appPath: process.cwd(), resourcesPath: "", temp: tmpdir() };
const cut = createCutRenderer({ facts: { packaged: false }, paths: places });

const frame = { prompt: "A pier", note: "", width: 270, height: 480 };
const media = {
  png: await drawPicture(frame),
  mp4: await filmClip({ ...frame, seconds: 5, sound: true }),
  mp3: await speakLine("Somebody was here before us.", "low"),
};
/**
 * The files of a type hold the same bytes under names of their own, from 0.png to 24.png.
 */
const files = Object.entries(media).flatMap(([type, bytes]) =>
  Array.from({ length: 25 }, (_, shot) => {
    writeFileSync(join(root, `${shot}.${type}`), bytes);
    return `${shot}.${type}`;
  }),
);

/**
 * Checked once before the timing, as a run that left files out would look fast.
 */
const known = await createMeasure(cut)(root, files);
if (Object.keys(known).length < files.length) throw new Error("Not every file has a length.");
/**
 * Each run gets a new measure, so none starts with the lengths that an earlier one found.
 */
const ratio = await timesAsLong(
  () => createMeasure(cut)(root, files),
  () => cut.probe(join(root, "0.mp3")),
  5,
);
hold("measuring 25 clips, 25 lines and 25 pictures, over one probe of a line", ratio, 10);

rmSync(root, { recursive: true, force: true });
