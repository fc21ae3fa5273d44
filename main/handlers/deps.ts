import type { Catalog } from "../../shared/catalog/types.ts";
import type { CrewReleases } from "../../shared/crews/crews.ts";
import type { RenderProgress } from "../../shared/cut/movieFile.ts";
import type { ProjectView } from "../../shared/folder.ts";
import type { LandedRun } from "../../shared/handlerResult.ts";
import type { WindowIntent } from "../../shared/intents.ts";
import type { Crew, Draft, FormatId } from "../../shared/records.ts";
import type { CreateShowInput } from "../../shared/show/startShow.ts";
import type { AgentTask } from "../../shared/task.ts";
import type { PreparedCheck } from "../agent/types.ts";
import type { CrewLibrary } from "../crews/library.ts";
import type { CutRenderer } from "../cut/client.ts";
import type { InHiddenFolder } from "../exports/hiddenFolder.ts";
import type { Pictures } from "../shell/types.ts";
import type { Applier } from "../store/applier.ts";
import type { FolderLocks } from "../store/locks.ts";
import type { ProjectStore } from "../store/store.ts";

/** What the writer asks for on top of a task, when it is priced or run. */
export interface RunAsk {
  task: AgentTask;
  modelKey: string;
  prepared?: PreparedCheck | undefined;
}

/** What the presses of a show rest on. */
export interface ShowHandlerDeps {
  /* The folder */
  /** Of the open folder; fails, in the creator's words, where none is open, or where it is no longer in its place. */
  store(): ProjectStore;
  /** The folder in which new shows are made. */
  home: string;
  /** Opens a folder to write it; fails, in the creator's words, when another desk holds it. */
  open(root: string): ProjectView;
  /** Whether a show's writing streams into the folder now. */
  writing(root: string): boolean;
  applier: Applier;
  /** The revision of the last write. */
  rev(): number;
  /** Tells the window of the open folder. */
  push(): void;
  /** A job keeps the folder locked for this desk until it ends. */
  hold: FolderLocks["hold"];
  unhold: FolderLocks["unhold"];

  /* The writer */
  /** Whether OpenRouter can be asked. */
  connected(): boolean;
  /** The most that a run can cost; null without a price. `form` is a show that has no folder yet. */
  quote(
    ask: RunAsk,
    form?: { show: CreateShowInput; own?: Crew | undefined },
  ): Promise<number | null>;
  quoteWriting(task: AgentTask): Promise<{ usd: number | null; model: string; basis: string }>;
  modelLabel(key: string): string;
  /** Whether the model is no longer listed, or not at the moment. */
  isGone(key: string): boolean;
  /** Answers once the run has landed; fails in the creator's words, or with `UnreadableShow`. */
  run(ask: RunAsk & { usd: number; basis?: string | undefined }): Promise<LandedRun>;
  landKept(store: ProjectStore, draft: Draft, task: AgentTask): WindowIntent | null;
  version: string;

  /* The cut */
  /** Where files lie that are needed only on the way. */
  temp: string;
  inHiddenFolder: InHiddenFolder;
  cut: CutRenderer;
  emit(progress: RenderProgress): void;
  /** A JPEG for the model that watches. Fails, in the creator's words, when the picture doesn't read. */
  watchImage(file: string): Promise<Uint8Array>;
  decodePicture: Pictures["decodeIsolated"];

  /* Main's dialogs: null when the creator cancels */
  pickExport(name: string, format: FormatId): Promise<string | null>;
  pickMusic(): Promise<string | null>;
  pickPicture(use: "picture" | "last"): Promise<string | null>;
  pickCrewExport(name: string): Promise<string | null>;
  pickCrewImports(): Promise<readonly string[] | null>;

  /* Crews */
  crews: CrewLibrary;
  releases: CrewReleases;
  catalog(): Catalog;
}
