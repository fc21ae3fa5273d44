import {
  APPLE_ON_DEVICE,
  APPLE_PRIVATE_CLOUD,
  DECLARED_TEXT_MODELS,
  DEFAULT_TEXT_MODEL,
} from "../../shared/catalog/entries.ts";
import { modelRef } from "../../shared/catalog/names.ts";
import { findProvider } from "../../shared/catalog/providers.ts";
import type { TextModel } from "../../shared/catalog/types.ts";
import type { ProviderInfo } from "../../shared/connections.ts";
import { own } from "../../shared/values.ts";

/** Which text model writes a task: the chosen one when it can, else the first of a fixed order that can. */

const ON_DEVICE = `apple:${APPLE_ON_DEVICE}`;
const PRIVATE_CLOUD = `apple:${APPLE_PRIVATE_CLOUD}`;

/** In tokens: what an Ollama model that nobody chose is trusted to hold. */
const UNREAD_WINDOW = 4096;

/* What can be reached */

/** What the connections say of the writers. */
export interface WriterReach {
  connected: string[];
  /** Model keys by provider, for those that list what they serve. */
  models: Record<string, string[]>;
  /** In tokens, by model key. */
  windows: Record<string, number>;
  /** The hosts of Ollama models that run on another machine, by model key. */
  elsewhere?: Record<string, string>;
}

/** An Ollama server that does not answer, or has nothing to run, writes nothing. */
const writes = ({ capabilities, connected, access, error, models }: ProviderInfo): boolean =>
  capabilities.includes("text") &&
  connected &&
  (access !== "address" || (error === undefined && (models ?? []).length > 0));

function windowsOf({ account = [] }: ProviderInfo): [key: string, tokens: number][] {
  return account.flatMap((fact): [string, number][] => {
    if (fact.key === "context") return [[ON_DEVICE, fact.count]];
    return fact.key === "privateCloud" && fact.ready ? [[PRIVATE_CLOUD, fact.context]] : [];
  });
}

export function reachOf(providers: readonly ProviderInfo[]): WriterReach {
  const writers = providers.filter(writes);
  const elsewhere = Object.fromEntries(
    writers.flatMap((info) => Object.entries(info.elsewhere ?? {})),
  );
  return {
    connected: writers.map(({ id }) => id),
    models: Object.fromEntries(writers.flatMap(({ id, models }) => (models ? [[id, models]] : []))),
    windows: Object.fromEntries(writers.flatMap(windowsOf)),
    ...(Object.keys(elsewhere).length > 0 && { elsewhere }),
  };
}

const ollamaModel = (name: string, runsAt?: string): TextModel => ({
  key: `ollama:${name}`,
  provider: "ollama",
  id: name,
  label: name,
  vendor: "Ollama",
  priceIn: 0,
  priceOut: 0,
  ...(runsAt === undefined ? { local: true } : { runsAt }),
});

/** The models of the creator's own server, as entries beside the catalog's. */
export function localModels(providers: readonly ProviderInfo[]): TextModel[] {
  const server = providers.find(({ id }) => id === "ollama");
  if (!server?.connected || server.error !== undefined) return [];
  const { models = [], elsewhere = {} } = server;
  return models
    .filter((key) => key.startsWith("ollama:"))
    .map((key) => ollamaModel(modelRef(key).model, own(elsewhere, key)));
}

/* Routes */

export type WriterRoute = "openrouter" | "privateCloud" | "mac" | "key";

/** Null for a model that can't be a writer. */
export function writerRoute(key: string): WriterRoute | null {
  const { provider: id, model } = modelRef(key);
  const provider = findProvider(id);
  if (!provider?.capabilities.includes("text")) return null;
  if (provider.id === "openrouter") return "openrouter";
  if (provider.id === "apple") return model === APPLE_PRIVATE_CLOUD ? "privateCloud" : "mac";
  if (provider.local) return "mac";
  return provider.access === "key" ? "key" : null;
}

/** The same model at other providers. */
function twinsOf(chosen: string): { direct: string[]; openrouter: string[] } {
  const { provider, model } = modelRef(chosen);
  if (provider === "openrouter") {
    const direct = DECLARED_TEXT_MODELS.filter(({ twin }) => twin === model);
    return { direct: direct.map(({ key }) => key), openrouter: [] };
  }
  const twin = DECLARED_TEXT_MODELS.find(({ key }) => key === chosen)?.twin;
  return { direct: [], openrouter: twin === undefined ? [] : [`openrouter:${twin}`] };
}

/* The choice */

export interface WriterAsk {
  chosen: string;
  /** The catalog's text models and the creator's local ones. */
  text: readonly TextModel[];
  reach: WriterReach;
  /** In tokens; none when no task is asked about. */
  room?: { prompt: number; answer: number };
}

export type WriterBlock =
  /** No model that can be reached holds the task; this one comes closest. */
  | { code: "window"; model: string; window?: number; need: number }
  | { code: "connect"; provider: string; model: string };

export type ResolvedWriter =
  { chosen: string; key: string } | { chosen: string; key: null; blocked: WriterBlock };

const candidates = (chosen: string, { models }: WriterReach): Set<string> => {
  const twins = twinsOf(chosen);
  return new Set([
    chosen,
    ...twins.direct,
    // The house writer on the creator's own Anthropic key.
    ...twinsOf(DEFAULT_TEXT_MODEL).direct,
    ON_DEVICE,
    PRIVATE_CLOUD,
    ...(models.ollama ?? []),
    ...twins.openrouter,
    DEFAULT_TEXT_MODEL,
  ]);
};

function canRun(key: string, { connected, models }: WriterReach): boolean {
  const { provider } = modelRef(key);
  const served = own(models, provider);
  return (
    writerRoute(key) !== null &&
    connected.includes(provider) &&
    (served === undefined || served.includes(key))
  );
}

export function resolveWriter({ chosen, text, reach, room }: WriterAsk): ResolvedWriter {
  const need = room ? room.prompt + room.answer : 0;
  const reachable = [...candidates(chosen, reach)]
    .filter((key) => canRun(key, reach))
    // A server elsewhere sees what it writes: that is the creator's choice alone.
    .filter((key) => key === chosen || own(reach.elsewhere ?? {}, key) === undefined)
    .map((key) => ({
      key,
      window: own(reach.windows, key) ?? text.find((model) => model.key === key)?.context,
    }));

  const holds = ({ key, window }: (typeof reachable)[number]): boolean =>
    window === undefined
      ? key === chosen || modelRef(key).provider !== "ollama" || need <= UNREAD_WINDOW
      : need <= window;
  const writer = reachable.find((model) => !room || holds(model));
  if (writer) return { chosen, key: writer.key };

  const [first, ...others] = reachable;
  if (first) {
    const { key: model, window } = others.reduce(
      (closest, other) => ((other.window ?? 0) > (closest.window ?? 0) ? other : closest),
      first,
    );
    const blocked = {
      code: "window",
      model,
      ...(window !== undefined && { window }),
      need,
    } as const;
    return { chosen, key: null, blocked };
  }
  const model = writerRoute(chosen) ? chosen : DEFAULT_TEXT_MODEL;
  const { provider } = modelRef(model);
  return { chosen, key: null, blocked: { code: "connect", provider, model } };
}
