import { mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { earlierFolder } from "../exports/kept.fixture.ts";
import { openShow, type ShowDesk } from "../handlers/show.fixture.ts";
import { series, take } from "../store/commands/commands.fixture.ts";
import { generationFile } from "../store/paths.ts";
import { tempFolder } from "./desk.fixture.ts";

const SUMMARY = `# Kept takes · Harbour

2 kept takes

Counted in this folder’s spending: $0.72

Every take here was made with AI: its section names the model.
Before you post one, mark it as made with AI:
- TikTok — in More options, turn on “AI-generated content”.
- YouTube — in its details, answer Yes to “Altered or synthetic content” when it looks real.
- Instagram — in Advanced settings, turn on the AI label.

Each take’s provenance file says which model made it and by which route, what it was asked, the pictures it was given (by their content), the real people you declared, whose spending it is and what it cost. It documents your declarations; it does not authenticate them.

## 001 Ep 01 1.1.png

Model: Seedream · via OpenRouter · $0.10 (estimated)··
Kept: 2026-02-03··
Made for: The Bell · 1.1

Prompt: A bell on a wet quay.··
Nobody is there.

Provenance: 001 Ep 01 1.1.provenance.json

## 002 The lighthouse.mp4

Model: Seedance · via OpenRouter · $0.62 (estimated)··
Shot: The lighthouse

Prompt: The beam turns.

Provenance: 002 The lighthouse.provenance.json
`.replaceAll("··", "  ");

async function openEarlier(): Promise<ShowDesk> {
  const desk = await openShow(
    earlierFolder(
      {
        modelLabel: "Seedream",
        prompt: "A bell on a wet quay.\r\nNobody is there.\n",
        verdictAt: "2026-02-03T10:00:00.000Z",
      },
      {
        kind: "video",
        modelLabel: "Seedance",
        prompt: "The beam turns.",
        estimateUsd: 0.62,
        links: {},
        looseShot: { id: "loose_abcd", title: "The lighthouse" },
        output: { path: "media/lab/beam.MP4", mediaType: "video/mp4" },
      },
    ),
  );
  mkdirSync(desk.store.p("media", "lab"), { recursive: true });
  for (const file of ["gen_kept1.png", "beam.MP4"]) {
    writeFileSync(desk.store.p("media", "lab", file), file);
  }
  return desk;
}

const exportInto = (desk: ShowDesk, into: string) => {
  desk.shell.openFiles.mockResolvedValueOnce([into]);
  return desk.call("exportWork", { what: "kept" });
};

test("a folder of an earlier Mivo gives its kept takes", async () => {
  const desk = await openEarlier();
  const into = tempFolder();
  const name = "Harbour — kept takes";
  expect(await exportInto(desk, into)).toEqual({ name, written: 5, missing: 0 });
  expect(desk.shell.revealFile).toHaveBeenCalledWith(join(into, name));
  expect(readFileSync(join(into, name, "summary.md"), "utf8")).toBe(SUMMARY);

  const takes = join(into, name, "takes");
  const read = (file: string): string => readFileSync(join(takes, file), "utf8");
  expect(readdirSync(takes)).toEqual([
    "001 Ep 01 1.1.png",
    "001 Ep 01 1.1.provenance.json",
    "002 The lighthouse.mp4",
    "002 The lighthouse.provenance.json",
  ]);
  expect(read("002 The lighthouse.mp4")).toBe("beam.MP4");
  for (const file of readdirSync(takes).filter((one) => one.endsWith(".json"))) {
    expect(JSON.parse(read(file))).toMatchObject({ mivo: "take-provenance/2", verdict: "kept" });
  }

  expect(await exportInto(desk, into)).toMatchObject({ name: `${name} 2` });
  expect(readdirSync(into)).toEqual([name, `${name} 2`]);
});

test("an export that can't be made says so before anything is written", async () => {
  const desk = await openEarlier();
  const { root } = desk.store;
  expect(await desk.call("exportWork", { what: "kept" })).toBeNull();
  // A folder without a show is only read.
  const inside = desk.store.p("media");
  await expect(exportInto(desk, inside)).rejects.toThrow("This folder is only read here");
  expect(readdirSync(inside)).toEqual(["lab"]);

  const into = tempFolder();
  desk.shell.openFiles.mockImplementationOnce(async () => {
    renameSync(root, `${root} moved`);
    return [into];
  });
  await expect(desk.call("exportWork", { what: "kept" })).rejects.toThrow("no longer in its place");
  expect(readdirSync(into)).toEqual([]);
});

test("the desk that writes a show may export into its folder, once a take is kept", async () => {
  const desk = await openShow(series());
  const { root } = desk.store;
  await expect(desk.call("exportWork", { what: "kept" })).rejects.toThrow("No take is kept");
  expect(desk.shell.openFiles).not.toHaveBeenCalled();
  const kept = take("gen_kept", { verdict: "kept" });
  writeFileSync(join(root, generationFile(kept.id)), JSON.stringify(kept));
  expect(await exportInto(desk, root)).toMatchObject({ written: 2, missing: 1 });
});
