/*
 * Times three things on a show of 3,000 takes on disk: a first reading, a reading after one
 * changed record, and one edit of a shot. Each is set beside plainer work on the same files, so
 * the limits are ratios and not milliseconds. The parts run in order on one folder, and the later
 * ones change it.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { take } from "../main/store/commands/commands.fixture.ts";
import { openDesk, writeFolder } from "../main/store/desk.fixture.ts";
import { recordText, writeWhole } from "../main/store/recordFiles.ts";
import { ProjectStore } from "../main/store/store.ts";
import { largeShow } from "./largeShow.fixture.ts";
import { hold, timesAsLong } from "./limits.ts";

/** Reading a large show, and one edit of a shot. */

const root = mkdtempSync(join(tmpdir(), "mivo-bench-store-"));
writeFolder(root, largeShow());

/** Keeps what it read until the next time, as every reader does. */
let parsed: unknown[] = [];
function readAndParse(): void {
  parsed = ["generations", "characters", "productions"].flatMap((kind) =>
    readdirSync(join(root, kind))
      .filter((name) => name.endsWith(".json"))
      .map((name) => JSON.parse(readFileSync(join(root, kind, name), "utf8"))),
  );
}
/**
 * A new store each time, so that nothing read before helps it.
 */
const readFirst = () => new ProjectStore(root).state();

// Run once untimed, so the first timed round isn't the first to touch the files.
readAndParse();
const first = await timesAsLong(readFirst, readAndParse);
hold(
  `reading ${parsed.length} records for the first time, over reading and parsing them alone`,
  first,
  1.6,
);

const store = new ProjectStore(root);
// Fills the store before the timing, so that each round finds a single record changed.
store.state();
let changes = 0;
const again = await timesAsLong(() => {
  // The count gives each write a new text. It runs from gen_1 to gen_21, which all exist, so the
  // folder doesn't grow.
  store.saveGeneration(take(`gen_${++changes}`, { prompt: String(changes) }));
  store.state();
}, readFirst);
hold("a reading after one record changed, its write included, over the first", again, 0.5);

const { applier, rev } = openDesk(root);
/**
 * The reference writes the text of the production that the edit changes, so both write about as
 * much.
 */
const text = recordText(store.production("prod_7"));
const edit = await timesAsLong(
  () => {
    // The count goes on from 21, so the first edit writes "Rain 22" and none repeats a text.
    const patch = { description: `Rain ${++changes}` };
    const one = { type: "editShowShot", productionId: "prod_7", shotId: "shot_7x12" } as const;
    const intent = { ...one, patch };
    const answer = applier.apply({ intent, rev: rev(), folder: "prj_harbour" });
    // A refused edit would be quick and flatter the figure, so it ends the measurement.
    if (!answer.ok) throw new Error(answer.message);
  },
  () => writeWhole(join(root, "one-file"), text),
);
hold("one edit of a shot, over the one file that it writes", edit, 10);

rmSync(root, { recursive: true, force: true });
