import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { series, shot, take } from "../main/store/commands/fixture.ts";
import { openDesk, writeFolder } from "../main/store/desk.fixture.ts";
import { productionFile } from "../main/store/paths.ts";
import { recordText, writeWhole } from "../main/store/recordFiles.ts";
import { ProjectStore } from "../main/store/store.ts";
import { hold, timesAsLong } from "./limits.ts";

/** A show of 3,000 takes and 30 episodes of 25 shots: reading it, and one edit of a shot. */

const root = mkdtempSync(join(tmpdir(), "mivo-bench-store-"));
const folder = series();
const [episode] = folder.productions();
if (!episode) throw new Error("no episode");
for (let n = 1; n <= 30; n++) {
  const shots = Array.from({ length: 25 }, (_, i) => shot(`shot_${n}x${i}`));
  const sequences = [{ id: "seq_one", title: "", summary: "", shots }];
  folder.put(productionFile(`prod_${n}`), { ...episode, id: `prod_${n}`, episode: n, sequences });
}
const references = Array.from({ length: 3 }, (_, i) => ({
  path: `media/lab/gen_${i}.png`,
  role: "reference" as const,
  characterId: "char_mara",
}));
for (let i = 0; i < 3000; i++) {
  const links = {
    productionId: `prod_${1 + (i % 30)}`,
    shotId: `shot_${i}`,
    role: "picture",
  } as const;
  const prompt = "A harbour at night, wet stones, a bell that rings by itself. ".repeat(8);
  folder.put(`generations/gen_${i}.json`, take(`gen_${i}`, { prompt, links, references }));
}
writeFolder(root, folder);

/** Keeps what it read until the next time, as every reader does. */
let parsed: unknown[] = [];
function readAndParse(): void {
  parsed = ["generations", "characters", "productions"].flatMap((kind) =>
    readdirSync(join(root, kind))
      .filter((name) => name.endsWith(".json"))
      .map((name) => JSON.parse(readFileSync(join(root, kind, name), "utf8"))),
  );
}
const readFirst = () => new ProjectStore(root).state();

readAndParse();
const first = await timesAsLong(readFirst, readAndParse);
hold(
  `reading ${parsed.length} records for the first time, over reading and parsing them alone`,
  first,
  1.5,
);

const store = new ProjectStore(root);
store.state();
let changes = 0;
const again = await timesAsLong(() => {
  store.saveGeneration(take(`gen_${++changes}`, { prompt: String(changes) }));
  store.state();
}, readFirst);
hold("a reading after one record changed, its write included, over the first", again, 0.5);

const { applier, rev } = openDesk(root);
const text = recordText(store.production("prod_7"));
const edit = await timesAsLong(
  () => {
    const patch = { description: `Rain ${++changes}` };
    const one = { type: "editShowShot", productionId: "prod_7", shotId: "shot_7x12" } as const;
    const intent = { ...one, patch };
    const answer = applier.apply({ intent, rev: rev(), folder: "prj_harbour" });
    if (!answer.ok) throw new Error(answer.message);
  },
  () => writeWhole(join(root, "one-file"), text),
);
hold("one edit of a shot, over the one file that it writes", edit, 10);

rmSync(root, { recursive: true, force: true });
