import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, onTestFinished, test } from "vitest";
import type { SampleShow } from "../../shared/show/sampleShow.ts";
import { fileSystem } from "./disk.fixture.ts";
import { writeJsonRecord } from "./recordFiles.ts";
import { placeSample, readManifest, sampleBundle, sampleProblems } from "./samples.ts";

const rain: SampleShow = {
  id: "rain",
  title: "Rain",
  format: "vertical",
  logline: "",
  poster: "media/poster.png",
  episodes: [{ n: 1, title: "One", seconds: 75, cut: "media/cuts/one.mp4", costUsd: 4.2 }],
  totalUsd: 4.2,
};

let home: string;
let bundle: string;
beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), "mivo-samples-"));
  bundle = join(home, "bundle");
  ship(1);
  for (const medium of ["poster.png", "cuts/one.mp4"]) {
    mkdirSync(join(bundle, "rain/media/cuts"), { recursive: true });
    writeFileSync(join(bundle, "rain/media", medium), "medium");
  }
});
afterEach(() => rmSync(home, { recursive: true, force: true }));

function ship(sampleVersion: number, shows: unknown = [rain]): void {
  writeJsonRecord(join(bundle, "samples.json"), shows);
  writeJsonRecord(join(bundle, "rain/mivo.json"), { id: "prj_rain", sample: true, sampleVersion });
}
const samples = (): string => join(home, "Mivo/Samples");
const open = () => placeSample({ bundle, samples: samples(), id: "rain", version: "1.0.0" });

test("a sample is copied once, and again only when a newer one ships", () => {
  const root = join(samples(), "Rain");
  expect([open(), open()]).toEqual([
    { root, copied: true },
    { root, copied: false },
  ]);
  writeFileSync(join(root, "mine.txt"), "");
  // A desk that was killed while it placed a sample.
  for (const left of [".rain.0123456789ab.sample", ".rain.0123456789ab.sample.old"]) {
    mkdirSync(join(samples(), left, "media"), { recursive: true });
  }
  ship(2);
  expect(open()).toEqual({ root, copied: true });
  expect([existsSync(join(root, "mine.txt")), readdirSync(samples())]).toEqual([false, ["Rain"]]);
  ship(1);
  expect(open()).toEqual({ root: join(samples(), "Rain 2"), copied: true });
});

test("a sample is whole where the power goes after it was opened", ({ skip }) => {
  const disk = fileSystem();
  if (!disk) return skip();
  onTestFinished(disk.eject);
  placeSample({ bundle, samples: disk.root, id: "rain", version: "1.0.0" });
  const left = join(disk.cut("later"), "Rain");
  const media = ["poster.png", "cuts/one.mp4"].map((file) => join(left, "media", file));
  expect(media.map((file) => readFileSync(file, "utf8"))).toEqual(["medium", "medium"]);
});

test("a folder of the creator's that bears the sample's name is left alone", () => {
  mkdirSync(join(samples(), "Rain"), { recursive: true });
  expect(open().root).toBe(join(samples(), "Rain 2"));
});

test.each<[string, unknown]>([
  ["a show twice", [rain, rain]],
  ["a poster that climbs out", [{ ...rain, poster: "media/../../x.png" }]],
  ["no episode", [{ ...rain, episodes: [] }]],
  ["a member more", [{ ...rain, extra: 1 }]],
  ["a title that is a path", [{ ...rain, title: "../Rain" }]],
])("a manifest with %s lists no samples", (_, shows) => {
  ship(1, shows);
  expect(readManifest(bundle)).toEqual([]);
  expect(open).toThrow("sample_missing");
  expect(sampleProblems(bundle)).not.toEqual([]);
});

test("the check of what ships names every fault", () => {
  expect(sampleProblems(bundle)).toEqual([]);
  writeFileSync(join(bundle, "rain/media/poster.png"), "");
  rmSync(join(bundle, "rain/media/cuts/one.mp4"));
  writeFileSync(join(bundle, "rain/mivo.json"), "{");
  expect(sampleProblems(bundle)).toEqual([
    "rain has no readable mivo.json",
    "rain's media/poster.png is empty",
    "rain lacks media/cuts/one.mp4",
  ]);
  expect(sampleProblems(home)).toEqual([`no samples.json in ${home}`]);
});

test.each([
  [true, "/app/app.asar", "/res/samples"],
  [false, "/app/app.asar", "/app/samples"],
  [false, "/app", "/app/resources/samples"],
])("packaged: %s, started from %s, the samples lie in %s", (packaged, appPath, folder) => {
  expect(sampleBundle({ packaged, appPath, resourcesPath: "/res" })).toBe(folder);
});
