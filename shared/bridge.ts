/**
 * Everything that passes between the window and the main process, one line a channel. A line names
 * the types that travel on it, and main, the bridge script and the window all take theirs from here:
 * whoever serves a channel that still carries `unknown` types it on its line.
 */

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
  testCrewUpdate?: true;
}

export interface BootSnapshot {
  language: Language;
  project: unknown;
  providers: unknown;
  info: AppInfo;
  catalog: unknown;
}

/** Where a menu item or a notification asks the window to go. */
export type MenuCommand = "go:connections" | "go:feedback" | "go:feedback-notes";

export type Call = (...args: never[]) => unknown;
type UntypedCall = (...args: unknown[]) => unknown;

// A channel is its name. What travels on it is known to the compiler alone.
declare const CALL: unique symbol;
declare const PAYLOAD: unique symbol;
declare const SNAPSHOT: unique symbol;
export type InvokeChannel<C extends Call = Call> = string & { readonly [CALL]: C };
export type EventChannel<Payload = unknown> = string & { readonly [PAYLOAD]: Payload };
export type SyncChannel<Snapshot = unknown> = string & { readonly [SNAPSHOT]: Snapshot };

type Name = `pb:${string}`;
const invoke = <C extends Call = UntypedCall>(name: Name) => name as Name & InvokeChannel<C>;
const event = <Payload = unknown>(name: Name) => name as Name & EventChannel<Payload>;
const sync = <Snapshot>(name: Name) => name as Name & SyncChannel<Snapshot>;

/** Answered at once, while the bridge script loads. */
export const SYNC = {
  boot: sync<BootSnapshot>("pb:boot"),
};

/** The window asks, main answers: `name: invoke<(argument: Type) => Answer>("pb:name")`. */
export const CHANNELS = {
  stats: invoke("pb:stats"),
  appInfo: invoke<() => AppInfo>("pb:appInfo"),
  recentProjects: invoke("pb:recent"),
  openProject: invoke("pb:open"),
  samples: invoke("pb:samples"),
  openSample: invoke("pb:openSample"),
  closeProject: invoke("pb:close"),
  apply: invoke("pb:apply"),
  ownCrews: invoke("pb:ownCrews"),
  adjustCrew: invoke("pb:adjustCrew"),
  saveCrew: invoke("pb:saveCrew"),
  renameOwnCrew: invoke("pb:renameOwnCrew"),
  removeOwnCrew: invoke("pb:removeOwnCrew"),
  editOwnCrew: invoke("pb:editOwnCrew"),
  updateOwnCrew: invoke("pb:updateOwnCrew"),
  declineOwnCrew: invoke("pb:declineOwnCrew"),
  createOwnCrew: invoke("pb:createOwnCrew"),
  exportOwnCrew: invoke("pb:exportOwnCrew"),
  importOwnCrews: invoke("pb:importOwnCrews"),
  mediaTiming: invoke("pb:mediaTiming"),
  reveal: invoke("pb:reveal"),
  exportWork: invoke("pb:exportWork"),
  providers: invoke("pb:providers"),
  openCredits: invoke("pb:openCredits"),
  openKeysPage: invoke("pb:openKeysPage"),
  setKey: invoke("pb:setKey"),
  removeKey: invoke("pb:removeKey"),
  signInOpenRouter: invoke("pb:signIn"),
  cancelSignIn: invoke("pb:cancelSignIn"),
  catalog: invoke("pb:catalog"),
  generateMany: invoke("pb:generateMany"),
  setLanguage: invoke("pb:setLanguage"),
  updateState: invoke("pb:updateState"),
  checkForUpdates: invoke("pb:checkUpdates"),
  setAutoUpdates: invoke("pb:setAutoUpdates"),
  setHideAccount: invoke("pb:setHideAccount"),
  setPreviews: invoke("pb:setPreviews"),
  installUpdate: invoke("pb:installUpdate"),
  statsPreview: invoke("pb:statsPreview"),
  statsChoose: invoke("pb:statsChoose"),
  statsMode: invoke("pb:statsMode"),
  statsNewId: invoke("pb:statsNewId"),
  statsReview: invoke("pb:statsReview"),
  statsBytes: invoke("pb:statsBytes"),
  feedback: invoke("pb:feedback"),
  sendFeedback: invoke("pb:sendFeedback"),
  resendFeedback: invoke("pb:resendFeedback"),
  deleteFeedback: invoke("pb:deleteFeedback"),
  seenFeedback: invoke("pb:seenFeedback"),
  toldFeedbackFixed: invoke("pb:toldFeedbackFixed"),
  createShow: invoke("pb:createShow"),
  quoteWrite: invoke("pb:quoteWrite"),
  write: invoke("pb:write"),
  quoteWatch: invoke("pb:quoteWatch"),
  watchEpisode: invoke("pb:watchEpisode"),
  quoteOriginality: invoke("pb:quoteOriginality"),
  checkOriginality: invoke("pb:checkOriginality"),
  renderCut: invoke("pb:renderCut"),
  renderCurrent: invoke("pb:renderCurrent"),
  exportEpisode: invoke("pb:exportEpisode"),
  rereadDraft: invoke("pb:rereadDraft"),
  importMusic: invoke("pb:importMusic"),
  ownPicture: invoke("pb:ownPicture"),
  measure: invoke("pb:measure"),
};

/** Main tells, the window listens: `onName: event<Payload>("pb:name")`. */
export const EVENTS = {
  onProject: event("pb:project"),
  onMenu: event<MenuCommand>("pb:menu"),
  onProviders: event("pb:providers"),
  onCatalog: event("pb:catalogChanged"),
  onGeneration: event("pb:generation"),
  onAgent: event("pb:agent"),
  onUpdate: event("pb:update"),
  onStats: event("pb:stats"),
  onCut: event("pb:cut"),
  onFeedback: event("pb:feedbackNews"),
};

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
