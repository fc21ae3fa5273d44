import type { ProviderId } from "../../shared/records.ts";
import { bytePlus } from "./byteplus.ts";
import type { JobState, Made, MediaAdapter, ProviderContext } from "./contracts.ts";
import { createElevenLabs } from "./elevenlabs.ts";
import { Refusal, refusesKey, Uncertain } from "./failures.ts";
import { openRouter } from "./openrouter/adapter.ts";
import { runware } from "./runware/takes.ts";
import { callWith, mediaWithoutKey } from "./withoutKey.ts";

/** The providers that make takes. The take runner knows them by this contract alone. */

type Ask<Asked extends unknown[], Answer> = (
  ctx: ProviderContext,
  ...asked: Asked
) => Promise<Answer>;

const keepingTheKey =
  <Asked extends unknown[], Answer>(ask: Ask<Asked, Answer>): Ask<Asked, Answer> =>
  (ctx, ...asked) =>
    callWith(ctx.key, () => ask(ctx, ...asked));

const makingWithoutKey =
  <Asked extends unknown[]>(make: Ask<Asked, Made>): Ask<Asked, Made> =>
  async (ctx, ...asked) => {
    const made = await make(ctx, ...asked);
    return { ...made, data: mediaWithoutKey(made.data, ctx.key) };
  };

const fetchingWithoutKey =
  <Asked extends unknown[]>(poll: Ask<Asked, JobState>): Ask<Asked, JobState> =>
  async (ctx, ...asked) => {
    const job = await poll(ctx, ...asked);
    if (job.state === "running") return job;
    return { ...job, fetch: async () => mediaWithoutKey(await job.fetch(), ctx.key) };
  };

/** Where a provider may bill what it refuses, a refusal says so. */
const mayBeBilled =
  <Asked extends unknown[], Answer>(ask: Ask<Asked, Answer>): Ask<Asked, Answer> =>
  async (...asked) => {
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

/** What a take's record may say of a failure, as the provider means it. */
export function guarded(adapter: MediaAdapter): MediaAdapter {
  const { refusals, picture, clip, speech, revoice, music } = adapter;
  const paid = <Asked extends unknown[], Answer>(ask: Ask<Asked, Answer>): Ask<Asked, Answer> =>
    keepingTheKey(refusals === "not-billed" ? ask : mayBeBilled(ask));
  const making = <Asked extends unknown[]>(make: Ask<Asked, Made>): Ask<Asked, Made> =>
    paid(makingWithoutKey(make));
  return {
    ...adapter,
    ...(picture && { picture: making(picture) }),
    ...(clip && {
      clip: { submit: paid(clip.submit), poll: keepingTheKey(fetchingWithoutKey(clip.poll)) },
    }),
    ...(speech && { speech: making(speech) }),
    ...(revoice && { revoice: making(revoice) }),
    ...(music && { music: making(music) }),
  };
}

/** Whoever builds the registry keeps it: it remembers the voices of the accounts that it spoke with. */
export function mediaAdapters(): ReadonlyMap<ProviderId, MediaAdapter> {
  const adapters = [openRouter, bytePlus, runware, createElevenLabs()];
  return new Map(adapters.map((adapter) => [adapter.id, guarded(adapter)]));
}
