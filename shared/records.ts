/** The records of a project folder, as they lie on disk: one show, its cast, episodes, takes, drafts and journal. */

export type ProviderId =
  | "openrouter"
  | "byteplus"
  | "elevenlabs"
  | "runware"
  | "anthropic"
  | "openai"
  | "apple"
  | "ollama";

export type FormatId = "vertical" | "series" | "film";
export type StyleId = "photoreal" | "anime" | "animation3d" | "stopmotion" | "noir" | "painted";
export type ClipResolution = "720p" | "1080p";
export type MusicPlan = "under" | "spotted";

/* Crews */

export type CrewRole = "text" | "image" | "references" | "video" | "lines" | "wides";

export interface CrewModels {
  text: string;
  image: string;
  references?: string;
  video: string;
  lines?: string;
  wides?: string;
}

export interface CrewStarts {
  targetSec?: number;
  style?: StyleId;
  resolution?: ClipResolution;
  styleNote?: string;
}

export interface CrewOrigin {
  release: { id: string; version: number; hash: string };
  /** The release whose writing the copy kept when it was updated. */
  writing?: { version: number; hash: string };
  /** The newest release the creator set aside. */
  declined?: number;
}

/** A crew as a show, an episode or a file of one's own holds it. Members of newer versions travel along unread. */
export interface Crew {
  id: string;
  name?: string;
  version: number;
  schema?: number;
  models: CrewModels;
  sound: boolean;
  rules: string[];
  starts?: CrewStarts;
  music?: MusicPlan;
  structure?: string;
  camera?: string;
  averageShotSec?: number;
  shotLengths?: string;
  keyLines?: string;
  origin?: CrewOrigin;
}

/* The show */

export interface PlanBeat {
  n: number;
  title: string;
  summary: string;
  hook?: string;
  cliffhanger?: string;
  seconds?: number;
  place?: string;
  time?: string;
  want?: string;
  obstacle?: string;
  turn?: string;
  light?: string;
  ambience?: string;
  music?: string;
}

export interface ShowPlace {
  id: string;
  name: string;
  /** As a character's. */
  formerNames?: string[];
  look: string;
  picture?: string;
}

export interface FilmPlant {
  plant: string;
  payoff: string;
}

export interface FilmDesign {
  pitch?: string;
  openingImage?: string;
  finalImage?: string;
  plants?: FilmPlant[];
}

export interface OriginalityFinding {
  /** The design picture: "look", "portrait:" or "body:" and a character id, or "place:" and a place id. */
  key: string;
  like: string;
  change: string;
}

interface OriginalityRecord {
  at: string;
  of: string;
  findings: OriginalityFinding[];
}

export interface ShowModels {
  text?: string;
  image?: string;
  video?: string;
  voice?: string;
  music?: string;
}

export interface Show {
  format: FormatId;
  title: string;
  logline: string;
  idea: string;
  style: StyleId;
  styleNote?: string;
  language: string;
  targetSec: number;
  seasonSize?: number;
  plan: PlanBeat[];
  places: ShowPlace[];
  resolution: ClipResolution;
  pasted?: boolean;
  crew?: Crew;
  models?: ShowModels;
  storySoFar?: string;
  planAcceptedAt?: string;
  look?: string;
  film?: FilmDesign;
  originality?: OriginalityRecord;
  frame?: "scope" | "full";
}

/* Characters */

export interface CharacterVoice {
  provider: ProviderId;
  voiceId: string;
  name: string;
  model?: string;
  previewUrl?: string;
}

export interface Character {
  id: string;
  name: string;
  /** The names that the creator gave up, the last one first. What was written by then still has them. */
  formerNames?: string[];
  role: string;
  look: string;
  personality: string;
  visualPrompt?: string;
  voice?: CharacterVoice;
  /** Folder paths by slot: the portrait, then the full body; an empty slot is empty text. */
  images: string[];
  status: "proposed" | "approved" | "retired";
  by: "you" | "agent";
  tags: string[];
  realPerson?: boolean;
  /** Verified portrait assets that a provider holds for a real person. */
  assets?: Partial<Record<ProviderId, string[]>>;
  notes?: string;
  createdAt: string;
  updatedAt: string;
}

/* Productions: an episode, or the film */

export type ShotSize = "wide" | "medium" | "close" | "insert";
export type SpokenThrough = "radio" | "phone";

export interface SpokenLine {
  characterId?: string;
  text: string;
  delivery?: string;
  offScreen?: boolean;
  through?: SpokenThrough;
}

export interface ShotSpeed {
  rate: 1.5 | 2 | 3;
  fromSec?: number;
  toSec?: number;
}

export interface ShotEdit {
  inSec?: number;
  outSec?: number;
  holdFrames?: number;
  lineUnderNext?: boolean;
  lineDelaySec?: number;
  flip?: boolean;
  ownSound?: number;
  speed?: ShotSpeed;
}

export interface Shot {
  id: string;
  description: string;
  /** The words of the description once more. */
  prompt: string;
  durationSec: number;
  camera: string;
  /** By their ids, as the place. */
  characters: string[];
  place?: string;
  size?: ShotSize;
  /** What is heard besides the line, in words. */
  sound?: string;
  line?: SpokenLine;
  /** The line is filmed on the speaker's lips. */
  lips?: boolean;
  /** The cut shows the picture, and no clip. */
  still?: boolean;
  /** The chosen picture, by its take's id, as all that are chosen here. */
  picture?: string;
  /** The print of what the picture was made from. */
  pictureOf?: string;
  /** A picture of the creator's own that the clip ends on. */
  lastPicture?: string;
  /** The chosen voice of the line. */
  read?: string;
  /** The print of what the read was made from. */
  readOf?: string;
  /** The chosen clip. */
  selectedTake?: string;
  /** What the creator changed in the cut. */
  edit?: ShotEdit;
  /** The creator's choice for the clip, by its key in the catalog. */
  model?: string;
  /** Stands in the cut where no take is chosen. Mivo itself attaches nothing. */
  attached?: { kind: "image" | "video"; path: string };
  /** All that came for the shot, in their order. */
  takes: string[];
  status: "planned" | "generating" | "review" | "selected";
}

export interface Sequence {
  id: string;
  title: string;
  summary: string;
  shots: Shot[];
  place?: string;
  time?: string;
  seconds?: number;
  want?: string;
  obstacle?: string;
  turn?: string;
  light?: string;
  ambience?: string;
  music?: string;
  axis?: string;
  /** A later part of a planned scene, split off by the creator. */
  split?: boolean;
  /** A sequence with a role is no scene. */
  role?: string;
}

export interface EpisodeSound {
  music?: string;
  dialogue?: number;
  musicLevel?: number;
  clips?: number;
  burnCaptions?: boolean;
}

export interface Brief {
  audience: string;
  centralPoint: string;
  format: string;
  tone: string;
  idea?: string;
  lengthSec: number;
  budgetUsd?: number;
}

export type Mouth = "hidden" | "visible" | "none";

export interface WatchFinding {
  shotId: string;
  clip?: string;
  picture?: string;
  of?: string;
  route: "still" | "lips" | "default";
  n: number;
  mouth: Mouth;
  pictureMouth?: Mouth;
  /** In years: how old the face looks here, and on the portrait. */
  aged?: { name: string; age: number; portrait: number };
  drift: string;
  left?: boolean;
  held?: boolean;
  redraw?: boolean;
}

interface WatchRecord {
  runId: string;
  at: string;
  shots: WatchFinding[];
}

type ProductionStatus =
  "idea" | "scoped" | "direction" | "producing" | "review" | "approved" | "published";

export interface Production {
  id: string;
  status: ProductionStatus;
  scripts: { version: number; text: string; by: "you" | "agent"; createdAt: string }[];
  notes: { id: string; text: string }[];
  createdAt: string;
  episode?: number;
  crew?: Crew;
  title: string;
  logline: string;
  brief: Brief;
  sequences: Sequence[];
  updatedAt: string;
  cut?: string;
  sound?: EpisodeSound;
  watch?: WatchRecord;
  cover?: string;
  follows?: string;
}

/* Takes */

export type TakeKind = "image" | "video" | "voice" | "music";
export type TakeStatus = "submitting" | "running" | "succeeded" | "failed" | "uncertain";
export type ReferenceRole = "reference" | "first_frame" | "last_frame" | "audio";

export type TakeRole =
  | "look"
  | "portrait"
  | "body"
  | "place"
  | "picture"
  | "read"
  | "clip"
  | "lips"
  | "revoice"
  | "music"
  | "last";

export interface TakeParams {
  ratio?: string;
  resolution?: string;
  durationSec?: number;
  audio?: boolean;
  voiceId?: string;
  voiceName?: string;
}

export interface TakePresets {
  camera?: string;
  look?: string;
}

export interface TakeReference {
  path: string;
  role: ReferenceRole;
  characterId?: string;
}

export interface TakeLinks {
  productionId?: string;
  shotId?: string;
  characterId?: string;
  placeId?: string;
  role?: TakeRole;
}

export interface TakeRemote {
  id: string;
  poll?: string;
  origin?: string;
  submittedAt: string;
}

export interface TakeOutput {
  path: string;
  mediaType: string;
}

/** The members that a take sheds on its way are cleared by writing them without a value. */
export interface Take {
  id: string;
  kind: TakeKind;
  origin: "lab" | "own";
  provider?: ProviderId;
  model: string;
  modelLabel: string;
  catalogAt?: string;
  prompt: string;
  presets: TakePresets;
  params: TakeParams;
  references: TakeReference[];
  /** The print of the shot as this was sent. Its words may be others by the time it lands. */
  madeOf?: string;
  status: TakeStatus;
  phase?: string | undefined;
  estimateUsd: number;
  costUsd?: number | undefined;
  costSource?: "provider" | "estimate" | undefined;
  links?: TakeLinks;
  /** The identity given to the request before sending, so that a lost answer can be asked about. */
  intent?: { id: string; at: string; origin?: string };
  remote?: TakeRemote;
  output?: TakeOutput;
  /** The file that came in place of the output, by its path. Earlier records name it in their error alone. */
  cameInstead?: string | undefined;
  /** What the provider said went wrong, in its own words. */
  said?: string | undefined;
  /** What the desk says went wrong, which may quote the provider. */
  error?: string | undefined;
  errorCode?: string | undefined;
  createdAt: string;
  finishedAt?: string;
  verdict?: string;
  verdictAt?: string;
  starred?: boolean;
  caption?: string;
  looseShot?: { id: string; title?: string };
  settled?: "billed" | "not-billed";
  settledBy?: "you";
  settledAt?: string;
  /** The production whose spend the take counts in, before its link. */
  acquiredFor?: string;
  /** A copy brought from another folder: it counts no spend here. */
  importedFrom?: { folderId: string; at: string };
}

/* The writer's runs */

export const TASK_LIST = [
  "show",
  "episode",
  "rewrite",
  "recap",
  "watch",
  "originality",
  "brief",
  "script",
  "breakdown",
  "character",
  "enhance",
  "continuity",
  "ideas",
] as const;
export type TaskName = (typeof TASK_LIST)[number];

export const DRAFT_STATUSES = ["streaming", "landed", "unreadable", "cut", "stopped"] as const;
type DraftStatus = (typeof DRAFT_STATUSES)[number];

/** By which names a writer knows what the creator may call otherwise before the answer lands. */
export interface KnownNames {
  /** The cast and the places, by their ids. */
  names: Record<string, string>;
  /** The episode, as the plan called it, or the film. */
  title?: string;
}

export interface Draft {
  id: string;
  task: TaskName;
  status: DraftStatus;
  text: string;
  by: "agent";
  productionId?: string;
  episode?: number;
  /** The one shot that a rewrite is of. */
  shotId?: string;
  asked?: string;
  /** Drafts of earlier desks lack it. */
  known?: KnownNames;
  /** By sequence, the shots that a rewrite replaces, as the writer read them. Until it has landed. */
  read?: Shot[][];
  crew?: Crew;
  provider: ProviderId;
  model: string;
  json: boolean;
  costUsd?: number;
  cappedAtMax?: true;
  refusedBy?: string;
  startedAt: string;
  updatedAt: string;
  finishedAt?: string;
  /** `undone` once the creator took back what it had landed. */
  settled?: { as: "kept"; at: string; undone?: true };
}

export interface TokenCounts {
  input: number;
  output: number;
  reasoning?: number;
}

export interface JournalEntry {
  runId?: string;
  at: string;
  provider: ProviderId;
  model: string;
  modelLabel?: string;
  task: string;
  estimateUsd: number;
  costUsd?: number;
  tokens?: TokenCounts;
  reservation?: boolean;
  productionId?: string;
  episode?: number;
}

/* The folder */

export interface Channel {
  name: string;
  tagline: string;
  audience: string;
  promise: string;
  voice: string;
  destinations: unknown[];
}

export interface ProjectFile {
  schema: 1;
  id: string;
  createdAt: string;
  channel: Channel;
  budgetUsd?: number;
  show?: Show;
  sample?: true;
  sampleVersion?: number;
  /** The lowest desk version that may write the folder. */
  requires?: string;
  defaults?: { text?: string };
}
