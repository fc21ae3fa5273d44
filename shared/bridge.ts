/**
 * Everything that passes between the window and the main process, one line a channel. A line names
 * the types that travel on it, and main, the bridge script and the window all take theirs from here.
 */

import type { Catalog } from "./catalog/types.ts";
import type { ProviderInfo, SignInEnd } from "./connections.ts";
import type { MonthMessage, StatsChoice, StatsMode, StatsView } from "./counts.ts";
import type {
  AdjustedCrew,
  CreateCrewAsk,
  DeclineCrewAsk,
  EditCrewAsk,
  ImportedCrews,
  OwnCrewRead,
  OwnCrewResult,
  RemoveCrewAsk,
  RenameCrewAsk,
  SaveCrewAsk,
  UpdateCrewAsk,
} from "./crews/ownAsks.ts";
import type { OwnCrewEntry } from "./crews/ownFile.ts";
import type { ExportChoices, ExportedEpisode } from "./cut/exportFiles.ts";
import type { CutForm, RenderedMovie, RenderProgress } from "./cut/movieFile.ts";
import type { FeedbackAnswer, FeedbackDraft, FeedbackNote, FeedbackState } from "./feedback.ts";
import type { FolderState, OpenAnswer, ProjectView } from "./folder.ts";
import type { HandlerResult, LandedRun } from "./handlerResult.ts";
import type { ApplyAnswer, IntentEnvelope, WindowIntent } from "./intents.ts";
import type { ProviderId, Take } from "./records.ts";
import type { SampleShow } from "./show/sampleShow.ts";
import type { CreateShowInput } from "./show/startShow.ts";
import type { TakeRequest } from "./takeRequest.ts";
import type { InstallAnswer, UpdateState } from "./updates.ts";
import type { VideoTiming } from "./videoTiming.ts";
import type { RereadAsk, WriteAsk, WriterQuote, WritingQuote } from "./writer/asks.ts";
import type { AgentEvent, LandedUndo } from "./writer/events.ts";

export type Language = "en" | "fr";
export type LanguagePreference = Language | "system";

export interface AppInfo {
  version: string;
  name: "Mivo";
  platform: "darwin" | "linux";
  language: Language;
  languagePreference: LanguagePreference;
  hideAccount: boolean;
  previews: boolean;
  vaultAvailable: boolean;
  dataDir: string;
  home: string;
  mode: "smoke" | "packaged";
  /** Services stand in for the providers': nothing is made by a real model, and nothing is paid. */
  standIn?: true;
  testCrewUpdate?: true;
}

export interface BootSnapshot {
  language: Language;
  project: ProjectView | null;
  /** Of its rewrites that stand as they landed: an earlier page may never have heard of them. */
  undos: LandedUndo[];
  providers: ProviderInfo[];
  info: AppInfo;
  /** Null until it is read for the first time. */
  catalog: Catalog | null;
  /** What earlier windows kept with `keepWords`, by its name. */
  words: Record<string, string>;
}

/** A folder that was opened lately. */
export interface RecentFolder {
  root: string;
  name: string;
  tagline: string;
  openedAt: string;
}

/** One request of a batch: sent, or refused by itself in the creator's words. */
export type BatchSlot = { modelKey: string } & ({ take: Take } | { refused: string });

/** The creator's own picture as a shot's, or as the one on which its clip ends. */
export interface OwnPictureAsk {
  productionId: string;
  shotId: string;
  use: "picture" | "last";
}

/** The folder with the creator's own music in its episode, and what takes it back. */
export type ImportedMusic = FolderState & { inverse: WindowIntent | null };

/** Where a menu item or a notification asks the window to go. */
export type MenuCommand = "go:connections" | "go:feedback" | "go:feedback-notes";

export type Call = (...args: never[]) => unknown;

// A channel is its name. What travels on it is known to the compiler alone.
declare const CALL: unique symbol;
declare const PAYLOAD: unique symbol;
declare const SNAPSHOT: unique symbol;
export type InvokeChannel<C extends Call = Call> = string & { readonly [CALL]: C };
export type EventChannel<Payload = unknown> = string & { readonly [PAYLOAD]: Payload };
export type SyncChannel<Snapshot = unknown> = string & { readonly [SNAPSHOT]: Snapshot };

type Name = `pb:${string}`;
const invoke = <C extends Call>(name: Name) => name as Name & InvokeChannel<C>;
const event = <Payload>(name: Name) => name as Name & EventChannel<Payload>;
const sync = <Snapshot>(name: Name) => name as Name & SyncChannel<Snapshot>;

/** Answered at once, while the bridge script loads. */
export const SYNC = {
  boot: sync<BootSnapshot>("pb:boot"),
};

/** The window asks, main answers: `name: invoke<(argument: Type) => Answer>("pb:name")`. */
export const CHANNELS = {
  stats: invoke<() => StatsView>("pb:stats"),
  appInfo: invoke<() => AppInfo>("pb:appInfo"),
  recentProjects: invoke<() => RecentFolder[]>("pb:recent"),
  openProject:
    invoke<(root?: string, wish?: { readOnly?: boolean; dropped?: boolean }) => OpenAnswer>(
      "pb:open",
    ),
  samples: invoke<() => SampleShow[]>("pb:samples"),
  openSample: invoke<(id: string) => ProjectView>("pb:openSample"),
  closeProject: invoke<() => void>("pb:close"),
  apply: invoke<(envelope: IntentEnvelope) => ApplyAnswer>("pb:apply"),
  keepWords: invoke<(name: string, words: string) => void>("pb:keepWords"),
  ownCrews: invoke<() => OwnCrewEntry[]>("pb:ownCrews"),
  adjustCrew:
    invoke<(envelope: IntentEnvelope, as: { name: string }) => AdjustedCrew>("pb:adjustCrew"),
  saveCrew: invoke<(ask: SaveCrewAsk) => OwnCrewResult>("pb:saveCrew"),
  renameOwnCrew: invoke<(ask: RenameCrewAsk) => OwnCrewResult>("pb:renameOwnCrew"),
  removeOwnCrew: invoke<(ask: RemoveCrewAsk) => OwnCrewResult<object>>("pb:removeOwnCrew"),
  editOwnCrew: invoke<(ask: EditCrewAsk) => OwnCrewResult>("pb:editOwnCrew"),
  updateOwnCrew: invoke<(ask: UpdateCrewAsk) => OwnCrewResult>("pb:updateOwnCrew"),
  declineOwnCrew: invoke<(ask: DeclineCrewAsk) => OwnCrewResult>("pb:declineOwnCrew"),
  createOwnCrew: invoke<(ask: CreateCrewAsk) => OwnCrewResult>("pb:createOwnCrew"),
  exportOwnCrew:
    invoke<(crew: OwnCrewRead) => OwnCrewResult<{ saved: boolean }>>("pb:exportOwnCrew"),
  importOwnCrews: invoke<() => ImportedCrews>("pb:importOwnCrews"),
  mediaTiming: invoke<(path: string) => VideoTiming | null>("pb:mediaTiming"),
  reveal: invoke<(path: string) => void>("pb:reveal"),
  exportWork:
    invoke<(ask: { what: "kept" }) => { name: string; written: number; missing: number } | null>(
      "pb:exportWork",
    ),
  providers: invoke<() => ProviderInfo[]>("pb:providers"),
  openCredits: invoke<() => void>("pb:openCredits"),
  openKeysPage: invoke<(id: ProviderId) => void>("pb:openKeysPage"),
  setKey: invoke<(id: ProviderId, key: string) => ProviderInfo>("pb:setKey"),
  removeKey: invoke<(id: ProviderId) => ProviderInfo[]>("pb:removeKey"),
  signInOpenRouter: invoke<() => { ok: true } | { ok: false; error: SignInEnd }>("pb:signIn"),
  cancelSignIn: invoke<() => void>("pb:cancelSignIn"),
  catalog: invoke<(refresh?: boolean) => Catalog>("pb:catalog"),
  generateMany:
    invoke<(requests: TakeRequest[], shown: number[]) => { slots: BatchSlot[] }>("pb:generateMany"),
  setLanguage: invoke<(preference: LanguagePreference) => Language>("pb:setLanguage"),
  updateState: invoke<() => UpdateState>("pb:updateState"),
  checkForUpdates: invoke<() => UpdateState>("pb:checkUpdates"),
  setAutoUpdates: invoke<(on: boolean) => UpdateState>("pb:setAutoUpdates"),
  setHideAccount: invoke<(on: boolean) => boolean>("pb:setHideAccount"),
  setPreviews: invoke<(on: boolean) => boolean>("pb:setPreviews"),
  installUpdate: invoke<() => InstallAnswer>("pb:installUpdate"),
  statsPreview: invoke<() => MonthMessage | null>("pb:statsPreview"),
  statsChoose: invoke<(choice: StatsChoice) => StatsView>("pb:statsChoose"),
  statsMode: invoke<(mode: StatsMode) => StatsView>("pb:statsMode"),
  statsNewId: invoke<() => StatsView>("pb:statsNewId"),
  statsReview: invoke<(id: string, send: boolean) => StatsView>("pb:statsReview"),
  statsBytes: invoke<(id: string) => MonthMessage | null>("pb:statsBytes"),
  feedback: invoke<(refresh?: boolean) => FeedbackState>("pb:feedback"),
  sendFeedback: invoke<(draft: FeedbackDraft) => FeedbackAnswer>("pb:sendFeedback"),
  resendFeedback: invoke<(id: string) => FeedbackAnswer>("pb:resendFeedback"),
  deleteFeedback: invoke<(id: string) => FeedbackAnswer<FeedbackNote | null>>("pb:deleteFeedback"),
  seenFeedback: invoke<(id: string) => FeedbackState>("pb:seenFeedback"),
  toldFeedbackFixed: invoke<(id: string) => FeedbackState>("pb:toldFeedbackFixed"),
  createShow: invoke<(ask: CreateShowInput) => ProjectView>("pb:createShow"),
  quoteWrite: invoke<(ask: WriteAsk, show?: CreateShowInput) => WritingQuote>("pb:quoteWrite"),
  write:
    invoke<(ask: WriteAsk, shownUsd: number, basis: string) => HandlerResult<LandedRun>>(
      "pb:write",
    ),
  quoteWatch: invoke<(productionId: string) => WriterQuote>("pb:quoteWatch"),
  watchEpisode:
    invoke<(productionId: string, shownUsd: number) => HandlerResult<LandedRun>>("pb:watchEpisode"),
  quoteOriginality: invoke<() => WriterQuote>("pb:quoteOriginality"),
  checkOriginality: invoke<(shownUsd: number) => HandlerResult<LandedRun>>("pb:checkOriginality"),
  renderCut: invoke<(productionId: string, which: CutForm) => RenderedMovie>("pb:renderCut"),
  renderCurrent: invoke<(productionId: string, which: CutForm) => boolean>("pb:renderCurrent"),
  exportEpisode:
    invoke<(ask: { productionId: string } & ExportChoices) => ExportedEpisode | null>(
      "pb:exportEpisode",
    ),
  rereadDraft: invoke<(ask: RereadAsk) => HandlerResult<LandedRun>>("pb:rereadDraft"),
  importMusic:
    invoke<(productionId: string, file?: string) => ImportedMusic | null>("pb:importMusic"),
  ownPicture:
    invoke<
      (ask: OwnPictureAsk) => HandlerResult<{ takeId: string; inverse: WindowIntent | null }> | null
    >("pb:ownPicture"),
  measure: invoke<(paths: string[]) => Record<string, number>>("pb:measure"),
};

/** Main tells, the window listens: `onName: event<Payload>("pb:name")`. */
export const EVENTS = {
  onProject: event<ProjectView>("pb:project"),
  onMenu: event<MenuCommand>("pb:menu"),
  onProviders: event<ProviderInfo[]>("pb:providers"),
  onCatalog: event<Catalog>("pb:catalogChanged"),
  onGeneration: event<Take>("pb:generation"),
  onAgent: event<AgentEvent>("pb:agent"),
  onUpdate: event<UpdateState>("pb:update"),
  onStats: event<StatsView>("pb:stats"),
  onCut: event<RenderProgress>("pb:cut"),
  onFeedback: event<FeedbackState>("pb:feedbackNews"),
};

/**
 * The page's own function that main runs before it leaves the open folder: what is being written is saved. It answers
 * false where the creator has to look at something first.
 */
export const FINISH_CHANGES = "finishChanges";

type Invoke<C extends Call> = (...args: Parameters<C>) => Promise<ReturnType<C>>;
type Subscribe<Payload> = (listener: (payload: Payload) => void) => () => void;

/** The window's one object, `mivo`. `DroppedFile` is the page's own `File`. */
export type Bridge<DroppedFile> = {
  readonly [Method in keyof typeof CHANNELS]: Invoke<(typeof CHANNELS)[Method][typeof CALL]>;
} & {
  readonly [Method in keyof typeof EVENTS]: Subscribe<(typeof EVENTS)[Method][typeof PAYLOAD]>;
} & {
  readonly boot: BootSnapshot;
  pathForFile(file: DroppedFile): Promise<string>;
};
