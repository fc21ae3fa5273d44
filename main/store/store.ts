import { existsSync, mkdirSync } from "node:fs";
import { dirname, join } from "node:path";
import type { LikenessRecord } from "../../shared/folder.ts";
import type {
  Channel,
  Character,
  Draft,
  JournalEntry,
  Production,
  ProjectFile,
  Take,
} from "../../shared/records.ts";
import type { RecordPatch } from "./commands/command.ts";
import { type CommitOptions, commitPatch } from "./commits.ts";
import { appendLines, JOURNAL_FILE } from "./journal.ts";
import {
  type ConsentGiven,
  LIKENESS_FILE,
  LikenessRefused,
  withAnswer,
  withConsent,
} from "./likeness.ts";
import { holds, keepMedia } from "./media.ts";
import {
  characterFile,
  draftFile,
  FORMER_PROJECT_FILE,
  generationFile,
  isProject,
  PENDING_DIR,
  PROJECT_FILE,
  productionFile,
  projectFile,
} from "./paths.ts";
import { migrateProjectFile } from "./projectFile.ts";
import { ProjectFolder } from "./projectFolder.ts";
import {
  newId,
  now,
  recordText,
  removeAbandoned,
  removeFile,
  renameFile,
  replaceFile,
  syncFolder,
  syncFolderLater,
  writeJsonRecord,
  writeWhole,
} from "./recordFiles.ts";
import { hasRoom } from "./room.ts";
import { withinFolder } from "./within.ts";

/** What the creator sets on a take. The runner's writes never touch it. */
const CREATOR_FIELDS = [
  "verdict",
  "verdictAt",
  "starred",
  "caption",
  "links",
  "looseShot",
  "settled",
  "settledBy",
  "settledAt",
] as const;
export type CreatorFields = { [K in (typeof CREATOR_FIELDS)[number]]?: Take[K] | undefined };

/** What main keeps on a take beside its life. */
const MAIN_FIELDS = ["acquiredFor", "importedFrom"] as const;
const KEPT_FIELDS = [...CREATOR_FIELDS, ...MAIN_FIELDS];

/** A take as its runner holds it, with what the creator and main set on its record meanwhile. */
export const withKept = (take: Take, onDisk: Readonly<Record<string, unknown>> | Take): Take => ({
  ...take,
  ...Object.fromEntries(KEPT_FIELDS.map((field) => [field, onDisk[field]])),
});

const README =
  "A Mivo project: readable JSON records and media. Open this folder in Mivo, or read the records directly.";

/** The one way in which the main process writes a project folder. Every call runs to its end. */
export class ProjectStore extends ProjectFolder {
  /** Told every record that is written; the project file always by its present name. */
  onWrite: ((file: string) => void) | undefined;

  /** Makes the folder a project. In place, nothing of the creator's that is already there is written over. */
  static create(
    root: string,
    channel: Channel,
    { budgetUsd, inPlace = false }: { budgetUsd?: number; inPlace?: boolean } = {},
  ): ProjectStore {
    mkdirSync(root, { recursive: true });
    if (isProject(root)) throw new Error("already_a_project");
    const file: ProjectFile = { schema: 1, id: newId("prj"), createdAt: now(), channel };
    const keeps = (name: string): boolean => inPlace && existsSync(join(root, name));
    writeJsonRecord(
      join(root, PROJECT_FILE),
      budgetUsd === undefined ? file : { ...file, budgetUsd },
    );
    if (!keeps("bible.json")) writeJsonRecord(join(root, "bible.json"), { entries: [] });
    for (const folder of ["characters", "productions", "generations", "media"]) {
      mkdirSync(join(root, folder), { recursive: true });
    }
    if (!keeps("README.md")) {
      writeWhole(join(root, "README.md"), `# ${channel.name}\n\n${README}\n`);
    }
    return new ProjectStore(root);
  }

  /* Records */

  private wrote(file: string): void {
    this.onWrite?.(file === FORMER_PROJECT_FILE ? PROJECT_FILE : file);
  }

  /** A folder that was renamed or removed meanwhile is not made anew for a record. */
  private requireFolder(): void {
    if (!this.isInPlace()) throw new Error(`the show’s folder is no longer at ${this.root}`);
  }

  /** Asked before anything is written, moved or removed: a show may come from anybody, and a link lead to another. */
  private requireInside(file: string): void {
    if (!withinFolder(this.root, file)) throw new Error(`not a record of the folder: ${file}`);
  }

  private put(file: string, value: object, write = writeWhole): void {
    this.requireFolder();
    this.requireInside(file);
    this.restoreName(file);
    write(this.p(file), recordText(value));
    this.wrote(file);
  }

  private restoreName(file: string): void {
    const place = this.placeOf(file);
    if (place !== file) renameFile(this.p(place), this.p(file));
  }

  private remove(file: string): void {
    this.requireInside(file);
    removeFile(this.p(file));
    this.wrote(file);
  }

  /** The name by which the folder keeps its project file now. */
  private projectFileName(): string {
    return projectFile(this.root) === this.p(PROJECT_FILE) ? PROJECT_FILE : FORMER_PROJECT_FILE;
  }

  /** Removes what earlier desks were writing as they were killed: beside each record of a change, and each output. */
  tidy(): void {
    const others = [PENDING_DIR, "characters", "generations", "media/lab", "productions"];
    // The show may come from anybody, and a link in it lead to what is no desk's.
    const own = [...others, ...this.draftFolders()].filter((one) => withinFolder(this.root, one));
    for (const folder of ["", ...own]) {
      removeAbandoned(this.p(folder)).catch(() => {
        // There is none, or the next opening of the folder removes it.
      });
    }
  }

  commit(patch: RecordPatch, options: CommitOptions): string | null {
    for (const { file } of patch.changes) this.requireInside(file);
    if (patch.changes.some(({ file }) => file === PROJECT_FILE)) migrateProjectFile(this.root);
    for (const { file } of patch.changes) this.restoreName(file);
    const kept = this.projectFileName();
    return commitPatch(this.root, patch, {
      ...options,
      target: (file) => (file === PROJECT_FILE ? kept : file),
      onWrite: (file) => this.wrote(file),
    });
  }

  saveFile(fields: Partial<ProjectFile>): void {
    migrateProjectFile(this.root);
    this.put(this.projectFileName(), { ...this.file(), ...fields });
  }

  saveCharacter(character: Character): void {
    this.put(characterFile(this.safeId(character.id)), { ...character, updatedAt: now() });
  }

  saveProduction(production: Production): void {
    this.put(productionFile(this.safeId(production.id)), { ...production, updatedAt: now() });
  }

  private safeDraftFile(draft: Draft): string {
    this.safeId(draft.id);
    if (draft.productionId !== undefined) this.safeId(draft.productionId);
    return draftFile(draft);
  }

  saveDraft(draft: Draft): void {
    this.put(this.safeDraftFile(draft), draft);
  }

  removeDraft(draft: Draft): void {
    this.remove(this.safeDraftFile(draft));
  }

  appendJournal(...entries: JournalEntry[]): void {
    this.requireFolder();
    appendLines(
      this.p(JOURNAL_FILE),
      entries.map((entry) => JSON.stringify(entry)),
    );
    this.wrote(JOURNAL_FILE);
  }

  /**
   * Writes a take as its runner holds it. What the creator and main set on the record meanwhile stays as it is on
   * disk; with `keepOthers`, so do the fields that this desk does not know. A new take stays for certain only after
   * `newTakesStay`, which a batch shares.
   */
  saveGeneration(take: Take, { keepOthers = false }: { keepOthers?: boolean } = {}): void {
    const file = generationFile(this.safeId(take.id));
    const onDisk = this.record(file);
    if (onDisk === null) {
      this.put(file, take, replaceFile);
      return;
    }
    this.put(file, { ...(keepOthers && onDisk), ...withKept(take, onDisk) });
  }

  /** Resolves once no power cut can take back the new takes: none is sent before. */
  newTakesStay(): Promise<void> {
    return syncFolderLater(this.p("generations"));
  }

  /** The creator's write to a take: a field named without a value is removed. */
  updateGenerationMeta(id: string, fields: CreatorFields): Take | null {
    const file = generationFile(this.safeId(id));
    const onDisk = this.record(file);
    if (onDisk === null) return null;
    const creators: readonly string[] = CREATOR_FIELDS;
    const set = Object.entries(fields).filter(([field]) => creators.includes(field));
    this.put(file, { ...onDisk, ...Object.fromEntries(set) });
    return this.generation(id);
  }

  /* The likeness register */

  declareLikeness(paths: readonly string[], realPerson: boolean, at = now()): void {
    this.changeLikeness((register) =>
      paths.reduce(
        (record, file) => withAnswer(record, this.pictureHash(file), { realPerson, file, at }),
        register,
      ),
    );
  }

  recordConsent(path: string, consent: ConsentGiven | null, at = now()): void {
    this.changeLikeness((register) => {
      const picture = this.pictureHash(path);
      if (consent?.evidence && !this.hasMedia(consent.evidence)) {
        throw new LikenessRefused("no_evidence", consent.evidence);
      }
      return withConsent(register, picture, path, consent, at);
    });
  }

  private changeLikeness(change: (register: LikenessRecord) => LikenessRecord): void {
    const register = this.likenessRecord();
    const changed = change(register);
    if (changed !== register) this.put(LIKENESS_FILE, changed);
  }

  /* Media */

  /** Over any file of that name, which stays as it was until the new one is there whole. */
  writeMedia(folder: string, name: string, bytes: Uint8Array): string {
    const path = `media/${folder}/${name}`;
    const file = this.p(path);
    // On a full disk there is no second place for what is there already.
    if (!holds(file, bytes)) replaceFile(file, bytes);
    syncFolder(dirname(file));
    return path;
  }

  hasRoom(folder: string, bytes: number): boolean {
    return hasRoom(this.p("media", folder), bytes);
  }

  keepMedia(bytes: Uint8Array, name: string, extension: string, folder: string): string | null {
    this.requireFolder();
    return keepMedia(this.root, bytes, name, extension, folder);
  }
}
