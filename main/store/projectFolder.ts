import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { extname, join } from "node:path";
import type {
  FolderState,
  LikenessRecord,
  ProblemKind,
  RecordProblem,
} from "../../shared/folder.ts";
import type {
  Character,
  Draft,
  JournalEntry,
  Production,
  ProjectFile,
  Take,
} from "../../shared/records.ts";
import { isRecordId } from "../../shared/rules.ts";
import { spendOf } from "../../shared/takes/spend.ts";
import { isRecord } from "../../shared/values.ts";
import { fitsEpisode, MOST } from "../../shared/writer/most.ts";
import { withLists } from "./commands/handEdited.ts";
import {
  draftEpisodes,
  JOURNAL_FILE,
  type JournalReading,
  journalOf,
  waitingDrafts,
} from "./journal.ts";
import {
  EMPTY_LIKENESS,
  isLikenessRecord,
  LIKENESS_FILE,
  LikenessRefused,
  likenessProblem,
} from "./likeness.ts";
import { pendingProblems } from "./manifests.ts";
import { createMediaHashes, referenceType } from "./media.ts";
import { generationFile, IMAGE_EXT, isProject, PROJECT_FILE, productionFile } from "./paths.ts";
import { readProjectFile } from "./projectFile.ts";
import {
  anyRecord,
  type Check,
  characterProblem,
  draftProblem,
  passes,
  takeProblem,
} from "./recordChecks.ts";
import { readJson, readRecord, UnreadableRecord } from "./recordFiles.ts";
import { byTime, memo, newestFirst, otherVersions, type Records, readAll } from "./recordLists.ts";
import { createRecordReader, type FileReading } from "./recordReader.ts";
import { wholeCharacter, wholeProduction, wholeShow, wholeTake } from "./wholeRecords.ts";
import { inside } from "./within.ts";

/** The records that a person may look for by a name of their own. */
const NAMED_BY_ID = /^(productions|characters)\/([^/]+)\.json$/;

const productionProblem: Check = (record) => {
  if (!passes<Production>(anyRecord, record)) return null;
  try {
    const isListed = fitsEpisode(withLists(record).sequences);
    return isListed ? null : "it holds more scenes, shots or people than a page can list";
  } catch {
    return "its sequences or shots are not lists";
  }
};

/** A show may come from anybody, and a page that lists more would stand still. */
function refuseMore(file: string, listed: readonly unknown[] = []): void {
  if (listed.length <= MOST.listed) return;
  throw new UnreadableRecord(file, `it lists more than ${MOST.listed}`);
}

/** What tells a show from another one that has its folder's name by now. */
interface ShowInFolder {
  id: unknown;
  createdAt: unknown;
  /** Stays the same when the folder is renamed. */
  folder: string;
}

/** Not by its device, which may have another number each time that the disk is there. */
export function folderIdentity(folder: string): string {
  const { ino, birthtimeNs } = statSync(folder, { bigint: true });
  return `${ino} ${birthtimeNs}`;
}

/** Somebody may have changed the id by hand: the folder is the same one then, and as old as it was. */
const isSameShow = (a: ShowInFolder, b: ShowInFolder): boolean =>
  a.id === b.id ||
  (a.folder === b.folder && a.createdAt !== undefined && a.createdAt === b.createdAt);

/** A project folder as it reads now. Nothing here writes it. */
export class ProjectFolder {
  readonly root: string;
  private readonly reader: ReturnType<typeof createRecordReader>;
  private readonly digest = createMediaHashes();

  /* These lists stay the same for as long as their records do. */

  private readonly takesOf = memo((reading: readonly FileReading[]): Records<Take> => {
    const { records, problems } = readAll<Take>(reading, "generation", takeProblem);
    return { records: records.map(wholeTake).sort(newestFirst(byTime("createdAt"))), problems };
  });
  private readonly charactersOf = memo((reading: readonly FileReading[]): Records<Character> => {
    refuseMore("characters", reading);
    const { records, problems } = readAll<Character>(reading, "character", characterProblem);
    return { records: records.map(wholeCharacter).sort(byTime("createdAt")), problems };
  });
  private readonly productionsOf = memo((reading: readonly FileReading[]): Records<Production> => {
    refuseMore("productions", reading);
    const { records, problems } = readAll<Production>(reading, "production", productionProblem);
    return {
      records: records.map(wholeProduction).sort(newestFirst(byTime("updatedAt"))),
      problems: [...problems, ...otherVersions(reading, "production")],
    };
  });
  private readonly linesOf = memo(journalOf);
  private readonly spendOf = memo(spendOf);
  /** The show that it was made for, as soon as that reads. */
  private show: ShowInFolder | undefined;
  private readonly formerIds = new Set<unknown>();

  constructor(root: string) {
    this.root = root;
    this.reader = createRecordReader(root);
    this.show = this.showNow();
  }

  private showNow(): ShowInFolder | undefined {
    const reading = this.reader.read(PROJECT_FILE);
    if (!reading || !("value" in reading) || !isRecord(reading.value)) return undefined;
    const { id, createdAt } = reading.value;
    return id === undefined ? undefined : { id, createdAt, folder: folderIdentity(this.root) };
  }

  /** Whether its folder is still there. It may be renamed by now, and another have its name. */
  isInPlace(): boolean {
    if (!isProject(this.root)) return false;
    const now = this.showNow();
    if (!now) return true;
    if (this.show && !isSameShow(now, this.show)) return false;
    if (this.show && now.id !== this.show.id) this.formerIds.add(this.show.id);
    this.show = now;
    return true;
  }

  /** Whether its show had this id until somebody changed it by hand. */
  hadId(id: string): boolean {
    return this.isInPlace() && this.formerIds.has(id);
  }

  p(...parts: string[]): string {
    return join(this.root, ...parts);
  }

  safeId(id: string): string {
    if (!isRecordId(id)) throw new Error("invalid_id");
    return id;
  }

  /* The whole folder */

  file(): ProjectFile {
    return readProjectFile(this.root);
  }

  state(): FolderState {
    const file = this.file();
    const show = file.show && wholeShow(file.show);
    refuseMore(PROJECT_FILE, show?.plan);
    refuseMore(PROJECT_FILE, show?.places);
    const takes = this.takesOf(this.reader.folder("generations"));
    const characters = this.charactersOf(this.reader.folder("characters"));
    const productions = this.productionsOf(this.reader.folder("productions"));
    const bible = this.readBible();
    const journal = this.readJournal();
    const drafts = this.readDrafts();
    const register = this.readLikeness();
    const problem = (kind: ProblemKind, of: string, reason?: string): RecordProblem[] =>
      reason === undefined ? [] : [{ file: of, kind, reason }];
    return {
      root: this.root,
      identity: folderIdentity(this.root),
      file: show ? { ...file, show } : file,
      bible: bible.entries,
      characters: characters.records,
      productions: productions.records,
      generations: takes.records,
      drafts: draftEpisodes(
        waitingDrafts(drafts.records).sort(newestFirst(byTime("startedAt"))),
        journal.entries,
      ),
      ...("record" in register ? { likeness: register.record } : {}),
      spend: this.spendOf(takes.records, journal.entries, productions.records),
      problems: [
        ...takes.problems,
        ...characters.problems,
        ...productions.problems,
        ...problem("bible", "bible.json", bible.reason),
        ...problem("journal", JOURNAL_FILE, journal.reason),
        ...drafts.problems,
        ...("reason" in register ? problem("likeness", LIKENESS_FILE, register.reason) : []),
        ...pendingProblems(this.root),
      ],
    };
  }

  /** As `state`, but what others did to the records since it was last asked for may be missing. */
  glance(): FolderState {
    return this.reader.glance(() => this.state());
  }

  readBible(): { entries: unknown[]; reason?: string } {
    const reading = this.reader.read("bible.json");
    if (!reading) return { entries: [] };
    if ("reason" in reading) return { entries: [], reason: reading.reason };
    const entries = isRecord(reading.value) ? reading.value.entries : undefined;
    return Array.isArray(entries) ? { entries } : { entries: [], reason: "no list of entries" };
  }

  readJournal(): JournalReading {
    const reading = this.reader.read(JOURNAL_FILE);
    if (reading && "reason" in reading) throw new UnreadableRecord(JOURNAL_FILE, reading.reason);
    return this.linesOf(typeof reading?.value === "string" ? reading.value : "");
  }

  journal(): JournalEntry[] {
    return this.readJournal().entries;
  }

  readLikeness(): { record: LikenessRecord } | { reason: string } {
    const reading = this.reader.read(LIKENESS_FILE);
    if (!reading) return { record: EMPTY_LIKENESS };
    if ("reason" in reading) return { reason: reading.reason };
    const { value } = reading;
    return isLikenessRecord(value) ? { record: value } : { reason: likenessProblem(value) ?? "" };
  }

  likenessRecord(): LikenessRecord {
    const reading = this.readLikeness();
    if ("reason" in reading) throw new UnreadableRecord(LIKENESS_FILE, reading.reason);
    return reading.record;
  }

  /* One record */

  /** Where the record lies. An episode or a character whose file somebody renamed is found by its id. */
  protected placeOf(file: string): string {
    const [, folder, id] = NAMED_BY_ID.exec(file) ?? [];
    if (folder === undefined || existsSync(this.p(file))) return file;
    const renamed = this.reader
      .folder(folder)
      .find((one) => "value" in one && isRecord(one.value) && one.value.id === id);
    return renamed?.file ?? file;
  }

  /** One record as a command reads it: its value, null when there is none; one that does not read is an error. */
  record(file: string): Record<string, unknown> | null {
    const reading = readRecord(this.p(this.placeOf(file)));
    if (!reading) return null;
    if ("reason" in reading) throw new UnreadableRecord(file, reading.reason);
    if (!isRecord(reading.value)) throw new UnreadableRecord(file, "not a Mivo record");
    return reading.value;
  }

  production(id: string): Production | null {
    return this.readOrNull<Production>(productionFile(this.safeId(id)));
  }

  generation(id: string): Take | null {
    return this.readOrNull<Take>(generationFile(this.safeId(id)));
  }

  hasGeneration(id: string): boolean {
    return existsSync(this.p(generationFile(this.safeId(id))));
  }

  private readOrNull<T>(file: string): T | null {
    const value = readJson(this.p(this.placeOf(file)));
    return isRecord(value) && passes<T>(anyRecord, value) ? value : null;
  }

  /* Drafts */

  protected draftFolders(): string[] {
    const folder = this.p("productions");
    const isFolder = statSync(folder, { throwIfNoEntry: false })?.isDirectory();
    const entries = isFolder ? readdirSync(folder, { withFileTypes: true }) : [];
    const productions = entries
      .filter((entry) => entry.isDirectory() && isRecordId(entry.name))
      .map(({ name }) => `productions/${name}/drafts`);
    return ["drafts", ...productions];
  }

  private readDrafts(): Records<Draft> {
    const reading = this.draftFolders().flatMap((folder) => this.reader.folder(folder));
    return readAll<Draft>(reading, "draft", draftProblem);
  }

  /** Every draft, landed ones too. */
  drafts(): Draft[] {
    return this.readDrafts().records;
  }

  draft(runId: string): Draft | null {
    return this.findDraft(runId)?.draft ?? null;
  }

  /** The draft, and the file that holds it: somebody may have moved it. */
  findDraft(runId: string): { file: string; draft: Draft } | null {
    const name = `${this.safeId(runId)}.json`;
    for (const folder of this.draftFolders()) {
      const file = `${folder}/${name}`;
      const draft = readJson(this.p(file));
      if (isRecord(draft) && draft.id === runId && passes<Draft>(draftProblem, draft)) {
        return { file, draft };
      }
    }
    return null;
  }

  /* Media */

  hashMedia(path: string): string | null {
    const file = inside(this.root, path);
    return file && this.digest(file);
  }

  hasMedia(path: string): boolean {
    try {
      const file = inside(this.root, path);
      return file !== null && statSync(file).isFile();
    } catch {
      return false;
    }
  }

  /** The content of a picture that the creator answers for. */
  pictureHash(path: string): string {
    const isPicture = IMAGE_EXT.includes(extname(path).toLowerCase());
    const digest = isPicture && this.hasMedia(path) ? this.hashMedia(path) : null;
    if (digest === null) throw new LikenessRefused("not_a_picture", path);
    return digest;
  }

  readMedia(path: string): { data: Uint8Array; mediaType: string } {
    // Looked at before it is read: a pipe would wait for its writer.
    if (!this.hasMedia(path)) throw new Error(`Missing media: ${path}`);
    return { mediaType: referenceType(path), data: readFileSync(this.p(path)) };
  }
}
