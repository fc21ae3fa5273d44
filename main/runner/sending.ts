/*
 * Turns one take into one request to the provider of its model. The sender first settles the key
 * and the address, then picks a send by the model's kind. That send checks that the adapter can do
 * the work, gathers words, parameters and references, and calls the adapter last, so whatever is
 * missing here is thrown before the adapter runs. A clip comes back as a job still to be followed,
 * a voice as its bytes alone.
 */
import { clipParams, pictureParams } from "../../shared/catalog/params.ts";
import { providerName } from "../../shared/catalog/providers.ts";
import type { MediaModel } from "../../shared/catalog/types.ts";
import type { ProviderId, Take, TakeKind } from "../../shared/records.ts";
import type { TakeRequest } from "../../shared/takeRequest.ts";
import { composePrompt } from "../providers/composePrompt.ts";
import type {
  Frame,
  Made,
  Media,
  MediaAdapter,
  ProviderContext,
  RemoteJob,
} from "../providers/contracts.ts";
import { BeforeSend } from "../providers/failures.ts";
import { baseOf, type Endpoints } from "../providers/hosts.ts";
import { reasonOf } from "../store/recordFiles.ts";
import type { ProjectStore } from "../store/store.ts";
import { picturesToSend, readReference, type SentPicture } from "./pictures.ts";

/** Reads what a request needs, right before it goes, and sends it to its provider. */

export interface SendingDeps {
  adapters: ReadonlyMap<ProviderId, MediaAdapter>;
  endpoints: Endpoints;
  keyOf(provider: ProviderId): string | null;
  /** The sound of a clip in a folder. */
  audioOf?: ((root: string, path: string) => Promise<Media>) | undefined;
}

/**
 * The sends read parameters and the intent's id from the take, but words, presets, links and
 * references from the request.
 */
export interface Outgoing {
  store: ProjectStore;
  take: Take;
  model: MediaModel;
  request: TakeRequest;
}

/** An output, or the job that makes one and where it was sent. */
export type Sent = Made | { job: RemoteJob; base: string };

type Send = (outgoing: Outgoing, adapter: MediaAdapter, ctx: ProviderContext) => Promise<Sent>;

/**
 * With the names "Ann" and "Bo" the composed words are followed by a blank line and "Reference
 * images: Ann; Bo." with the wish to keep their looks. Without names nothing is added.
 */
function promptOf({ prompt, presets }: TakeRequest, names: readonly string[]): string {
  const composed = composePrompt(prompt, presets.camera, presets.look);
  return names.length === 0
    ? composed
    : `${composed}\n\nReference images: ${names.join("; ")}. Keep each one's face, build and wardrobe.`;
}

/**
 * An empty array drops a picture: of one first frame and one plain reference a single frame is
 * left, and sendClip passes the reference on its own.
 */
const framesOf = (pictures: readonly SentPicture[]): Frame[] =>
  pictures.flatMap(({ role, ...media }) =>
    role === "first_frame" || role === "last_frame" ? { ...media, role } : [],
  );

const notMade = ({ provider }: MediaModel): Error =>
  new Error(`${providerName(provider)} does not make this in this Mivo; nothing was sent.`);

const sendPicture: Send = async ({ store, take, model, request }, adapter, ctx) => {
  if (!adapter.picture) throw notMade(model);
  const { pictures, names } = picturesToSend(store, model, adapter, request.references);
  const ask = {
    model,
    prompt: promptOf(request, names),
    ...pictureParams(model, take.params),
    references: pictures,
  };
  return adapter.picture(ctx, ask, take.intent?.id);
};

const sendClip: Send = async ({ store, take, model, request }, adapter, ctx) => {
  if (!adapter.clip) throw notMade(model);
  const { references } = request;
  const { pictures, names, assetIds } = picturesToSend(store, model, adapter, references);
  // The first audio reference drives the clip. Without one `drivingAudio` stays undefined and no
  // file is read.
  const recording = references.find(({ role }) => role === "audio");
  const ask = {
    model,
    prompt: promptOf(request, names),
    ...clipParams(model, take.params),
    frames: framesOf(pictures),
    references: pictures.filter(({ role }) => role === "reference"),
    assetIds,
    drivingAudio: recording && readReference(store, recording.path),
  };
  // A job can only be asked after where it was submitted, so the address of this very context goes
  // along with it.
  return { job: await adapter.clip.submit(ctx, ask, take.intent?.id), base: ctx.base };
};

/**
 * The words go as they were written: presets, references, parameters and the intent's id play no
 * part here.
 */
const sendMusic: Send = async ({ model, request }, adapter, ctx) => {
  if (!adapter.music) throw notMade(model);
  return adapter.music(ctx, { model, prompt: request.prompt });
};

export function createSender(deps: SendingDeps): (outgoing: Outgoing) => Promise<Sent> {
  const { adapters, endpoints, keyOf, audioOf } = deps;

  // An empty key counts as none, and a missing key is told before a missing address.
  function contextOf(provider: ProviderId): ProviderContext {
    const key = keyOf(provider);
    const base = baseOf(provider, endpoints);
    const name = providerName(provider);
    if (!key) throw new BeforeSend("not_connected", `${name} is not connected.`);
    if (!base) throw new BeforeSend("not_connected", `${name} has no address on this desk.`);
    return { key, base };
  }

  async function clipSound(root: string, path: string): Promise<Media> {
    try {
      // Thrown inside the `try`, so that it leaves as the same "unreadable_reference" as a read
      // that fails.
      if (!audioOf) throw new Error("This desk cannot read a clip's sound.");
      return await audioOf(root, path);
    } catch (cause) {
      throw new BeforeSend("unreadable_reference", reasonOf(cause), { cause });
    }
  }

  /** A voice costs its price: what its service reports is not taken. */
  const sendVoice: Send = async ({ store, take, model, request }, adapter, ctx) => {
    const { voiceId, voiceName } = take.params;
    if (request.links?.role !== "revoice") {
      if (!adapter.speech) throw notMade(model);
      const line = { model, text: request.prompt, voiceId, voiceName };
      return { data: (await adapter.speech(ctx, line)).data };
    }
    // The first reference is the clip to be spoken anew; without one the send ends like one that
    // has no adapter for it.
    const [clip] = request.references;
    if (!adapter.revoice || !clip) throw notMade(model);
    const audio = await clipSound(store.root, clip.path);
    const ask = { voice: voiceName ?? voiceId ?? "", audio };
    return { data: (await adapter.revoice(ctx, ask)).data };
  };

  // The record type asks for an entry for each kind, so a new kind does not type-check until it
  // has a send.
  const sends: Record<TakeKind, Send> = {
    image: sendPicture,
    video: sendClip,
    voice: sendVoice,
    music: sendMusic,
  };

  return async (outgoing) => {
    const { model } = outgoing;
    const ctx = contextOf(model.provider);
    const adapter = adapters.get(model.provider);
    if (!adapter) throw notMade(model);
    return sends[model.kind](outgoing, adapter, ctx);
  };
}
