import { randomBytes } from "node:crypto";
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
} from "node:fs";
import { dirname, extname, join } from "node:path";
import * as v from "valibot";
import { type FolderAccess, mayWrite } from "../../shared/folderAccess.ts";
import type { ProjectFile } from "../../shared/records.ts";
import { amount, closed, count, fits, pick } from "../../shared/rules.ts";
import { FORMAT_IDS } from "../../shared/show/formats.ts";
import type { SampleShow } from "../../shared/show/sampleShow.ts";
import { isProject } from "./paths.ts";
import { asksNewerDesk, readProjectFile } from "./projectFile.ts";
import { readRecord, syncWhole } from "./recordFiles.ts";
import { below } from "./within.ts";

/** The sample shows that ship with the application, and the creator's copies of them. */

export const SAMPLES = "Samples";
export const SAMPLE_ID = /^[a-z0-9]+(?:-[a-z0-9]+)*$/;
const MANIFEST = "samples.json";
const ARCHIVE = ".asar";
const NAMES_TRIED = 99;
/** What is left of a copy when its desk is killed while it places it. */
const UNFINISHED = /^\.[a-z0-9-]+\.[0-9a-f]{12}\.sample(\.old)?$/;

/** Where the shows lie that ship: among a packaged application's resources, or in the folder of one that is built here. */
export function sampleBundle({
  packaged,
  appPath,
  resourcesPath,
}: {
  packaged: boolean;
  appPath: string;
  resourcesPath: string;
}): string {
  if (packaged) return join(resourcesPath, "samples");
  return extname(appPath) === ARCHIVE
    ? join(dirname(appPath), "samples")
    : join(appPath, "resources", "samples");
}

const mediaPath = v.pipe(
  v.string(),
  v.check(
    (path) =>
      path.startsWith("media/") &&
      !path.includes("\\") &&
      path.split("/").every((part) => !["", ".", ".."].includes(part)),
    "not a media path",
  ),
);
const sampleTitle = v.pipe(
  v.string(),
  v.regex(/^[^/\\]+$/, "not a folder name"),
  v.check((title) => title !== "." && title !== "..", "not a folder name"),
);
const sampleShow = closed({
  id: v.pipe(v.string(), v.regex(SAMPLE_ID, "not a sample's id")),
  title: sampleTitle,
  format: pick(FORMAT_IDS),
  logline: v.string(),
  poster: mediaPath,
  episodes: v.pipe(
    v.array(
      closed({ n: count, title: v.string(), seconds: amount, cut: mediaPath, costUsd: amount }),
    ),
    v.minLength(1),
  ),
  totalUsd: amount,
});
const manifest = v.array(sampleShow);
const isManifest = (value: unknown): value is SampleShow[] => fits(manifest, value);

const namesTwice = (shows: readonly SampleShow[]): boolean =>
  new Set(shows.map(({ id }) => id)).size < shows.length;

/** The shows of a bundle. A manifest that breaks a rule lists none. */
export function readManifest(bundle: string): SampleShow[] {
  const reading = readRecord(join(bundle, MANIFEST));
  if (!reading || "reason" in reading || !isManifest(reading.value)) return [];
  return namesTwice(reading.value) ? [] : reading.value;
}

const isSample = ({ sample, sampleVersion }: ProjectFile): boolean =>
  sample === true && Number.isInteger(sampleVersion);

function isSampleFolder(root: string): boolean {
  try {
    return isProject(root) && readProjectFile(root).sample === true;
  } catch {
    return false;
  }
}

/** Opening a sample, or a folder that this desk only reads, neither takes its lock nor writes it. */
export const writesOnOpen = (access: FolderAccess): boolean => mayWrite(access) === undefined;

export interface PlacedSample {
  root: string;
  copied: boolean;
}

/** Opens the creator's copy of a sample: the one that is there, or a new one when there is none or an older one. */
export function placeSample({
  bundle,
  samples,
  id,
  version,
}: {
  bundle: string;
  samples: string;
  id: string;
  version: string;
}): PlacedSample {
  const missing = (): Error => new Error("sample_missing");
  const show = readManifest(bundle).find((one) => one.id === id);
  if (!show) throw missing();
  const source = join(bundle, id);
  const shipped = readProjectFile(source);
  if (!isSample(shipped)) throw missing();
  const shippedVersion = shipped.sampleVersion ?? 0;

  mkdirSync(samples, { recursive: true });
  for (const left of readdirSync(samples).filter((name) => UNFINISHED.test(name))) {
    rmSync(join(samples, left), { recursive: true, force: true });
  }
  for (let n = 1; n <= NAMES_TRIED; n++) {
    const root = join(samples, n === 1 ? show.title : `${show.title} ${n}`);
    if (existsSync(root)) {
      if (!isSampleFolder(root) || asksNewerDesk(root, version)) continue;
      const copy = readProjectFile(root);
      const copyVersion = copy.sampleVersion ?? 0;
      if (copy.id !== shipped.id || copyVersion > shippedVersion) continue;
      if (copyVersion === shippedVersion) return { root, copied: false };
    }
    replaceWhole(source, root, join(samples, `.${id}.${randomBytes(6).toString("hex")}.sample`));
    return { root, copied: true };
  }
  throw missing();
}

/** Copies a folder to its place in one move; an earlier one there goes only when the new one stands. */
function replaceWhole(source: string, root: string, building: string): void {
  const aside = `${building}.old`;
  try {
    cpSync(source, building, { recursive: true, force: false, errorOnExist: true });
    syncWhole(building);
    const replaces = existsSync(root);
    if (replaces) renameSync(root, aside);
    try {
      renameSync(building, root);
    } catch (error) {
      if (replaces) renameSync(aside, root);
      throw error;
    }
    rmSync(aside, { recursive: true, force: true });
  } finally {
    rmSync(building, { recursive: true, force: true });
  }
}

const realPath = (path: string): string | undefined =>
  existsSync(path) ? realpathSync(path) : undefined;

function showProblems(bundle: string, { id, poster, episodes }: SampleShow): string[] {
  const folder = realPath(join(bundle, id));
  if (folder === undefined) return [`${id} is not in the bundle`];
  if (!below(folder, realpathSync(bundle))) return [`${id} leads outside the bundle`];
  const problems: string[] = [];
  try {
    if (!isSample(readProjectFile(folder))) {
      problems.push(`${id}'s mivo.json is not a sample's (sample, sampleVersion)`);
    }
  } catch {
    problems.push(`${id} has no readable mivo.json`);
  }
  for (const medium of [poster, ...episodes.map(({ cut }) => cut)]) {
    const file = realPath(join(folder, medium));
    if (file === undefined) problems.push(`${id} lacks ${medium}`);
    else if (!below(file, folder)) problems.push(`${id}'s ${medium} leads outside its show`);
    else if (!statSync(file).isFile() || statSync(file).size === 0) {
      problems.push(`${id}'s ${medium} is empty`);
    }
  }
  return problems;
}

/** What is wrong with the samples that ship. */
export function sampleProblems(bundle: string): string[] {
  const reading = readRecord(join(bundle, MANIFEST));
  if (!reading) return [`no ${MANIFEST} in ${bundle}`];
  if ("reason" in reading) return [`${MANIFEST} does not parse`];
  const shows = reading.value;
  if (!isManifest(shows)) {
    const issues = v.safeParse(manifest, shows).issues ?? [];
    return issues.map(
      (issue) => `${MANIFEST}: ${v.getDotPath(issue) ?? "the index"} — ${issue.message}`,
    );
  }
  return [
    ...(shows.length === 0 ? [`${MANIFEST} names no show`] : []),
    ...(namesTwice(shows) ? [`${MANIFEST} names a show twice`] : []),
    ...shows.flatMap((show) => showProblems(bundle, show)),
  ];
}
