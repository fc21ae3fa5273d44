import type { ProviderId } from "../../shared/records.ts";
import { bytePlus } from "./byteplus.ts";
import type { MediaAdapter } from "./contracts.ts";
import { createElevenLabs } from "./elevenlabs.ts";
import { Refusal, refusesKey, Uncertain } from "./failures.ts";
import { openRouter } from "./openrouter/adapter.ts";
import { runware } from "./runware/adapter.ts";

/** The providers that make takes. The take runner knows them by this contract alone. */

const mayBeBilled =
  <Asked extends unknown[], Answer>(ask: (...asked: Asked) => Promise<Answer>) =>
  async (...asked: Asked): Promise<Answer> => {
    try {
      return await ask(...asked);
    } catch (cause) {
      if (!(cause instanceof Refusal) || cause.status === undefined || refusesKey(cause)) {
        throw cause;
      }
      const message = `${cause.message} — the provider may bill a refused request.`;
      throw new Uncertain(message, undefined, { cause });
    }
  };

/** Where a provider may bill what it refuses, a refusal says so. */
export function billedAsSaid(adapter: MediaAdapter): MediaAdapter {
  if (adapter.refusals === "not-billed") return adapter;
  const { picture, clip, speech, revoice, music } = adapter;
  return {
    ...adapter,
    ...(picture && { picture: mayBeBilled(picture) }),
    ...(clip && { clip: { ...clip, submit: mayBeBilled(clip.submit) } }),
    ...(speech && { speech: mayBeBilled(speech) }),
    ...(revoice && { revoice: mayBeBilled(revoice) }),
    ...(music && { music: mayBeBilled(music) }),
  };
}

/** Whoever builds the registry keeps it: it remembers the voices of the accounts that it spoke with. */
export function mediaAdapters(): ReadonlyMap<ProviderId, MediaAdapter> {
  const adapters = [openRouter, bytePlus, runware, createElevenLabs()];
  return new Map(adapters.map((adapter) => [adapter.id, billedAsSaid(adapter)]));
}
