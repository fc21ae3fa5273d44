import type { FrameRole, MediaModel } from "../../shared/catalog/types.ts";
import type { ProviderId, TakeKind, TakeRemote } from "../../shared/records.ts";

/** What the take runner asks of a provider, whatever its wire protocol. */

export interface Media {
  data: Uint8Array;
  mediaType: string;
}

export interface Frame extends Media {
  role: FrameRole;
}

/** The creator's key and where the service answers on this desk. */
export interface ProviderContext {
  key: string;
  base: string;
}

/* Asks. `model` is the catalog's entry: an adapter sends its `id` where the provider needs one. */

export interface PictureAsk {
  model: MediaModel;
  prompt: string;
  ratio: string;
  resolution: string;
  references: Media[];
}

export interface ClipAsk {
  model: MediaModel;
  prompt: string;
  durationSec: number;
  resolution: string;
  ratio: string;
  audio: boolean;
  frames: Frame[];
  references: Media[];
  /** Verified portraits that stand in for a real person's photos. */
  assetIds: string[];
  /** The recording that the clip performs. */
  drivingAudio?: Media | undefined;
}

export interface SpeechAsk {
  model: MediaModel;
  text: string;
  voiceId?: string | undefined;
  voiceName?: string | undefined;
}

interface RevoiceAsk {
  /** A voice's name or its id. */
  voice: string;
  audio: Media;
}

export interface MusicAsk {
  model: MediaModel;
  prompt: string;
}

/* Answers. `costUsd` is only ever what the provider reported. */

export interface Made {
  data: Uint8Array;
  costUsd?: number | undefined;
}

export interface RemoteJob {
  id: string;
  /** Where to ask about the job, when the provider gave an address. */
  poll?: string;
}

export type JobState =
  /** `assumed`: the service told nothing of the job, not even that it has it. */
  | { state: "running"; phase: string; assumed?: true }
  | { state: "ready"; costUsd?: number | undefined; fetch: () => Promise<Uint8Array> };

/** An adapter without an operation can't make that kind of take. */
export interface MediaAdapter {
  id: ProviderId;
  pollEveryMs: number;
  /** How many requests of one account the service takes together, where that is few. */
  sendsAtOnce?: number;
  /** Whether the provider bills a request that it refuses. */
  refusals: "not-billed" | "may-be-billed";
  /** Films real people from verified portrait assets. */
  portraits?: true;
  /** Takes the desk's own id for a task, so that a lost answer can be asked about. */
  intents?: true;
  picture?: (ctx: ProviderContext, ask: PictureAsk, intentId?: string) => Promise<Made>;
  clip?: {
    submit: (ctx: ProviderContext, ask: ClipAsk, intentId?: string) => Promise<RemoteJob>;
    /** Also asked about a picture whose answer was lost, where the provider takes `intents`. */
    poll: (ctx: ProviderContext, remote: TakeRemote, kind: TakeKind) => Promise<JobState>;
  };
  speech?: (ctx: ProviderContext, ask: SpeechAsk) => Promise<Made>;
  revoice?: (ctx: ProviderContext, ask: RevoiceAsk) => Promise<Made>;
  music?: (ctx: ProviderContext, ask: MusicAsk) => Promise<Made>;
}
