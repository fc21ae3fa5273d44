/*
 * Writes a folder's records to disk, has the store read them back, and checks the export planned
 * from that state: the names of the copies, the summary and one JSON document for each kept take.
 * The tests alter the records first and call the planning helper last, as it writes whatever the
 * folder holds at that moment. Media are never opened: a hash is made from a file's path, so a
 * test can work out the hash of any picture by itself.
 */
import { createHash } from "node:crypto";
import { expect, test } from "vitest";
import type { Production, Take, TakeReference } from "../../shared/records.ts";
import { tempFolder } from "../desk/desk.fixture.ts";
import { type Folder, shot } from "../store/commands/commands.fixture.ts";
import { writeFolder } from "../store/desk.fixture.ts";
import { characterFile, generationFile, productionFile } from "../store/paths.ts";
import { ProjectStore } from "../store/store.ts";
import { earlierFolder } from "./kept.fixture.ts";
import { exportPlan } from "./keptPlan.ts";

const sha = (path: string): string => createHash("sha256").update(path).digest("hex");

/** The export's files: their names, the summary and the documents. Every medium is there but those called "gone". */
function planned(folder: Folder) {
  const root = tempFolder();
  writeFolder(root, folder);
  // A null hash means that the file is not in the folder; such a take gets no copy, and such a
  // reference counts as missing.
  const hash = (path: string) => (path.includes("gone") ? null : sha(path));
  const plan = exportPlan(new ProjectStore(root).state(), hash);
  if (!plan) throw new Error("Nothing is kept.");
  const texts = plan.files.flatMap((file) => ("text" in file ? [file.text] : []));
  // Relies on the plan's order: the summary is the first file with a text, and what follows it has
  // to parse as JSON.
  const [summary = "", ...documents] = texts;
  return {
    ...plan,
    names: plan.files.map(({ path }) => path),
    summary,
    documents: documents.map((text) => JSON.parse(text)),
  };
}

/**
 * Lays the members over the production's record, so fields that a test does not name stay as they
 * were.
 */
const put = (folder: Folder, members: Partial<Production> & { id: string }): void =>
  folder.put(productionFile(members.id), { ...folder.production(members.id), ...members });

test("a take is called by its place in the folder's work, else by what it was asked", () => {
  const loose = (title?: string): Partial<Take> => ({
    looseShot: { id: "loose_abcd", ...(title !== undefined && { title }) },
  });
  // Empty links replace the fixture's own, which would otherwise place the take in an episode and
  // name it after that.
  const elsewhere = { links: {} };
  // Each space and wave takes three UTF-16 units. Twelve of them after "On" make 38, and the limit
  // of 40 falls inside the thirteenth wave, which must go whole.
  const long = `On${" 🌊".repeat(40)}`;
  // The two takes with the same loose shot share its title, though one record lacks it. The "?"
  // leaves nothing to make a name of, so that take is called "Take".
  const folder = earlierFolder(
    { links: { productionId: "prod_one", shotId: "shot_b" } },
    { links: { productionId: "prod_one" }, id: "gen_second" },
    { links: { productionId: "prod_pilot" } },
    { ...loose(), ...elsewhere, prompt: "first asked" },
    { ...loose("The lighthouse: again…"), ...elsewhere },
    { ...elsewhere, prompt: " Fog,\n  and / nothing. " },
    { ...elsewhere, prompt: long },
    { ...elsewhere, looseShot: { id: "../loose" }, prompt: "?" },
  );
  const [one] = folder.production("prod_one")?.sequences ?? [];
  if (!one) throw new Error("No sequence.");
  // This take's links name no shot. It gets its code, 2.1, from being listed in the first shot of
  // the second sequence.
  const second = { ...one, id: "seq_two", shots: [shot("shot_d", { takes: ["gen_second"] })] };
  put(folder, { id: "prod_one", episode: 3, sequences: [one, second] });
  // As an earlier Mivo left it: without sequences.
  folder.put(productionFile("prod_pilot"), { id: "prod_pilot", title: "Pilot", notes: [] });

  const { names } = planned(folder);
  // Leaves out the summary and the documents, which are in the plan too.
  const bases = names.filter((name) => name.endsWith(".png"));
  expect(bases).toEqual([
    "takes/001 Ep 03 1.2.png",
    "takes/002 Pilot.png",
    "takes/003 The lighthouse again.png",
    "takes/004 The lighthouse again.png",
    "takes/005 Fog, and nothing.png",
    // The cut goes through a wave.
    `takes/006 On${" 🌊".repeat(12)}.png`,
    "takes/007 Take.png",
    "takes/008 Ep 03 2.1.png",
  ]);
});

test("a take whose record somebody thinned out is exported with the others", () => {
  const folder = earlierFolder({}, {});
  const { id, status, verdict, estimateUsd, output } = folder.generation("gen_kept1") as Take;
  // Drops the prompt, the links and the references, among others. The export has to manage without
  // them.
  folder.put(generationFile(id), { id, status, verdict, estimateUsd, output });
  const { names, summary } = planned(folder);
  // Two copies, two documents and the summary.
  expect(names).toHaveLength(5);
  expect(summary).not.toContain("undefined");
});

const given = (name: string, characterId?: string): TakeReference => ({
  path: `media/lab/${name}.png`,
  role: "reference",
  ...(characterId !== undefined && { characterId }),
});

/**
 * "friend" is given twice on purpose: each reference gets its own answer, but the declaration is
 * listed once.
 */
const PICTURES = ["mara", "friend", "friend", "nobody", "gen_picture", "gone", "stranger"];

function withPeople(): Folder {
  const folder = earlierFolder({
    references: [given("any", "char_mara"), ...PICTURES.map((name) => given(name))],
  });
  const mara = { ...folder.character("char_mara"), realPerson: true, assets: { byteplus: ["a1"] } };
  folder.put(characterFile("char_mara"), mara);
  const declaredAt = "2026-01-02T00:00:00.000Z";
  const consent = { scope: "this series", recordedAt: declaredAt, evidence: "media/own/note.pdf" };
  // The entries are keyed by a picture's hash, not its path, so one answer holds wherever the same
  // picture is given.
  folder.put("likeness.json", {
    schema: 1,
    entries: {
      [sha("media/lab/friend.png")]: { realPerson: true, by: "you", declaredAt, consent },
      [sha("media/lab/nobody.png")]: { realPerson: false, by: "you", declaredAt },
    },
  });
  return folder;
}

test("a document tells who is in the pictures that a take was given, as the creator said it", () => {
  const folder = withPeople();
  const { documents, summary } = planned(folder);
  const words = () => documents[0].references.map((one: { likeness: string }) => one.likeness);
  // In the order of the references: the first is a real person through its character alone, and
  // the last has no answer on record.
  expect(words()).toEqual([
    "real_person",
    "real_person",
    "real_person",
    "real_person",
    "not_a_real_person",
    "a_take_of_this_folder",
    "missing",
    "unanswered",
  ]);
  expect(documents[0]).toMatchObject({
    likenessRecord: "read",
    likeness: [
      { character: "char_mara", name: "Mara Voss", realPerson: true, verifiedPortrait: true },
      { sha256: sha("media/lab/friend.png"), realPerson: true, consent: { scope: "this series" } },
      { sha256: sha("media/lab/nobody.png"), realPerson: false },
    ],
  });
  expect(summary).toContain("you declared a real person’s");

  // Broken JSON takes away the creator's answers but not what the character's record says. The
  // stranger turns from "unanswered" to "unknown", since an answer may be in the file that can't
  // be read.
  folder.files.set("likeness.json", "{");
  const [unread] = planned(folder).documents;
  expect(unread.likenessRecord).toBe("could not be read");
  expect(unread.references.map((one: { likeness: string }) => one.likeness)).toEqual([
    "real_person",
    "real_person",
    "unknown",
    "unknown",
    "unknown",
    "a_take_of_this_folder",
    "missing",
    "unknown",
  ]);
});

test("a document tells whose spending a take is, and what it cost where", () => {
  const importedFrom = { folderId: "prj_old", at: "2026-01-01T00:00:00.000Z" };
  // Three cases of cost: one that the provider reported, one that came with an import, and one
  // that is merely estimated.
  const folder = earlierFolder(
    { costSource: "provider", costUsd: 0.04, acquiredFor: "prod_gone" },
    { provider: "byteplus", model: "seedream", importedFrom, estimateUsd: 0.3 },
    { output: { path: "media/lab/gone.png", mediaType: "image/png" }, estimateUsd: 0.02 },
  );
  // The third take's picture is the cover here, which is how that take comes to be reused in a
  // second production.
  folder.put(productionFile("prod_b"), { id: "prod_b", title: "B", cover: "media/lab/gone.png" });
  const { documents, summary, missing, names } = planned(folder);
  const one = { id: "prod_one", title: "The Bell", episode: 1 };
  // The first take was acquired for a production that has no record any more, so just its id is
  // told, and the episode that holds it now counts as reuse.
  expect(documents).toMatchObject([
    {
      model: { route: "openrouter/maker" },
      acquisition: { madeFor: { id: "prod_gone" }, reusedIn: [one], importedFrom: null },
      cost: { usd: 0.04, countedHere: true, source: "provider", reportedUsd: 0.04 },
    },
    {
      model: { route: "byteplus" },
      acquisition: { madeFor: null, reusedIn: [one], importedFrom },
      cost: { usd: 0.3, countedHere: false, source: "imported" },
    },
    {
      file: null,
      source: { path: "media/lab/gone.png", sha256: null },
      acquisition: { madeFor: one, reusedIn: [{ id: "prod_b", title: "B" }] },
      cost: { usd: 0.02, source: "estimate" },
    },
  ]);
  // The take without a file keeps its number, its document and its part of the summary; it is the
  // copy that is left out.
  expect(missing).toBe(1);
  expect(names).not.toContain("takes/003 Ep 01 1.1.png");
  // The total is 0.04 + 0.02. The imported 0.30 is shown with its take but belongs to the folder
  // it came from.
  for (const line of [
    "Counted in this folder’s spending: $0.06",
    "Model: Model · via OpenRouter · $0.04 (billed)",
    "Model: Model · BytePlus ModelArk · direct key · $0.30 (counted in the folder it came from)",
    "## 003 Ep 01 1.1\n",
    "Its file is no longer in the folder",
  ]) {
    expect(summary).toContain(line);
  }
});
